import type { ComponentChildren } from 'preact'
import { repeat } from '../../app/core/gestures'
import { useServices } from '../useServices'
import { Icon } from './icon'

type Step = () => void

interface Steps {
  /** What they step, "Timer". */
  name: string
  /** False where it has come to an end. */
  less: Step | false
  more: Step | false
  /** How much a touch takes or adds, where the keys are to say it. */
  by?: number
  /** Where it is a long way: how many steps it goes at a time, once a key has been held for longer. */
  stride?: number
  /** Whether a key that is held steps again and again. Asked before each step. */
  goesOn?: () => boolean
  /** The keys do nothing now. */
  rests?: boolean
  /** The reading. */
  children: ComponentChildren
}

/** A reading between the keys that step it, again and again while they are held. */
export function Stepper({ name, less, more, by, stride = 1, goesOn = () => true, rests = false, children }: Steps) {
  const { SocketSvc } = useServices()
  const touches = (step: Step) => {
    let since: number | undefined
    return repeat(step, {
      hold() {
        since ??= performance.now()
        const steps = performance.now() - since < SINGLE_STEPS ? 1 : stride
        for (let i = 0; i < steps; i++) step()
      },
      holdInterval: INTERVAL,
      // Steps that wait for a slow link would go on once the finger has left.
      holdCondition: () => !SocketSvc.isSending && goesOn(),
      // One that had to wait all the time steps once, as after a tap.
      holdEnd: () => since === undefined && step(),
    })
  }
  const key = (step: Step | false) => ({
    class: 'bttn activeState',
    'aria-disabled': rests || !step,
    ...(!rests && step && touches(step)),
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

/** In ms: a held key steps this often, and singly for so long. */
const INTERVAL = 250
const SINGLE_STEPS = 1000
