import type { TargetedEvent, TargetedPointerEvent } from 'preact'
import { useRef } from 'preact/hooks'
import { gestures } from '../../app/core/gestures'
import { useServices } from '../useServices'

export interface Slide {
  /** Somebody takes the slider, if only to leave it where it is. */
  begin?: () => void
  slide: (value: number) => void
  /** It has been let go. */
  end?: () => void
}

/**
 * What an `<input type="range">` does when it is touched: `<input type="range" value={level} {...useSlide({ slide })} />`
 *
 * The browser moves a slider as soon as a finger comes down on it, though that may be about to scroll the page. So the first
 * value waits until the finger has moved along the slider, or has lifted.
 */
export function useSlide({ begin, slide, end }: Slide) {
  const { RootState } = useServices()
  const { current: hand } = useRef<{
    /** The next value is the first one of a finger. */
    isNew?: boolean
    /** What the finger does if it lifts now. */
    lift?: () => void
    /** It has the slider. */
    slides?: boolean
  }>({})

  const take = () => {
    if (!hand.slides) begin?.()
    hand.slides = true
  }
  const set = (value: number) => {
    take()
    slide(value)
  }
  const letGo = () => {
    if (hand.slides) end?.()
    hand.slides = false
    RootState.apply()
  }
  const lose = () => Object.assign(hand, { isNew: false, lift: undefined })

  return {
    // What reports what it sets has to know whether a finger is on it.
    ...gestures({}),
    onPointerDown({ pointerType }: TargetedPointerEvent<HTMLInputElement>) {
      hand.isNew = pointerType !== 'mouse'
      hand.lift = begin && take
    },
    /** What comes now is no longer the place where the finger came down. */
    onTouchMove() {
      hand.isNew = false
    },
    onInput(event: TargetedEvent<HTMLInputElement>) {
      const value = event.currentTarget.valueAsNumber
      const { isNew } = hand
      lose()
      if (isNew) hand.lift = () => set(value)
      else set(value)
    },
    /** The finger scrolls the page. */
    onPointerCancel: lose,
    onTouchEnd() {
      hand.lift?.()
      lose()
      letGo()
    },
    onTouchCancel: letGo,
    /** All that arrow keys send. */
    onChange: letGo,
  }
}
