import type { Touches } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'

interface Switched {
  /** What is switched. */
  title: string
  on: Touches
  off: Touches
}

/** Switches several things at once, whose states may differ: a key for each way, and the title between them. */
export function OnOff({ title, on, off }: Switched) {
  return (
    <div class="lightMaster">
      <button class="bttn masterOn" aria-label={`${plain(title)} ON`} {...on}>
        ON
      </button>
      <span>{markup(title)}</span>
      <button class="bttn masterOff" aria-label={`${plain(title)} OFF`} {...off}>
        OFF
      </button>
    </div>
  )
}
