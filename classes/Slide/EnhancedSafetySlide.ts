import type { Circuit } from '../../common/circuit'
import { Slide } from './Slide'

declare module '../../common/circuit' {
  interface Circuit {
    /** In seconds: how long a finger waits on the key before the slide moves. */
    buttonTimeout?: number
  }
}

const USUAL_TIMEOUT = 10
/** In seconds: what each step of a touch takes off, as often as it comes. */
const STEP = 0.5

/** A slide that moves only after a finger has rested on its key for a while. */
export class EnhancedSafetySlide extends Slide {
  readonly buttonTimeout: number
  /** The seconds left. */
  buttonTime: number
  /** The button under the finger. */
  held: Circuit | undefined

  constructor(circuit: Circuit) {
    super(circuit)
    this.buttonTimeout = circuit.buttonTimeout || USUAL_TIMEOUT
    this.buttonTime = this.buttonTimeout
  }

  /** Takes a step of a touch, and tells whether the time is over. Every touch begins it anew. */
  countDown(button: Circuit, event: 'press' | 'hold'): boolean {
    if (event === 'press') this.buttonTime = this.buttonTimeout
    this.held = button
    if (this.buttonTime <= 0) return true
    this.buttonTime -= STEP
    return false
  }

  resetButtonTime(): void {
    this.buttonTime = this.buttonTimeout
    this.held = undefined
  }
}
