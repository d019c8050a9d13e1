import { hasCommands } from '../../common/circuit'
import { followClicks, followKeys, followMouse } from './mouseAndKeys'
import { Service } from './Service'

/** What a step of a gesture performs, perhaps in its own time. It gets the touch event, whose `customType` names the step. */
export type GestureAction = (event: Event & { customType?: GestureStep }) => unknown

export type GestureStep = 'touchNow' | 'touchStart' | 'touchEnd' | 'holdStart' | 'holdEnd' | 'swipeStart' | 'swipeEnd'

/** What an element does when it is touched. */
export interface Gestures {
  /** When the finger has rested for 250 ms, or leaves sooner. */
  touch?: GestureAction
  /** At once when the finger comes down. */
  touchNow?: GestureAction
  /** On release, unless the finger held or moved. */
  touchEnd?: GestureAction
  /** Once per interval while the finger stays down. */
  hold?: GestureAction
  /** In milliseconds; 1000 unless given. */
  holdInterval?: number
  /** In milliseconds, until `hold` is performed first; an interval unless given. */
  holdDelay?: number
  /** Asked before every repetition of `hold`. */
  holdCondition?: () => boolean
  /** On release after an interval, with or without a `hold`. */
  holdEnd?: GestureAction
  /** Once, when the finger has moved before anything else happened. */
  swipeStart?: GestureAction
  /** Performs `touchEnd` also on release after a swipe. */
  swipeEnd?: boolean
  /** The element must not act now. Asked until the finger leaves: a lock that closes meanwhile ends the gesture. */
  isLocked?: () => boolean
  /** It stops machinery, which does no harm where a finger was aimed at something else: the page takes one also while it settles. */
  stops?: boolean
}

/**
 * Puts an element under the gesture engine:
 * `<button class="bttn" {...gestures({ touchEnd: open, swipeStart: close })}>`
 */
export function gestures(declared: Gestures) {
  return {
    onTouchStart: (event: TouchEvent) => declare(event, declared),
    'data-stops': declared.stops || undefined,
  }
}

/** What `gestures` and its short forms make, for a part of a page that hands it on to an element. */
export type Touches = ReturnType<typeof gestures>

/** The short form of `gestures` for an element that is only tapped. It acts as the finger leaves. */
export function touch(action: GestureAction) {
  return gestures({ touchEnd: action })
}

/** In milliseconds: a finger that stays for so long asks for more than one step. */
const REPEAT_DELAY = 500

/** The same for an element that acts again and again while it is held; `options` say what is different then. */
export function repeat(
  action: GestureAction,
  options?: Pick<Gestures, 'hold' | 'holdInterval' | 'holdCondition' | 'holdEnd'>,
) {
  return gestures({ touchEnd: action, hold: action, holdDelay: REPEAT_DELAY, ...options })
}

/** A touch as circuits know it: they are configured with a command list for each of these. */
export type CircuitEvent = 'press' | 'pressRelease' | 'hold' | 'holdRelease'

/** What there is to send for each step of a touch, as a circuit has it. */
export type StepCommands = { [step in CircuitEvent]?: unknown }

/** What there is for each step, where it isn't found under its name: `stepCommands(step => fan[`low${step}`])`. */
export function stepCommands(commandsOf: (step: CircuitEvent) => unknown): StepCommands {
  const steps = ['press', 'pressRelease', 'hold', 'holdRelease'] as const
  return Object.fromEntries(steps.map(step => [step, commandsOf(step)]))
}

/** What the key of a circuit may add to its touch. */
export interface CircuitTouchOptions extends Pick<Gestures, 'holdInterval' | 'isLocked' | 'stops'> {
  /** It moves something, which hears "hold" also without commands for that. */
  isMachinery?: boolean
}

/**
 * The short form for the key of a circuit: `{...circuitTouch(circuit, event => dgnSvc.configCan(circuit, event))}`
 *
 * Its commands tell how it is touched. What the touch itself ends begins under the finger. Anything else waits until that
 * leaves, and "press" comes right before the next step. One that stops something is pressed as the finger comes down: the
 * touch may be cut short before it counts as one.
 */
export function circuitTouch(
  commands: StepCommands = {},
  action: (event: CircuitEvent) => void,
  { isMachinery, ...options }: CircuitTouchOptions = {},
) {
  const { stops } = options
  const has = (step: CircuitEvent) => hasCommands(commands[step])
  const isHeld = has('hold') || has('holdRelease')
  // What moves only with "hold" has the finger before that: a thumb that drifts meanwhile must not scroll the page.
  const begins = has('press') ? isHeld || has('pressRelease') : isMachinery && has('hold')
  const isTold = begins && isMachinery
  const press = () => action('press')
  let isPressed = false
  const tell = (event: CircuitEvent) => () => {
    if (!isPressed && !begins && !stops) press()
    isPressed = !event.endsWith('Release')
    return action(event)
  }
  return gestures({
    touchNow: stops ? press : undefined,
    touch: begins && !stops ? press : undefined,
    touchEnd: tell('pressRelease'),
    hold: has('hold') || isTold ? tell('hold') : undefined,
    holdEnd: isHeld || isTold ? tell('holdRelease') : undefined,
    ...options,
  })
}

/** What the elements under a finger declared for this touch, the inner one first; read by the engine at the page's root. */
const declarations = new WeakMap<Event, Pick<Gesture, 'element' | 'gestures' | 'place'>[]>()

function declare(event: TouchEvent, declared: Gestures): void {
  if (declared.isLocked?.()) return
  const element = event.currentTarget as Element
  const touched = { element, gestures: declared, place: element.getBoundingClientRect() }
  declarations.set(event, [...(declarations.get(event) ?? []), touched])
}

/** A finger that rests this long, in milliseconds, touches; one that first moves this far, in pixels, swipes. */
const TOUCH_DELAY = 250
const SWIPE_DISTANCE = 10
const HOLD_INTERVAL = 1000
/** In milliseconds: a finger that comes down so soon after the page has changed by itself was aimed at what was there. */
const AIM = 300
/** In milliseconds: what has scrolled so short a time ago still does. */
const GLIDE = 50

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
  /** Its latest event. */
  event: Event
  /** The element that it acts on, of several inside each other the outer one, and what that declares. */
  element: Element
  gestures: Gestures
  /** Where that was as the finger came down. */
  place: DOMRect
  /** It has stayed for a while, or something was performed: it is too late for a swipe. */
  rested: boolean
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
  /** What was touched last, until it leaves the page. */
  #touched: Element | undefined
  /** An action is being performed. */
  #isPerforming = false
  readonly #touch = this.services.timers.create()
  readonly #hold = this.services.timers.create()
  readonly #settling = this.services.timers.create()
  #settledAt = 0
  readonly #gliding = this.services.timers.create()
  /** What has scrolled last, and when. */
  #scrolled: Pick<Event, 'target' | 'timeStamp'> | undefined

  /** Follows every finger on the page, and mouse, keyboard and screen reader as if they were one. */
  attach(root: HTMLElement): void {
    this.#root = root
    for (const type of ['touchstart', 'pointerdown']) {
      root.addEventListener(type, event => this.#passOver(event), { capture: true, passive: false })
    }
    root.addEventListener('touchstart', event => this.#fingerDown(event), { passive: false })
    // An iPhone lets only who has listened before the finger came keep the page still.
    root.addEventListener('touchmove', () => {}, { passive: false })
    root.addEventListener('scroll', event => this.#pageScrolled(event), { capture: true, passive: true })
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
    this.#settling.after(this.#settledAt - now, () => this.#showSettling())
    this.#showSettling()
  }

  /** Until the class has gone, some fingers are passed over. */
  #showSettling(): void {
    this.#root?.classList.toggle('settling', this.#settling.running || this.#gliding.running)
  }

  /** A finger or mouse that was aimed at what has just moved may scroll, but touches nothing. Keys aim by the focus. */
  #passOver(event: Event): void {
    const element = event.target as Element
    const isAimed = !this.#settling.running && !this.#glides(event)
    if (isAimed || !event.isTrusted || element.closest('[data-stops]')) return
    event.stopPropagation()
    // The browser itself would move a slider, or open the keyboard.
    if (isField(element)) event.preventDefault()
    if (event.type === 'touchstart' && element.matches('[type=range]')) disableUntilLeft(element as HTMLInputElement)
  }

  /** Whether a finger has come down to stop what glides on. A busy page may hear of it much later. */
  #glides({ target, timeStamp }: Event): boolean {
    if (!this.#scrolled || timeStamp - this.#scrolled.timeStamp >= GLIDE) return false
    return (this.#scrolled.target as Node).contains(target as Node)
  }

  /** Nobody holds what has left the page, or what a dialog lies over. */
  #pageChanged(): void {
    const top = [...(this.#root?.querySelectorAll('dialog') ?? [])].at(-1)
    const hasKeyLeft = this.#touched?.isConnected === false
    // The second of two quick touches was meant for the key that has gone or is covered, not for what lies there now.
    if (top !== this.#top || hasKeyLeft) this.settle()
    if (hasKeyLeft) this.#touched = undefined
    this.#top = top
    const element = this.#gesture?.element
    if (element && (!element.isConnected || top?.contains(element) === false)) this.endHold()
  }

  /** The finger has lost what a scrolling page takes along. */
  #pageScrolled({ target, timeStamp }: Event): void {
    this.#scrolled = { target, timeStamp }
    this.#gliding.after(GLIDE, () => this.#showSettling())
    this.#showSettling()
    const gesture = this.#gesture
    if (!gesture) return
    const { left, top } = gesture.element.getBoundingClientRect()
    const distance = Math.max(Math.abs(left - gesture.place.left), Math.abs(top - gesture.place.top))
    if (distance >= SWIPE_DISTANCE) this.endHold()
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
      rested: false,
      begun: false,
      touched: false,
      held: false,
      moved: false,
      swiped: false,
      listening: [],
    }
    this.#gesture = gesture
    this.finger = gesture
    this.#touched = gesture.element
    this.#listen(gesture)
    for (const touched of declared) this.#begin(Object.assign(gesture, touched))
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
    // The browser has taken the finger to scroll, also where nothing can, and may not tell any more where it goes.
    const lose = () => {
      if (gesture.begun) this.endHold()
      this.#touch.stop()
      this.#hold.stop()
    }
    target.addEventListener('pointercancel', lose)
    gesture.listening.push(() => target.removeEventListener('pointercancel', lose))
  }

  #begin(gesture: Gesture): void {
    const { touch, touchNow, touchEnd, hold, holdEnd, holdInterval = HOLD_INTERVAL } = gesture.gestures
    const { holdDelay = holdInterval } = gesture.gestures
    const isHeld = hold || holdEnd
    if (isHeld && this.services.RootState.appState) {
      this.#hold.after(holdDelay, () => {
        this.#hold.every(holdInterval, () => this.#fingerHolds(gesture))
        this.#fingerHolds(gesture)
      })
    } else if (isHeld) {
      // The app is in the background, where nothing may be held: what the finger would start is ended at once.
      gesture.end = 'cut'
      this.#perform(gesture, 'touchEnd', touchEnd)
    }
    this.#perform(gesture, 'touchNow', touchNow)
    this.#touch.after(TOUCH_DELAY, () => {
      gesture.touched = true
      gesture.rested = true
      this.#perform(gesture, 'touchStart', touch)
    })
  }

  #fingerHolds(gesture: Gesture): void {
    const { hold, holdCondition = () => true } = gesture.gestures
    gesture.held = true
    gesture.rested = true
    if (!this.services.RootState.appState) this.endHold()
    else if (holdCondition()) this.#perform(gesture, 'holdStart', hold)
  }

  #fingerMoved(gesture: Gesture, finger: Touch): void {
    const { begun, element, gestures, moved, rested } = gesture
    // The page must not scroll away from under a finger that has begun something.
    if (begun && !gestures.stops) gesture.event.preventDefault()
    if (moved) return
    if (rested) {
      if (!isOver(finger, element)) this.endHold()
      return
    }
    const { pageX, pageY } = finger
    if (Math.max(Math.abs(pageX - gesture.x), Math.abs(pageY - gesture.y)) < SWIPE_DISTANCE) return
    this.#touch.stop()
    this.#hold.stop()
    gesture.moved = true
    if (!gesture.gestures.swipeStart) return
    gesture.swiped = true
    this.#perform(gesture, 'swipeStart', gesture.gestures.swipeStart)
    this.#markScrollers(true)
  }

  #fingerUp(gesture: Gesture): void {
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
    gesture.rested = true
    if (beginnings.has(step)) gesture.begun = true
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

/** Some elements take touches also beside them, and a slider keeps its finger wherever that goes. */
function isOver({ clientX, clientY }: Touch, element: Element): boolean {
  return isField(element) || element.contains(element.ownerDocument.elementFromPoint(clientX, clientY))
}

/** Something is set in it by typing or sliding. */
function isField(element: Element | null): boolean {
  return element?.matches('input, textarea') ?? false
}

/** The browser lets nobody prevent the touch that stops a glide, and would move the slider there. */
function disableUntilLeft(slider: HTMLInputElement): void {
  if (slider.disabled) return
  slider.disabled = true
  const listening = new AbortController()
  const enable = () => {
    listening.abort()
    slider.disabled = false
  }
  for (const type of ['touchend', 'touchcancel']) {
    slider.ownerDocument.addEventListener(type, enable, { capture: true, signal: listening.signal })
  }
}
