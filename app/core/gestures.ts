import { followClicks, followKeys, followMouse } from './mouseAndKeys'
import { Service } from './Service'

/** What a step of a gesture performs, perhaps in its own time. It gets the touch event, whose `customType` names the step. */
export type GestureAction = (event: Event & { customType?: GestureStep }) => unknown

export type GestureStep = 'touchNow' | 'touchStart' | 'touchEnd' | 'holdStart' | 'holdEnd' | 'swipeStart' | 'swipeEnd'

/** What an element does when it is touched. */
export interface Gestures {
  /** When the finger has rested for 250 ms, or leaves sooner. An element that acts only on release gives `nothing`. */
  touch: GestureAction
  /** At once when the finger comes down. */
  touchNow?: GestureAction
  /** On release, unless the finger held or moved. */
  touchEnd?: GestureAction
  /** Once per interval while the finger stays down. */
  hold?: GestureAction
  /** In milliseconds; 1000 unless given. */
  holdInterval?: number
  /** Asked before every repetition of `hold`. */
  holdCondition?: () => boolean
  /** On release after a hold. */
  holdEnd?: GestureAction
  /** Once, when the finger has moved before anything else happened. */
  swipeStart?: GestureAction
  /** Performs `touchEnd` also on release after a swipe. */
  swipeEnd?: boolean
  /** The element must not act now. Asked until the finger leaves: a lock that closes meanwhile ends the gesture. */
  isLocked?: () => boolean
  /**
   * It moves something for as long as a finger is on it. The page can't scroll it away from under one that has begun that, and
   * a finger that slips off ends the gesture.
   */
  moves?: boolean
  /** It stops machinery, which does no harm where a finger was aimed at something else: the page takes one also while it settles. */
  stops?: boolean
}

/**
 * Puts an element under the gesture engine:
 * `<button class="bttn" {...gestures({ touch: () => lightCtrl.toggle(light) })}>`
 */
export function gestures(declared: Gestures) {
  return {
    onTouchStart: (event: TouchEvent) => declare(event, declared),
    // An iPhone lets only who has listened before the finger came keep the page still.
    onTouchMove: declared.moves ? nothing : undefined,
    'data-stops': declared.stops || undefined,
  }
}

/** What `gestures` and its short forms make, for a part of a page that hands it on to an element. */
export type Touches = ReturnType<typeof gestures>

/** The short form of `gestures` for an element that is only tapped. */
export function touch(action: GestureAction) {
  return gestures({ touch: action })
}

/** The short form for an element that acts when the finger leaves it, and not at all after a long press or a swipe. */
export function release(action: GestureAction) {
  return gestures({ touch: nothing, touchEnd: action, hold: nothing })
}

/** The same for an element that also acts after a long press, as the finger leaves it. */
export function leave(action: GestureAction) {
  return gestures({ touch: nothing, touchEnd: action, hold: nothing, holdEnd: action })
}

/** The same for an element that acts again and again while it is held. */
export function repeat(action: GestureAction, holdInterval?: number) {
  return gestures({ touch: nothing, touchEnd: action, hold: action, holdInterval })
}

/** A touch as circuits know it: they are configured with a command list for each of these. */
export type CircuitEvent = 'press' | 'pressRelease' | 'hold' | 'holdRelease'

/** What the key of a circuit may add to its touch. */
export interface CircuitTouchOptions extends Pick<Gestures, 'holdInterval' | 'isLocked' | 'moves' | 'stops'> {
  /** Nothing in the touch ends what it begins. So that begins only as the finger leaves, and not if that only scrolls on. */
  goesOn?: boolean
}

/**
 * The short form for the key of a circuit: `{...circuitTouch(event => dgnSvc.configCan(circuit, event))}`
 *
 * One that stops something is pressed as the finger comes down: the touch may be cut short before it counts as one.
 */
export function circuitTouch(
  action: (event: CircuitEvent) => void,
  { goesOn = false, ...options }: CircuitTouchOptions = {},
) {
  const press = () => action('press')
  const tap = () => {
    press()
    action('pressRelease')
  }
  if (goesOn) return gestures({ touch: nothing, touchEnd: tap, hold: nothing, holdEnd: tap, ...options })
  return gestures({
    ...(options.stops ? { touchNow: press, touch: nothing } : { touch: press }),
    touchEnd: () => action('pressRelease'),
    hold: () => action('hold'),
    holdEnd: () => action('holdRelease'),
    ...options,
  })
}

/**
 * The `touch` and `hold` of an element that acts only when the finger leaves it.
 *
 * The engine knows it: a gesture that is cut short before it has begun anything else ends without `touchEnd` or `holdEnd`,
 * which would start something then.
 */
export const nothing: GestureAction = () => {}

/** What the elements under a finger declared for this touch, the inner one first; read by the engine at the page's root. */
const declarations = new WeakMap<Event, { element: Element; gestures: Gestures }[]>()

function declare(event: TouchEvent, declared: Gestures): void {
  if (declared.isLocked?.()) return
  const element = event.currentTarget as Element
  declarations.set(event, [...(declarations.get(event) ?? []), { element, gestures: declared }])
}

/** A finger that rests this long, in milliseconds, touches; one that first moves this far, in pixels, swipes. */
const TOUCH_DELAY = 250
const SWIPE_DISTANCE = 10
const HOLD_INTERVAL = 1000
/** In milliseconds: a finger that comes down so soon after the page has changed by itself was aimed at what was there. */
const AIM = 300

/** The steps that start something. */
const beginnings = new Set<GestureStep>(['touchNow', 'touchStart', 'holdStart'])

/** A finger that has come down on an element. */
export interface Finger {
  /** It has left the page, or its touch was cut short: by a lock, a dialog, a pause of the app, or as it slipped off its key. */
  end?: 'left' | 'cut'
  /** How many of its actions are being performed. */
  pending: number
}

/** What one finger has done since it came down. */
interface Gesture extends Finger {
  /** The finger, and where on the page it came down. */
  identifier: number
  x: number
  y: number
  /** How far down its element was when the page was about to scroll, if it ever was. */
  top?: number
  /** Its latest event. */
  event: Event
  /** The element that it acts on, of several inside each other the outer one, and what that declares. */
  element: Element
  gestures: Gestures
  /** Some action was performed: it is too late for a swipe. */
  performed: boolean
  /** The finger has started something, which must end with it. */
  begun: boolean
  touched: boolean
  held: boolean
  moved: boolean
  swiped: boolean
  /** Each ends the listening to one thing that the finger may do. */
  listening: (() => void)[]
}

/**
 * Turns touches into taps, holds and swipes.
 *
 * There is one gesture at a time, that of the finger that came down last. However a gesture ends, it also ends what it
 * has started: a finger may be all that keeps an awning or a slide moving.
 */
export class GestureEngine extends Service {
  #root: HTMLElement | undefined
  /** The dialog that lies over all else. */
  #top: Element | undefined
  #gesture: Gesture | undefined
  /** The finger on the page, or the one that was there last. */
  finger: Finger | undefined
  /** An action is being performed. */
  #isPerforming = false
  readonly #touch = this.services.timers.create()
  readonly #hold = this.services.timers.create()
  readonly #settling = this.services.timers.create()
  #settledAt = 0

  /** Follows every finger on the page, and mouse, keyboard and screen reader as if they were one. */
  attach(root: HTMLElement): void {
    this.#root = root
    for (const type of ['touchstart', 'pointerdown']) {
      root.addEventListener(type, event => this.#passOver(event), { capture: true, passive: false })
    }
    root.addEventListener('touchstart', event => this.#fingerDown(event), { passive: false })
    new MutationObserver(() => this.#pageChanged()).observe(root, { childList: true, subtree: true })
    // A touch that ends typing comes again as a mouse, which would take the focus from the dialog that it has opened.
    root.ownerDocument.addEventListener('mousedown', event => {
      if (this.#settling.running) event.preventDefault()
    })
    followMouse(root)
    followKeys(root)
    followClicks(root)
    // What is typed, or set by a slider, changes the page as a touch does.
    for (const type of ['input', 'change']) root.addEventListener(type, () => this.services.RootState.apply())
  }

  /**
   * Ends the gesture under way without waiting for the finger, because the platform took the touch away, the touched
   * element has left the page or the app is about to pause. Nothing new is performed, only the end of what has begun.
   */
  endHold(): void {
    const gesture = this.#gesture
    if (!gesture) return
    this.#forget()
    gesture.end = 'cut'
    if (!gesture.begun) return
    const { touchEnd, holdEnd } = gesture.gestures
    if (gesture.held) this.#perform(gesture, 'holdEnd', holdEnd)
    else this.#perform(gesture, 'touchEnd', touchEnd)
  }

  /**
   * Ends the gesture under way if its element has been locked since it began, or for another reason. To be asked after every
   * change.
   */
  endIfLocked(isBarred = false): void {
    const gesture = this.#gesture
    // An action that is being performed may have more to send, which its end must not overtake.
    if (!gesture || this.#isPerforming) return
    if (isBarred || gesture.gestures.isLocked?.()) this.endHold()
  }

  /** Whether a finger rests on something. */
  get isTouched(): boolean {
    return this.#gesture !== undefined
  }

  /**
   * Has the page take no new finger while it moves by itself, for so many ms, and until somebody can have seen what lies where
   * now: a slide may lie where a harmless key was.
   */
  settle(movement = 0): void {
    const now = performance.now()
    this.#settledAt = Math.max(this.#settledAt, now + movement + AIM)
    this.#root?.classList.add('settling')
    this.#settling.after(this.#settledAt - now, () => this.#root?.classList.remove('settling'))
  }

  /** A finger or mouse that was aimed at what has just moved may scroll, but touches nothing. Keys aim by the focus. */
  #passOver(event: Event): void {
    const element = event.target as Element
    if (!this.#settling.running || !event.isTrusted || element.closest('[data-stops]')) return
    event.stopPropagation()
    // The browser itself would move a slider, or open the keyboard.
    if (isField(element)) event.preventDefault()
  }

  /** Nobody holds what has left the page, or what a dialog lies over. */
  #pageChanged(): void {
    const top = [...(this.#root?.querySelectorAll('dialog') ?? [])].at(-1)
    // Two quick touches on a key must not answer the question that it asks, nor go through to what lies below a dialog.
    if (top !== this.#top) this.settle()
    this.#top = top
    const element = this.#gesture?.element
    if (element && (!element.isConnected || top?.contains(element) === false)) this.endHold()
  }

  #fingerDown(event: TouchEvent): void {
    const declared = declarations.get(event)
    if (!declared) return
    if (this.#gesture?.swiped) this.#fingerUp(this.#gesture)
    this.endHold()

    const { identifier, pageX, pageY } = event.changedTouches[0]
    const gesture: Gesture = {
      pending: 0,
      identifier,
      x: pageX,
      y: pageY,
      event,
      ...declared[0],
      performed: false,
      begun: false,
      touched: false,
      held: false,
      moved: false,
      swiped: false,
      listening: [],
    }
    this.#gesture = gesture
    this.finger = gesture
    this.#listen(gesture)
    for (const { element, gestures } of declared) {
      gesture.element = element
      gesture.gestures = gestures
      this.#begin(gesture)
    }
  }

  /** Listens where the finger came down: its events go there even when a redraw has taken that element off the page. */
  #listen(gesture: Gesture): void {
    const target = gesture.event.target as HTMLElement
    const on = (type: 'touchmove' | 'touchend' | 'touchcancel', handler: (finger: Touch) => void) => {
      const listener = (event: TouchEvent) => {
        const finger = Array.from(event.changedTouches).find(({ identifier }) => identifier === gesture.identifier)
        if (!finger) return
        gesture.event = event
        // The browser would repeat the touch as a mouse, which only a field needs, to take the focus or to lose it.
        const isTap = type === 'touchend' && event.cancelable
        if (isTap && ![target, target.ownerDocument.activeElement].some(isField)) event.preventDefault()
        handler(finger)
      }
      // Not passive, so that an action can keep the page from scrolling.
      target.addEventListener(type, listener, { passive: false })
      gesture.listening.push(() => target.removeEventListener(type, listener))
    }
    on('touchmove', finger => this.#fingerMoved(gesture, finger))
    on('touchend', () => this.#fingerUp(gesture))
    on('touchcancel', () => this.endHold())
    // The page is about to scroll, perhaps under another finger. A thumb that only drifts says the same, and where nothing
    // can scroll.
    const mayScroll = () => {
      if (isMoving(gesture) || !gesture.performed) this.endHold()
      else gesture.top = gesture.element.getBoundingClientRect().top
    }
    target.addEventListener('pointercancel', mayScroll)
    gesture.listening.push(() => target.removeEventListener('pointercancel', mayScroll))
  }

  #begin(gesture: Gesture): void {
    const { touch, touchNow, touchEnd, hold, holdInterval = HOLD_INTERVAL, holdCondition } = gesture.gestures
    if (hold && this.services.RootState.appState) {
      this.#hold.every(holdInterval, () => this.#fingerHolds(gesture, holdCondition))
    } else if (hold) {
      // The app is in the background, where nothing may be held: what the finger would start is ended at once.
      gesture.end = 'cut'
      this.#perform(gesture, 'touchEnd', touchEnd)
    }
    this.#perform(gesture, 'touchNow', touchNow)
    this.#touch.after(TOUCH_DELAY, () => {
      gesture.touched = true
      this.#perform(gesture, 'touchStart', touch)
    })
  }

  #fingerHolds(gesture: Gesture, condition = () => true): void {
    gesture.held = true
    gesture.performed = true
    if (!this.services.RootState.appState) this.endHold()
    else if (condition()) this.#perform(gesture, 'holdStart', gesture.gestures.hold)
  }

  #fingerMoved(gesture: Gesture, finger: Touch): void {
    if (isMoving(gesture)) gesture.event.preventDefault()
    if (isMoving(gesture) || awaitsEnd(gesture)) {
      if (!isOver(finger, gesture.element)) this.endHold()
      return
    }
    const { pageX, pageY } = finger
    const distance = Math.max(Math.abs(pageX - gesture.x), Math.abs(pageY - gesture.y))
    if (distance < SWIPE_DISTANCE || gesture.moved || gesture.performed) return
    this.#touch.stop()
    this.#hold.stop()
    gesture.moved = true
    if (!gesture.gestures.swipeStart) return
    gesture.swiped = true
    this.#perform(gesture, 'swipeStart', gesture.gestures.swipeStart)
    this.#markScrollers(true)
  }

  #fingerUp(gesture: Gesture): void {
    if (awaitsEnd(gesture) && hasScrolled(gesture)) {
      this.endHold()
      return
    }
    this.#forget()
    gesture.end = 'left'
    const { touch, touchEnd, holdEnd, swipeEnd } = gesture.gestures
    if (!gesture.touched && !gesture.moved) this.#perform(gesture, 'touchStart', touch)
    if (!gesture.held && !gesture.moved) this.#perform(gesture, 'touchEnd', touchEnd)
    if (gesture.held) this.#perform(gesture, 'holdEnd', holdEnd)
    if (gesture.swiped && swipeEnd) this.#perform(gesture, 'swipeEnd', touchEnd)
  }

  #perform(gesture: Gesture, step: GestureStep, action: GestureAction | undefined): void {
    if (!action) return
    gesture.performed = true
    if (action !== nothing && beginnings.has(step)) gesture.begun = true
    gesture.pending++
    const isInner = this.#isPerforming
    this.#isPerforming = true
    const { RootState } = this.services
    try {
      const done = action(Object.assign(gesture.event, { customType: step }))
      if (done instanceof Promise) {
        gesture.pending++
        done.catch(console.error).finally(() => {
          gesture.pending--
          RootState.apply()
        })
      }
    } catch (error) {
      console.error(error)
    }
    gesture.pending--
    this.#isPerforming = isInner
    RootState.apply()
  }

  #forget(): void {
    this.#touch.stop()
    this.#hold.stop()
    for (const stop of this.#gesture?.listening ?? []) stop()
    if (this.#gesture?.swiped) this.#markScrollers(false)
    this.#gesture = undefined
  }

  /** Marks what must not scroll during a swipe. */
  #markScrollers(swiping: boolean): void {
    for (const element of this.#root?.querySelectorAll('.wontScroll') ?? []) {
      element.classList.toggle('scrollBlock', swiping)
    }
  }
}

/** Something moves for as long as the finger stays. */
function isMoving({ begun, gestures }: Gesture): boolean {
  return begun && gestures.moves === true
}

/** The finger has rested on an element that acts only as it leaves. */
function awaitsEnd({ begun, gestures, performed, swiped }: Gesture): boolean {
  return performed && !begun && !swiped && gestures.touchEnd !== undefined
}

/** The page has taken the element along. */
function hasScrolled({ element, top }: Gesture): boolean {
  return top !== undefined && Math.abs(element.getBoundingClientRect().top - top) >= SWIPE_DISTANCE
}

/** Some elements take touches also beside them. */
function isOver({ clientX, clientY }: Touch, element: Element): boolean {
  return element.contains(element.ownerDocument.elementFromPoint(clientX, clientY))
}

/** Something is set in it by typing or sliding. */
function isField(element: Element | null): boolean {
  return element?.matches('input, textarea') ?? false
}
