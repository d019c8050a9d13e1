/*
 * Checks how the engine turns fingers on buttons into steps such as touchStart, holdStart and
 * swipeEnd. A test declares a button through gestures, touch, repeat or circuitTouch, lays a
 * finger on it with press(), moves the fake clock and compares the steps that were noted. The
 * engine times the touch itself and may end it early, when the finger slips off, the page scrolls
 * or changes, the button is locked or the app pauses. The rule behind most tests is that an early
 * end closes what has begun and performs nothing that has not.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { circuitTouch, type GestureStep, type Gestures, gestures, repeat, touch } from '../../app/core/gestures'
import { TestElement, touchPage } from '../finger'
import { aPanel, type Panel } from '../panel'

let panel: Panel
let page: TestElement
/** Tells the engine that elements came or went. */
let pageChanged: () => void
/** Every step that was performed, with the name of the button: "awning holdStart". */
let steps: string[]

// The panel, the page and the notes are new for every test. `isLocked` further down is not, so the
// tests that use it set it themselves.
beforeEach(() => {
  panel = aPanel()
  ;({ page, pageChanged } = touchPage(panel))
  steps = []
})

type Action = 'touch' | 'touchNow' | 'touchEnd' | 'hold' | 'holdEnd' | 'swipeStart'

/**
 * Stands in for an element on the page together with the handlers that `gestures` has declared for
 * it.
 */
class Button extends TestElement {
  constructor(readonly declared: ReturnType<typeof gestures>) {
    super()
  }

  /** A finger comes down on this button and on those around it. */
  press({ finger = 0, around = [] as Button[] } = {}) {
    // The touch is handed out as a browser would: first to the button under the finger, then to
    // those around it, then to the page. `currentTarget` has to be configurable because it is
    // defined anew for every button, while `target` stays the innermost one.
    const event = touchEvent('touchstart', finger, 100, 100)
    Object.defineProperty(event, 'target', { value: this })
    for (const button of [this, ...around]) {
      Object.defineProperty(event, 'currentTarget', { value: button, configurable: true })
      button.declared.onTouchStart(event)
    }
    page.dispatchEvent(event)
    // Later events go to the button on which the finger came down, wherever the finger is by then.
    // The result is false when the engine has prevented the default, that is, when the page must
    // not scroll along.
    const tell = (type: string, x = 100, y = 100) => this.dispatchEvent(touchEvent(type, finger, x, y))
    return {
      move: (x: number, y: number) => tell('touchmove', 100 + x, 100 + y),
      lift: () => tell('touchend'),
      cancel: () => tell('touchcancel'),
      /** The browser takes it to scroll. */
      lose: () => this.dispatchEvent(new Event('pointercancel')),
      /** The page takes the button along. */
      scroll: (by: number, side: 'left' | 'top' = 'top') => {
        const place = this.getBoundingClientRect()
        // The button reports a shifted place before the page tells of the scroll, since the engine
        // can learn how far the button went only by asking it.
        this.getBoundingClientRect = () => ({ ...place, [side]: place[side] + by })
        page.dispatchEvent(new Event('scroll'))
      },
    }
  }
}

/** A button that notes its steps. */
function aButton(name: string, actions: Action[], more: Partial<Gestures> = {}): Button {
  // All actions share one function, which notes the step the engine names in `customType`. `more`
  // is spread last, so a test can replace an action as well as add conditions.
  const note = (event: { customType?: GestureStep }) => void steps.push(`${name} ${event.customType}`)
  return new Button(gestures({ ...Object.fromEntries(actions.map(action => [action, note])), ...more } as Gestures))
}

function touchEvent(type: string, identifier: number, pageX: number, pageY: number) {
  const finger = { identifier, pageX, pageY, clientX: pageX, clientY: pageY }
  // A plain event ignores preventDefault unless it is cancelable, and move() could then not tell
  // whether the page was held.
  return Object.assign(new Event(type, { cancelable: true }), { changedTouches: [finger] }) as unknown as TouchEvent
}

const pass = (ms: number) => vi.advanceTimersByTime(ms)
const pressed = (...names: string[]) => names.map(name => `awning ${name}`)

// The touch is due after 250 ms or on release, whichever comes first. In the row with an interval
// of 100 ms the finger lifts at 220 ms, so two turns of the hold have passed before the touch,
// which then comes with the release. A touch that became a hold closes with holdEnd instead of
// touchEnd.
test.each<[string, number, Action[], Partial<Gestures>, string[]]>([
  ['a tap acts on release', 100, ['touch', 'touchEnd'], {}, ['touchStart', 'touchEnd']],
  ['a press acts after 250 ms', 600, ['touch', 'touchEnd'], {}, ['touchStart', 'touchEnd']],
  [
    'a hold repeats',
    2500,
    ['touch', 'touchEnd', 'hold', 'holdEnd'],
    {},
    ['touchStart', 'holdStart', 'holdStart', 'holdEnd'],
  ],
  [
    'a hold whose condition is false only ends',
    2500,
    ['touch', 'touchEnd', 'hold', 'holdEnd'],
    { holdCondition: () => false },
    ['touchStart', 'holdEnd'],
  ],
  [
    'a hold may begin before the touch',
    220,
    ['touch', 'touchEnd', 'hold', 'holdEnd'],
    { holdInterval: 100 },
    ['holdStart', 'holdStart', 'touchStart', 'holdEnd'],
  ],
  ['touch-now comes at once', 100, ['touch', 'touchNow'], {}, ['touchNow', 'touchStart']],
])('%s', (_, ms, actions, more, expected) => {
  const finger = aButton('awning', actions, more).press()
  pass(ms)
  finger.lift()
  // Whatever timer were left over after the release would add steps here.
  pass(5000)
  expect(steps).toEqual(pressed(...expected))
})

test('a press performs the touch while the finger is still down', () => {
  aButton('awning', ['touch', 'touchEnd']).press()
  pass(249)
  expect(steps).toEqual([])
  pass(1)
  expect(steps).toEqual(pressed('touchStart'))
})

// The distance counts for each axis by itself: 9 pixels across and 9 up are nearly 13 along the
// diagonal and still a tap, whereas 10 along one axis are a swipe. A swipe takes the place of the
// touch, so it has to come before the 250 ms are over; after that, even 50 pixels are none.
test.each<[string, number, [number, number], Partial<Gestures>, string[]]>([
  ['10 pixels early are a swipe', 100, [0, -10], {}, ['swipeStart']],
  ['which may be closed on release', 100, [10, 0], { swipeEnd: true }, ['swipeStart', 'swipeEnd']],
  ['9 pixels are still a tap', 100, [9, -9], {}, ['touchStart', 'touchEnd']],
  ['a move after the touch changes nothing', 300, [50, 0], { swipeEnd: true }, ['touchStart', 'touchEnd']],
])('%s', (_, ms, [x, y], more, expected) => {
  const finger = aButton('awning', ['touch', 'touchEnd', 'hold', 'holdEnd', 'swipeStart'], more).press()
  pass(ms)
  finger.move(x, y)
  pass(300)
  finger.lift()
  expect(steps).toEqual(pressed(...expected))
})

const machine: Action[] = ['touch', 'touchEnd', 'hold', 'holdEnd']
let isLocked = false

test('what a finger has begun goes on while that drifts on its button, and ends when it slips off or the page scrolls', () => {
  const button = aButton('awning', machine)
  const finger = button.press()
  // Before the touch has been performed the page may still scroll, so the move is let through.
  // Once the awning moves, the same finger must not carry the page away.
  expect(finger.move(5, 5)).toBe(true)
  pass(600)
  // The page stays where it is.
  expect(finger.move(0, -40)).toBe(false)
  expect(steps).toEqual(pressed('touchStart'))
  // The end comes with the slip itself; there is no need to wait for the finger to lift.
  finger.move(0, -60)
  expect(steps).toEqual(pressed('touchStart', 'touchEnd'))

  for (const [ms, expected] of [
    [100, []],
    [600, ['touchStart', 'touchEnd']],
  ] as const) {
    steps = []
    const scrolling = button.press()
    pass(ms)
    // After 100 ms nothing has begun and the scroll ends the touch silently. After 600 ms the
    // touch has been performed and must be closed, although the finger is never lifted here.
    scrolling.scroll(-30)
    pass(5000)
    expect(steps).toEqual(pressed(...expected))
  }
})

// Nothing is performed while the finger rests, since this button acts on release alone. Slipping
// off or scrolling therefore withdraws the tap entirely, in contrast to a button that has begun
// something. A scroll of 9 pixels is forgiven and one of 10 is not, in either direction.
test.each<[what: string, move: (finger: ReturnType<Button['press']>) => void, expected: string[]]>([
  ['drifts on it', finger => finger.move(0, -40), ['touchEnd']],
  ['slips off', finger => finger.move(0, -60), []],
  ['scrolls the page a little', ({ scroll }) => scroll(-9), ['touchEnd']],
  ['scrolls the page', ({ scroll }) => scroll(-10), []],
  ['scrolls its row', ({ scroll }) => scroll(-10, 'left'), []],
])('a button that is only tapped, once a finger has rested there and %s: %j', (_, move, expected) => {
  const finger = aButton('door', ['touchEnd']).press()
  pass(400)
  move(finger)
  finger.lift()
  expect(steps).toEqual(expected.map(step => `door ${step}`))
})

// The awning gets its holdEnd before the slide begins anything, so two held buttons never run
// together. Lifting the first finger later must neither end it twice nor disturb the second one.
test('a second finger elsewhere first ends what the held button has started', () => {
  const first = aButton('awning', machine).press()
  pass(1500)
  const second = aButton('slide', machine).press({ finger: 1 })
  expect(steps).toEqual(pressed('touchStart', 'holdStart', 'holdEnd'))

  steps = []
  first.lift()
  pass(1500)
  second.lift()
  expect(steps).toEqual(['slide touchStart', 'slide holdStart', 'slide holdEnd'])
})

// touchNow comes while the event passes through, so both buttons perform it, the inner one first.
// The touch itself belongs to the button that heard the event last, which is the outermost.
test('of buttons inside each other the outer one acts', () => {
  const row = aButton('row', ['touch', 'touchNow'])
  aButton('awning', ['touch', 'touchNow'])
    .press({ around: [row] })
    .lift()
  expect(steps).toEqual(['awning touchNow', 'row touchNow', 'row touchStart'])
})

test.each<[string, (finger: { cancel(): void }, button: Button) => void]>([
  ['the platform cancels it', finger => finger.cancel()],
  ['the app pauses', () => panel.gestures.endHold()],
  [
    'the button leaves the page',
    (_, button) => {
      button.isConnected = false
      pageChanged()
    },
  ],
  [
    'a dialog opens over it',
    () => {
      // A dialog that does not contain the button counts as lying over it.
      page.querySelectorAll = () => [{ contains: () => false }] as never
      pageChanged()
    },
  ],
  [
    'it is locked',
    () => {
      isLocked = true
      // The lock is a mere function to the engine; it is asked again when the state is applied.
      panel.RootState.apply()
    },
  ],
])('a touch ends at once, and only what it has started, when %s', (_, end) => {
  // The three durations stand for a finger that has begun nothing, one that has performed the
  // touch and one that is holding. The steps are compared right after the end, and again after
  // more time and the release, which must add nothing.
  for (const [ms, expected] of [
    [100, []],
    [300, ['touchStart', 'touchEnd']],
    [1500, ['touchStart', 'holdStart', 'holdEnd']],
  ] as const) {
    steps = []
    isLocked = false
    const button = aButton('awning', machine, { isLocked: () => isLocked })
    const finger = button.press()
    pass(ms)
    end(finger, button)
    expect(steps).toEqual(pressed(...expected))
    pass(5000)
    finger.lift()
    expect(steps).toEqual(pressed(...expected))
  }
})

test.each<[what: string, move: (finger: ReturnType<Button['press']>) => void]>([
  ['has slipped off', finger => finger.move(0, -60)],
  ['is about to scroll, wherever it goes from there', finger => finger.lose()],
])('a button that has to be held does nothing once the finger %s', (_, move) => {
  // The hold is due after 3000 ms and the finger is gone after 1000. There is no touch to close
  // either, so no step at all may follow.
  const finger = aButton('valve', ['hold'], { holdInterval: 3000 }).press()
  pass(1000)
  move(finger)
  pass(5000)
  finger.lift()
  expect(steps).toEqual([])
})

test('a finger that rests on a button has not left it because another one comes down', () => {
  const action = vi.fn()
  const first = new Button(touch(action)).press()
  pass(1500)
  aButton('slide', ['touch']).press({ finger: 1 }).lift()
  first.lift()
  // The second finger ends the first touch, and its later release no longer counts. An action
  // given to `touch` is thus not performed by a finger that had only been resting there.
  expect([action.mock.calls, steps]).toEqual([[], ['slide touchStart']])
})

// The release at 499 ms and the one at 500 ms both give a single call: a turn of the repetition
// and the release must not both count at the border. After 1050 ms there are three.
test.each([
  ['a tap', 100, 1],
  ['a press', 499, 1],
  ['a long press', 500, 1],
  ['a hold', 1050, 3],
])('a button that repeats itself every 250 ms, after %s', (_, ms, times) => {
  const action = vi.fn()
  const finger = new Button(repeat(action, { holdInterval: 250 })).press()
  pass(ms)
  finger.lift()
  pass(5000)
  expect(action).toHaveBeenCalledTimes(times)
})

/**
 * Each command is a list with its own name in it, because it matters to circuitTouch whether a
 * command is there and not empty.
 */
const [press, pressRelease, hold, holdRelease] = ['press', 'pressRelease', 'hold', 'holdRelease'].map(step => [step])

// What the key may tell while the finger is down depends on its commands. With both a press and a
// release to stop it, the press is told at once. Otherwise a short press cannot be told from a
// hold yet, so "press" waits for the first hold or for the release. An empty pressRelease counts
// as none, and "press" is told even where it has no command of its own.
test.each<
  [what: string, commands: object, slowPress: [down: string[], up: string[]], held: [down: string[], up: string[]]]
>([
  [
    'that moves while it is held',
    { press, pressRelease, hold, holdRelease },
    [['press'], ['pressRelease']],
    [['press', 'hold'], ['holdRelease']],
  ],
  ['that its release stops', { press, pressRelease }, [['press'], ['pressRelease']], [['press'], ['pressRelease']]],
  ['that only switches', { press, pressRelease: [] }, [[], ['press', 'pressRelease']], [[], ['press', 'pressRelease']]],
  [
    'that switches, and dims while it is held',
    { pressRelease, hold, holdRelease },
    [[], ['press', 'pressRelease']],
    [['press', 'hold'], ['holdRelease']],
  ],
  [
    'that tells a long press from a short one',
    { pressRelease, holdRelease },
    [[], ['press', 'pressRelease']],
    [[], ['press', 'holdRelease']],
  ],
])('the key of a circuit %s', (_, commands, ...expected) => {
  const heard: string[] = []
  const key = new Button(circuitTouch(commands, event => heard.push(event)))
  // 600 ms lie before the first turn of the hold and 1100 ms after it. Emptying `heard` at both
  // moments separates what was told under the finger from what the release added.
  const told = [600, 1100].map(ms => {
    const finger = key.press()
    pass(ms)
    const down = heard.splice(0)
    finger.lift()
    return [down, heard.splice(0)]
  })
  expect(told).toEqual(expected)
})

test.each([
  ['stays under one that moves something', true],
  ['scrolls under any other', false],
])('before the first "hold" of a key, the page %s', (_, isMachinery) => {
  const finger = new Button(circuitTouch({ pressRelease, hold, holdRelease }, () => {}, { isMachinery })).press()
  pass(300)
  // After 300 ms this key has told nothing yet. For machinery the page is held all the same, as a
  // scroll would take the key from under the finger just before it starts to move something.
  expect(finger.move(0, -20)).toBe(!isMachinery)
})

test('a locked button begins nothing, and a lock that its own action closes waits for that', () => {
  isLocked = true
  // The lock closes in the middle of the touch. Ended on the spot, the touch would note its
  // touchEnd before the action had finished; the expected order is the action first and then its
  // end.
  const touch = () => {
    isLocked = true
    panel.RootState.apply()
    steps.push('awning moves')
  }
  const button = aButton('awning', machine, { touch, isLocked: () => isLocked })
  button.press()
  pass(1500)
  expect(steps).toEqual([])
  isLocked = false
  button.press()
  pass(300)
  expect(steps).toEqual(pressed('moves', 'touchEnd'))
})

test('what has begun at once ends also when the platform cancels the finger before it touches', () => {
  const finger = aButton('awning', ['touch', 'touchNow', 'touchEnd']).press()
  pass(100)
  finger.cancel()
  // touchNow has already set something going, so touchEnd follows even though the 250 ms of the
  // touch were not reached.
  expect(steps).toEqual(pressed('touchNow', 'touchEnd'))
})

test('where another dialog is on top, or none any more, the page takes no finger before its owner can have seen that', () => {
  const [cover, question] = [new TestElement(), new TestElement()]
  // Tells whether a change of the dialogs closes the page to fingers for a moment, and makes sure
  // that it is open again within 300 ms.
  const settlesWith = (...dialogs: TestElement[]) => {
    page.dialogs = dialogs
    pageChanged()
    const settles = page.classes.has('settling')
    pass(300)
    expect(page.classes.has('settling')).toBe(false)
    return settles
  }
  expect(settlesWith()).toBe(false)
  expect(settlesWith(question)).toBe(true)
  // The last dialog in the list is the one on top. The cover slides in beneath the question, so
  // nothing changes for the finger, but once the question goes the cover is new on top.
  expect(settlesWith(cover, question)).toBe(false)
  expect(settlesWith(cover)).toBe(true)
  expect(settlesWith()).toBe(true)
})

test('once the key that was touched last has gone, the second of two quick touches hits nothing in its place', () => {
  const back = aButton('back', ['touchEnd'])
  back.press({ around: [aButton('row', ['swipeStart'])] }).lift()
  const settles = () => {
    pageChanged()
    return page.classes.has('settling')
  }
  expect(settles()).toBe(false)
  // The page settles when the key is no longer connected, and once only: a further change after
  // the 300 ms finds nothing left to guard against.
  back.isConnected = false
  expect(settles()).toBe(true)
  pass(300)
  expect(settles()).toBe(false)
})

// Going to the background raises no event here; the hold notices at its next turn and closes
// itself. A press that begins there gets touchEnd at once, without a touchStart.
test('in the background a hold ends at its next turn, and none begins', () => {
  aButton('awning', machine).press()
  pass(1500)
  panel.RootState.appState = false
  pass(5000)
  expect(steps).toEqual(pressed('touchStart', 'holdStart', 'holdEnd'))

  steps = []
  aButton('slide', machine).press()
  expect(steps).toEqual(['slide touchEnd'])
})

// The failing function replaces the one that would have noted touchStart, so the touchEnd after it
// is the proof that the error did not stop the gesture.
test('an action that fails is logged, and the gesture goes on', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fail = () => {
    throw new Error('No such light')
  }
  aButton('awning', ['touchEnd'], { touch: fail }).press().lift()
  expect(steps).toEqual(pressed('touchEnd'))
  expect(log).toHaveBeenCalledOnce()
})
