/*
 * Puts a simulated finger on the keys of slides, awnings, machines and lifts, and checks which
 * frames leave for a touch, in which order and when. A test builds a coach from a configuration,
 * gets a key from exteriorCtrl, hands it to touchKey, advances the fake clock and compares what
 * the coach has recorded in sent. Interlocks, a lost link or a blocked configuration come in
 * between, through received frames or changed services. Towards the end the operations by which
 * the module repeats frames are replaced, so that the requests made to it can be compared too.
 */
import { expect, test, vi } from 'vitest'
import type { MachineryKind } from '../../../app/devices/exterior/operationMessages'
import type { EnhancedSafetySlide } from '../../../classes/Slide/EnhancedSafetySlide'
import type { Circuit } from '../../../common/circuit'
import { aCoach, type Coach } from '../../coach'
import { touchKey } from '../../finger'

/**
 * This is the spelling of the configuration, and sent gives the same frame as the coach records
 * it: command(3, 'A0') has to come out as '19FEDB00 03 FF C8 A0 FF 00 FF FF'. Both put a zero
 * before the number, which therefore has to stay a single digit.
 */
const command = (number: number, code: string) => `can,0x19FEDB00,0x0${number},0xFF,0xC8,0x${code},0xFF,0x00,0xFF,0xFF`
const sent = (number: number, code: string) => `19FEDB00 0${number} FF C8 ${code} FF 00 FF FF`
/**
 * The lists differ in their code alone, so a recorded frame tells which list it came from.
 */
const drives = (number: number) => ({
  press: [command(number, 'A0')],
  hold: [command(number, 'A1')],
  pressRelease: [command(number, 'B0')],
  holdRelease: [command(number, 'B1')],
})
const [PRESS, HOLD, TAP_END, STOP] = ['A0', 'A1', 'B0', 'B1'].map(code => sent(3, code))

/** A coach whose only slide moves while the ignition is off. */
function withSlide(fields: object = {}, document: object = {}) {
  // The fields come last in circuit 3, so a test can replace one of its lists, or take it away by
  // passing undefined. An entry of the document replaces a whole top-level part.
  const coach = aCoach({
    circuits: {
      dcDim: {
        circuits: {
          3: { refName: 'sofaExtend', type: 'slide', name: 'Sofa Extend', lockOut: true, ...drives(3), ...fields },
          4: { refName: 'sofaRetract', type: 'slide', name: 'Sofa Retract', ...drives(4) },
        },
      },
    },
    warningMessages: {
      slide: { type: 'slide', message: 'lockedByIgnition', condition: { ignitionSwitchStatus: false } },
    },
    ...document,
  })
  const { exteriorCtrl } = coach
  // The lowest two bits of the sixth byte tell the ignition: 0xfc | 0 stays 0xfc, which is off,
  // and 0xfc | 1 becomes 0xfd, which is on. It is reported as off before the coach is handed out,
  // because the condition above asks for that.
  const ignition = (on: number) => coach.receive('1FFF4', [0, 255, 255, 255, 255, 0xfc | on, 255, 255])
  ignition(0)
  coach.exteriorSvc.exteriorPage = 'slide'
  const key = () => exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey('slide', 'sofaExtend'))
  return Object.assign(coach, { ignition, finger: () => touchKey(coach, key()) })
}

/**
 * The async variant lets promises settle between the timers, which sends that are awaited depend
 * on.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

test('a slide moves while a finger holds its key, and its last word is the stop', async () => {
  const { finger, sent } = withSlide()
  const held = finger()
  // In 1100 ms the hold goes out twice. Other tests see none after 300 ms, one after 600 and three
  // after 1600, which fits a step of 500 ms. The long wait after the lift shows that no hold
  // trails behind the stop.
  await pass(1100)
  held.lift()
  await pass(5000)
  expect(sent).toEqual([PRESS, HOLD, HOLD, STOP])
  sent.length = 0
  finger().lift()
  expect(sent).toEqual([PRESS, TAP_END])
})

// The two ends stand in for each other. A touch that is cut short at 300 ms finds no pressRelease
// and takes the B1 of holdRelease, and a hold whose own list is empty falls back on the B0 of
// pressRelease.
test.each<[what: string, lists: object, end: 'lift' | 'cancel', ms: number, last: string]>([
  ['that a tap has run by itself, after a touch that was cut short', { pressRelease: undefined }, 'cancel', 300, STOP],
  ['whose hold ends with an empty list', { holdRelease: [] }, 'lift', 1100, TAP_END],
])('a slide stops %s', async (_, lists, end, ms, last) => {
  const { finger, sent } = withSlide(lists)
  const held = finger()
  await pass(ms)
  held[end]()
  expect(sent.at(-1)).toBe(last)
})

test('what has yet to leave as its touch is cut short is not wanted any more, though nothing would stop it', async () => {
  const { bleSocketSvc, finger } = withSlide({ pressRelease: undefined, holdRelease: undefined })
  const held = finger()
  await pass(300)
  // The third argument of sendCAN is a question, to be asked when a frame is about to leave. Its
  // answer has to change with the touch, even where neither release list exists.
  const [, , isWanted] = vi.mocked(bleSocketSvc.sendCAN).mock.calls[0]
  held.cancel()
  expect(isWanted?.()).toBe(false)
})

test('over a slow link a slide is told to go on only once it has heard the word before', async () => {
  const { bleSocketSvc, finger } = withSlide()
  let leaving = 0
  const seen: number[] = []
  vi.mocked(bleSocketSvc.sendCAN).mockImplementation(async () => {
    // Notes how many frames are under way as this one begins. A frame takes 700 ms, longer than
    // the step between two holds, so a hold that did not wait would add a 2. The press and two
    // holds fit into 2900 ms, and the stop is the fourth.
    seen.push(++leaving)
    await new Promise(left => setTimeout(left, 700))
    leaving--
  })
  const held = finger()
  await pass(2900)
  held.lift()
  expect(seen).toEqual([1, 1, 1, 1])
})

test('what is to move a slide, and still waits for the link, is not wanted once the finger has left', async () => {
  const { bleSocketSvc, finger } = withSlide()
  const held = finger()
  await pass(300)
  const [, , isWanted] = vi.mocked(bleSocketSvc.sendCAN).mock.calls[0]
  expect(isWanted?.()).toBe(true)
  held.lift()
  expect(isWanted?.()).toBe(false)
})

test('an interlock that closes stops the slide at once, and the finger has to come down anew', async () => {
  const { finger, ignition, sent } = withSlide()
  const held = finger()
  await pass(600)
  // The stop is expected before the clock moves on. It also uses up this touch: neither the
  // ignition going off again nor the later lift adds a frame, and the next tap brings the two that
  // make five.
  ignition(1)
  expect(sent).toEqual([PRESS, HOLD, STOP])
  ignition(0)
  await pass(2000)
  held.lift()
  expect(sent).toHaveLength(3)
  finger().lift()
  expect(sent).toHaveLength(5)
})

test.each<[string, (coach: ReturnType<typeof withSlide>) => void]>([
  ['the ignition is on', ({ ignition }) => ignition(1)],
  ['its output is locked', ({ receive }) => receive('1FEDA', [3, 0, 0, 253])],
  ['the link is not in sync', ({ bleSocketSvc }) => Object.assign(bleSocketSvc, { isSynced: false })],
  ['another configuration is being applied', ({ RootState }) => Object.assign(RootState, { blockCan: true })],
  ['nobody sees it', ({ SocketSvc }) => Object.assign(SocketSvc, { activeSocket: () => 'remote' })],
])('a slide does not start while %s', async (_, change) => {
  const slide = withSlide()
  change(slide)
  const held = slide.finger()
  // On a free slide this is time enough for the press and two holds, so an empty record rules out
  // a late start as well as an early one.
  await pass(1200)
  held.lift()
  expect(slide.sent).toEqual([])
})

test('a lost link ends the touch, and the slide stays where it is when the link is back', async () => {
  const { bleSocketSvc, finger, RootState, sent } = withSlide()
  const held = finger()
  await pass(600)
  // Emptied in place, because the coach goes on writing into this same array.
  sent.length = 0
  Object.assign(bleSocketSvc, { isSynced: false })
  RootState.apply()
  expect(sent).toEqual([STOP])
  Object.assign(bleSocketSvc, { isSynced: true })
  await pass(3000)
  held.lift()
  expect(sent).toEqual([STOP])
})

test('a finger that stays through a lost link starts nothing, even if nothing moved before', async () => {
  const { bleSocketSvc, finger, RootState, sent } = withSlide({ press: undefined })
  // Without a press list nothing has left when the link drops after 100 ms, so there is no stop to
  // expect. The link is back at 200 ms, before the first hold would be due, and the finger that is
  // still down must not bring that hold about.
  finger()
  for (const isSynced of [false, true]) {
    await pass(100)
    Object.assign(bleSocketSvc, { isSynced })
    RootState.apply()
  }
  await pass(3000)
  expect(sent).toEqual([])
})

test('a stop goes out also while another configuration is being applied', async () => {
  const { finger, RootState, sent } = withSlide()
  const held = finger()
  await pass(300)
  // This flag keeps a slide from starting, as shown above. If it also held back the end, a slide
  // that is already moving would go on without a finger on its key.
  Object.assign(RootState, { blockCan: true })
  held.lift()
  expect(sent).toEqual([PRESS, TAP_END])
})

test('the owner acknowledges the text of the slides before the first movement', () => {
  const { exteriorCtrl, finger, navSvc, sent } = withSlide(
    {},
    { acknowledgementMessages: { slide: 'Mind the chairs.' } },
  )
  navSvc.changeScreen('exterior')
  // This tap is spent on opening the text. The movement is not made up for after acknowledge(), so
  // the owner has to touch the key again.
  finger().lift()
  expect([navSvc.currentScreen, sent]).toEqual(['acknowledgement', []])
  exteriorCtrl.acknowledge()
  expect(navSvc.currentScreen).toBe('exterior')
  finger().lift()
  expect(sent).toEqual([PRESS, TAP_END])
})

// Commands that leave later than their touch

const groups = (delay: number, code: string) => ({ first: { delay, message: [command(3, code)] } })

// The titles take part in the test: the one with the word 'stays' sets writeLocked, so a row that
// is renamed can change its setup. In the first row the tap ends long before the 1000 ms are over,
// and the waiting start is sent early to keep the stop last.
test.each([
  ['a start that waits goes out just before the stop', { press: groups(1000, 'A0') }, [PRESS, TAP_END]],
  ['a stop that waits stays a stop', { pressRelease: groups(500, 'B0') }, [PRESS, TAP_END]],
  ['without a stop, a part that waits keeps its time', { press: groups(1000, 'A0'), pressRelease: undefined }, [PRESS]],
])('%s', async (_, lists, expected) => {
  const { finger, sent, bleSocketSvc } = withSlide(lists)
  finger().lift()
  // A lock of the module holds back what begins something, and nothing else.
  Object.assign(bleSocketSvc, { connection: { ...bleSocketSvc.connection, writeLocked: _.includes('stays') } })
  await pass(2000)
  expect(sent).toEqual(expected)
})

test('leaving the app stops a slide whose start still waits', async () => {
  const { finger, SocketSvc, sent } = withSlide({ press: groups(1000, 'A0') })
  finger()
  await pass(400)
  // The start, due at 1000 ms, is brought forward to 400 and followed by the stop. It is the B1
  // that ends a hold, although no hold has gone out yet. The finger is still down, and nothing
  // more may follow.
  SocketSvc.finishCommands()
  await pass(2000)
  expect(sent).toEqual([PRESS, STOP])
})

test('a slide that goes on by itself after a tap never starts late', async () => {
  // One press in two parts: circuit 4 is stopped at once and circuit 3 runs 500 ms later. By then
  // the next send is set to fail, and the part that fails must not be kept and sent when the link
  // opens again, since no release list could stop it.
  const press = { stop: { message: [command(4, 'B1')] }, run: { delay: 500, message: [command(3, 'A0')] } }
  const lists = { press, hold: undefined, pressRelease: undefined, holdRelease: undefined }
  const { bleSocketSvc, finger, sent: told } = withSlide(lists)
  finger().lift()
  vi.mocked(bleSocketSvc.sendCAN).mockRejectedValueOnce('Disconnected')
  bleSocketSvc.isAuthenticated = false
  await pass(1000)
  bleSocketSvc.listeners.raise('open')
  expect(told).toEqual([sent(4, 'B1')])
})

test('what stops a slide is worked out before it starts', async () => {
  // The configuration has no circuit called spareMotor, so this condition cannot be decided. Even
  // the press is held back then, because a movement may not begin without a known end.
  const { finger, sent } = withSlide({
    holdRelease: { conditional: '$rootScope.circuits.spareMotor.state::off::on', off: [command(3, 'B1')], on: [] },
  })
  const held = finger()
  await pass(1100)
  held.lift()
  expect(sent).toEqual([])
})

test.each([
  ['an awning without an end for a hold', 'awning', 'doorToggle', undefined],
  ['an awning that has one', 'awning', 'doorToggle', [command(3, 'B1')]],
] as const)('%s stops as the finger leaves', async (_, kind, refName, holdRelease) => {
  const coach = aCoach({
    circuits: { dcDim: { circuits: { 3: { refName, type: 'awning', ...drives(3), hold: undefined, holdRelease } } } },
  })
  coach.exteriorSvc.exteriorPage = 'awning'
  // The helper is declared further down. That works because the tests run after the whole module
  // has been evaluated.
  const held = key(coach, kind, refName)
  await pass(1200)
  held.lift()
  expect(coach.sent).toEqual([PRESS, holdRelease ? STOP : TAP_END])
})

test('a tap on what only switches sends all that it has, over a slow link too', async () => {
  const coach = withSlide()
  const lists = { press: [command(3, 'A0'), command(4, 'A0')], pressRelease: [command(3, 'B0')] }
  const wanted: boolean[] = []
  // The question is put after 100 ms, when the finger has long left. For a key that switches, the
  // three frames are still wanted. Without that mark the two presses have lapsed and the release
  // alone counts, which gives false, false, true.
  vi.mocked(coach.bleSocketSvc.sendCAN).mockImplementation(async (_, __, isWanted = () => true) => {
    await new Promise(left => setTimeout(left, 100))
    wanted.push(isWanted())
  })
  for (const does of ['switches', undefined] as const) {
    touchKey(coach, coach.exteriorCtrl.machineryTouch({ drives: lists, does })).lift()
    await pass(500)
  }
  expect(wanted).toEqual([true, true, true, false, false, true])
})

// Other keys

const key = (coach: Coach, kind: MachineryKind, refName: string) =>
  touchKey(coach, coach.exteriorCtrl.machineryTouch(coach.exteriorCtrl.machineryKey(kind, refName)))

/** A coach with an awning whose keys name each other. */
function withAwning() {
  // Each key is given the name of the other one as lockedBy, which is what ties the two directions
  // together.
  const awning = (number: number, lockedBy: string) => ({ type: 'awning', lockedBy, ...drives(number) })
  const coach = aCoach({
    circuits: {
      dcDim: {
        circuits: {
          3: { refName: 'doorExt', ...awning(3, 'doorRet') },
          4: { refName: 'doorRet', ...awning(4, 'doorExt') },
        },
      },
    },
  })
  coach.exteriorSvc.exteriorPage = 'awning'
  return Object.assign(coach, { extends_: (on: number) => coach.receive('1FEDA', [3, 0, 200 * on, 252]) })
}

test('for a second after a touch on one key of an awning, a tap on the other one moves nothing', async () => {
  const coach = withAwning()
  key(coach, 'awning', 'doorExt').lift()
  await pass(999)
  // The refused tap at 999 ms does not begin the second anew, as the tap 1 ms later already moves
  // the awning.
  key(coach, 'awning', 'doorRet').lift()
  expect(coach.sent).toEqual([PRESS, TAP_END])
  await pass(1)
  key(coach, 'awning', 'doorRet').lift()
  expect(coach.sent.slice(2)).toEqual([sent(4, 'A0'), sent(4, 'B0')])
})

test('an awning comes back under a finger that was there too early, and stays', async () => {
  const coach = withAwning()
  const extend = key(coach, 'awning', 'doorExt')
  await pass(600)
  coach.extends_(1)
  extend.lift()
  coach.sent.length = 0
  await pass(100)
  const retract = key(coach, 'awning', 'doorRet')
  await pass(300)
  // The output is reported off 400 ms after the lift of the other key. Another 600 ms complete the
  // second, and nothing has moved up to then. The finger that waited then starts the awning
  // without a new touch, unlike one whose slide was stopped by an interlock.
  coach.extends_(0)
  await pass(600)
  expect(coach.sent).toEqual([])
  await pass(700)
  retract.lift()
  expect(coach.sent).toEqual([sent(4, 'A0'), sent(4, 'A1'), sent(4, 'A1'), sent(4, 'B1')])
})

test('an awning that extends under another finger, or by itself, has its other key locked', async () => {
  const coach = withAwning()
  const extend = key(coach, 'awning', 'doorExt')
  await pass(300)
  key(coach, 'awning', 'doorRet')
  await pass(1300)
  extend.lift()
  expect(coach.sent).toEqual([PRESS, HOLD, HOLD, HOLD, STOP])

  coach.sent.length = 0
  coach.extends_(1)
  // These fingers are not lifted. The later one has been down for 1000 ms when the output goes
  // off, and it starts nothing, whereas 300 ms under the lock did no harm in the test before.
  for (const ms of [500, 1000]) {
    key(coach, 'awning', 'doorRet')
    await pass(ms)
  }
  coach.extends_(0)
  await pass(2000)
  expect(coach.sent).toEqual([])
})

test('what stops a machine does so as the finger comes down, even without a link', () => {
  const coach = aCoach({
    circuits: { dcDim: { circuits: { 3: { refName: 'bunkStop', type: 'machine', bleInterval: 500, ...drives(3) } } } },
    acknowledgementMessages: { machine: 'Mind the step.' },
  })
  coach.receive('1FEDA', [3, 0, 0, 253])
  // Four things that would hold back a movement come together here: the locked output, the link,
  // the old firmware and the text that nobody has acknowledged. None of them may delay a stop.
  Object.assign(coach.bleSocketSvc, { isSynced: false, fwIsOutOfDate: true })
  key(coach, 'machine', 'bunkStop')
  expect(coach.sent).toEqual([PRESS])
})

test('a machine that is called a stop is locked like any other', () => {
  const coach = aCoach({
    circuits: { dcDim: { circuits: { 3: { refName: 'doorStopRetract', type: 'machine', ...drives(3) } } } },
  })
  coach.receive('1FEDA', [3, 0, 0, 253])
  key(coach, 'machine', 'doorStopRetract').lift()
  expect(coach.sent).toEqual([])
})

// A machine shares the text of the slides, while a lift has its own and leads back to the page of
// the lifts.
test.each([
  ['machine', 'bunkExtend', 'exterior', { slide: 'Mind the chairs.' }],
  ['lift', 'cargoUp', 'lifts', { lift: 'Mind the chairs.' }],
] as const)('before the first %s moves its text is acknowledged, which leads back', (type, refName, screen, texts) => {
  const coach = aCoach({
    circuits: { dcDim: { circuits: { 3: { refName, type, hide: false, ...drives(3) } } } },
    acknowledgementMessages: texts,
  })
  const { exteriorCtrl, exteriorSvc, navSvc, sent } = coach
  navSvc.changeScreen('exterior')
  key(coach, type, refName).lift()
  expect([navSvc.currentScreen, exteriorSvc.currentAcknowledgementMessage]).toEqual([
    'acknowledgement',
    'Mind the chairs.',
  ])
  exteriorCtrl.acknowledge()
  key(coach, type, refName).lift()
  expect([navSvc.currentScreen, sent]).toEqual([screen, [PRESS, TAP_END]])
  navSvc.changeScreen('home')
  expect(exteriorCtrl.checkAcknowledgement(type)).toBe(true)
})

test('a slide with a countdown moves once that is over, and every touch begins it anew', async () => {
  const coach = withSlide({ type: 'enhancedSafetySlide', buttonTimeout: 2 })
  const { dgnSvc, exteriorCtrl, ignition, sent } = coach
  const slide = dgnSvc.slides[0] as EnhancedSafetySlide
  const finger = () =>
    touchKey(coach, exteriorCtrl.machineryTouch(exteriorCtrl.countDownKey(slide, slide.buttons.sofaExtend)))
  const tap = finger()
  await pass(1500)
  // The counter already shows 0 after 1500 ms, but the slide has to wait for the full 2 seconds.
  // Lifting sets it back to 2 and sends a stop even though nothing has moved. On the second touch
  // the holds come at 2000 and 2500 ms, without a press before them.
  expect([slide.buttonTime, sent]).toEqual([0, []])
  tap.lift()
  expect([slide.buttonTime, sent.splice(0)]).toEqual([2, [STOP]])
  finger()
  await pass(1999)
  expect(sent).toEqual([])
  await pass(501)
  ignition(1)
  expect([slide.held, sent]).toEqual([undefined, [HOLD, HOLD, STOP]])
})

// Over Bluetooth the module can repeat the frames by itself

test('what waits to start a slide does not follow the stop of what the module repeats', async () => {
  // The press would wait until 1000 ms, but it is out by the lift at 600 and may not appear a
  // second time after the stop. That stop goes to the replaced operation and is therefore absent
  // from the record.
  const delayed = { bleInterval: 500, intervalPress: groups(1000, 'A0'), intervalHold: [command(3, 'A1')] }
  const { bleSocketSvc, finger, sent } = withSlide(delayed)
  const repeat = vi.fn(async () => new Uint8Array())
  Object.assign(bleSocketSvc, { bleStartHoldMessage: repeat, bleStopHoldMessageArray: repeat })
  const held = finger()
  await pass(600)
  held.lift()
  expect(sent).toEqual([PRESS])
  await pass(2000)
  expect(sent).toHaveLength(1)
})

test('with firmware that is too old for it, a tap moves nothing and tells the owner', () => {
  const intervalPressRelease = [command(3, 'B0')]
  const { bleSocketSvc, finger, sent } = withSlide({ bleInterval: 500, intervalPressRelease })
  bleSocketSvc.fwIsOutOfDate = true
  finger().lift()
  expect([sent, bleSocketSvc.fwOutOfDateWarning]).toEqual([[], true])
})

// One end comes after a hold has begun and one before. The module gets a single request to stop in
// both cases, even though no intervalHold is configured.
test.each([
  ['lift', 600],
  ['cancel', 300],
] as const)('the module is told to stop at the %s, and a press that still waits is not wanted', async (end, ms) => {
  const lists = { intervalPress: [command(3, 'A0')], intervalHoldRelease: [command(3, 'B1')] }
  const { bleSocketSvc, finger } = withSlide({ bleInterval: 500, ...lists })
  const stop = vi.spyOn(bleSocketSvc, 'bleStopHoldMessageArray').mockResolvedValue(new Uint8Array())
  const held = finger()
  await pass(ms)
  const [, , isWanted] = vi.mocked(bleSocketSvc.sendCAN).mock.calls[0]
  expect(isWanted?.()).toBe(true)
  held[end]()
  expect([stop.mock.calls.length, isWanted?.()]).toEqual([1, false])
})

test.each([
  ['is repeated by the module', [command(3, 'A1')], ['start 384 500', 'continue 384', 'continue 384', 'stop 384']],
  [
    'has its first three frames repeated',
    [1, 2, 3, 4].map(number => command(number, 'A1')),
    [
      ...['start 384 500', 'start 385 500', 'start 386 500'],
      ...['continue 384', 'continue 385', 'continue 386'],
      ...['continue 384', 'continue 385', 'continue 386'],
      ...['stop 384', 'stop 385', 'stop 386'],
    ],
  ],
])('what moves a slide %s', async (_, intervalHold, expected) => {
  const coach = withSlide({ bleInterval: 500, intervalHold, intervalHoldRelease: [command(3, 'B1')] })
  const asked: string[] = []
  const answer = async (...words: unknown[]) => {
    asked.push(words.join(' '))
    return new Uint8Array()
  }
  Object.assign(coach.bleSocketSvc, {
    // Only slot and interval are noted. A touch of 1600 ms gives one start and two continues for a
    // frame, then the stop at the lift. Further frames take the next slots, 385 and 386, and a
    // fourth is not repeated.
    bleStartHoldMessage: (_: string[], slot: number, __: number, ms: number) => answer('start', slot, ms),
    bleContinueHoldMessage: (slot: number) => answer('continue', slot),
    bleStopHoldMessageArray: (_: string[][], slot: number) => answer('stop', slot),
  })
  const held = coach.finger()
  await vi.advanceTimersByTimeAsync(1600)
  held.lift()
  expect([asked, coach.sent]).toEqual([expected, []])
})

test.each(['press', 'hold'])('one of two motors does not run alone over a mistyped command of a %s', async step => {
  // OO is written with letters and is no hexadecimal number. The good command beside it has to be
  // held back too, or one motor would pull without the other.
  const { finger, sent: frames } = withSlide({ [step]: [command(3, 'A5'), command(4, 'OO')] })
  const held = finger()
  await pass(1100)
  held.lift()
  expect(frames).not.toContain(sent(3, 'A5'))
})

test.each<[string, unknown]>([
  ['mistyped', [command(3, 'OO')]],
  ['no list', { a: { message: [command(3, 'B1')] } }],
])('the module repeats no mistyped command, and stops even if the last one is %s', (_, intervalHoldRelease) => {
  const { bleSocketSvc, exteriorCtrl } = withSlide()
  const [start, stop] = (['bleStartHoldMessage', 'bleStopHoldMessageArray'] as const).map(operation =>
    vi.spyOn(bleSocketSvc, operation).mockResolvedValue(new Uint8Array()),
  )
  // Of these two the readable command is repeated, and it moves up into slot 384. The stop is
  // requested for that slot with an empty list if its own commands cannot be used, since the
  // module would otherwise go on repeating.
  const intervalHold = [command(3, 'OO'), command(4, 'A1')]
  exteriorCtrl.moduleHold.hold({ refName: 'sofaExtend', bleInterval: 500, intervalHold })
  exteriorCtrl.moduleHold.release({ refName: 'sofaExtend', intervalHoldRelease } as Circuit)
  expect([start.mock.calls, stop.mock.calls]).toEqual([[[command(4, 'A1').split(','), 384, 0, 500]], [[[], 384, 0]]])
})
