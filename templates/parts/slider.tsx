import { type Slide, useSlide } from './useSlide'

interface Range extends Omit<Slide, 'begin'> {
  name: string
  /** What is set, where the slider doesn't show it. */
  text?: string
  /** What a screen reader says of it, where that is not its value. */
  spoken?: string
  max: number
  step?: number
  value: number
  /** The colours at its ends; the "RGB" slider has them all. */
  track?: [from: string, to: string] | 'hues'
}

/** Something between 0 and `max`, after its name. */
export function Slider({ name, text, spoken = text, max, step, value, track, slide, end }: Range) {
  const [from, to] = Array.isArray(track) ? track : []
  return (
    <label class="slider">
      {name}
      <input
        class={track ? `isRange ${track === 'hues' ? 'hues' : 'tints'}` : 'isRange'}
        type="range"
        max={max}
        step={step}
        value={value}
        aria-valuetext={spoken}
        style={{ '--from': from, '--to': to }}
        {...useSlide({ slide, end })}
      />
      {text && <span class="quiet">{text}</span>}
    </label>
  )
}
