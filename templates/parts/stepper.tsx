import type { ComponentChildren } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { Icon } from './icon'

interface Steps {
  /** What they step, "Timer". */
  name: string
  /** False where it has come to an end. */
  less: Touches | false
  more: Touches | false
  /** How much a touch takes or adds, where the keys are to say it. */
  by?: number
  /** The keys do nothing now. */
  rests?: boolean
  /** The reading. */
  children: ComponentChildren
}

/** A reading between the keys that step it: `<Stepper name="Set Point" less={touch(...)} more={touch(...)}>72</Stepper>` */
export function Stepper({ name, less, more, by, rests = false, children }: Steps) {
  const key = (touches: Touches | false) => ({
    class: 'bttn',
    'aria-disabled': rests || !touches,
    ...(!rests && touches),
  })
  return (
    <div class="setPoint">
      <button {...key(less)} aria-label={`${name} -`}>
        {by ? `- ${by}` : <Icon path="img/frame/minus.svg" />}
      </button>
      {children}
      <button {...key(more)} aria-label={`${name} +`}>
        {by ? `+ ${by}` : <Icon path="img/frame/plus.svg" />}
      </button>
    </div>
  )
}
