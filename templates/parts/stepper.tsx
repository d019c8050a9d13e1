import type { ComponentChildren } from 'preact'
import { gestures } from '../../app/core/gestures'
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
  /** Where it is a long way: how many steps it goes at a time, once a key has been held for a second. */
  stride?: number
  /** Asked before each further step of a held key. */
  goesOn?: () => boolean
  /** The keys do nothing now. */
  rests?: boolean
  /** The reading. */
  children: ComponentChildren
}

/** A reading between the keys that step it, again and again while they are held. */
export function Stepper({ name, less, more, by, stride = 1, goesOn, rests = false, children }: Steps) {
  const { SocketSvc } = useServices()
  // Steps that wait for a slow link would go on once the finger has left.
  const holdCondition = () => !SocketSvc.isSending && goesOn?.() !== false
  const key = (step: Step | false) => ({
    class: 'bttn activeState',
    'aria-disabled': rests || !step,
    ...(!rests && step && gestures({ touch: step, hold: repeat(step, stride), holdInterval: INTERVAL, holdCondition })),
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

/** The first time comes together with the touch, which has made its step. */
function repeat(step: Step, stride: number): Step {
  let since: number | undefined
  return () => {
    if (since === undefined) {
      since = performance.now()
      return
    }
    const steps = performance.now() - since < SINGLE_STEPS ? 1 : stride
    for (let i = 0; i < steps; i++) step()
  }
}
