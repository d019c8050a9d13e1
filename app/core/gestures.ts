import { Service } from './Service'

/** What a step of a gesture performs. It gets the touch event, whose `customType` names the step. */
export type GestureAction = (event: Event & { customType?: GestureStep }) => void

export type GestureStep = 'touchNow' | 'touchStart' | 'touchEnd' | 'holdStart' | 'holdEnd' | 'swipeStart' | 'swipeEnd'

/** What an element does when it is touched. */
export interface Gestures {
  /** A tap. Without it the element never reacts; one that acts only on release gives an empty one. */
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
  /** Closes a swipe on release, through `touchEnd`. */
  swipeEnd?: boolean
}

/**
 * Puts an element under the gesture engine:
 * `<button class="bttn" {...gestures({ touch: () => lightCtrl.toggle(light) })}>`
 */
export function gestures(declared: Gestures) {
  return { onTouchStart: (event: TouchEvent) => declare(event, declared) }
}

/** The short form of `gestures` for an element that is only tapped. */
export function touch(action: GestureAction) {
  return gestures({ touch: action })
}

/** What the elements under a finger declared for this touch, the inner one first; read by the engine at the page's root. */
const declarations = new WeakMap<Event, { element: Element; gestures: Gestures }[]>()

function declare(event: TouchEvent, declared: Gestures): void {
  const element = event.currentTarget as Element
  declarations.set(event, [...(declarations.get(event) ?? []), { element, gestures: declared }])
}

/** Turns touches into taps, holds and swipes. */
export class GestureEngine extends Service {}
