import { gestures, nothing } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'

interface Master {
  title: string
  on: () => void
  off: () => void
  /** Goes on as long as "ON" is held. */
  fullOn: () => void
}

/** Switches several lights at once. */
export function LightMaster({ title, on, off, fullOn }: Master) {
  return (
    <div class="lightMaster">
      <button class="bttn masterOn" {...gestures({ touch: nothing, touchEnd: on, hold: fullOn })}>
        ON
      </button>
      <span>{markup(title)}</span>
      <button class="bttn masterOff" {...gestures({ touch: nothing, touchEnd: off })}>
        OFF
      </button>
    </div>
  )
}
