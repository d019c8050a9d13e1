import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import type { Circuit } from '../../common/circuit'
import { Awning } from './Awning'

declare module '../../common/circuit' {
  interface Circuit {
    sliderMin?: number
    sliderMax?: number
    sliderStep?: number
  }
}

const motions = ['Stopped', 'Extending', 'Retracting']
const LOCKED = 2

/** An awning that tells how far out it is, in steps of half a percent. */
export class CareFreeAwning extends Awning {
  /** "Stopped", "Extending", "Retracting" or "unspecified". */
  motion = 'Stopped'
  position = 0
  /** It reports that it may not go out. */
  oemExtensionLock = false
  readonly sliderMin: number
  readonly sliderMax: number
  readonly sliderStep: number
  /** Which way half a percent is rounded while it doesn't move. */
  lastMathOperation: 'ceil' | 'floor' = 'ceil'
  /** Where the owner's slider is, until the awning has stopped. */
  #chosen: number | undefined

  constructor(circuit: Circuit) {
    super(circuit)
    this.sliderMin = circuit.sliderMin ?? 0
    this.sliderMax = circuit.sliderMax ?? 200
    this.sliderStep = circuit.sliderStep ?? 10
  }

  get movementPosition(): number {
    return this.#chosen ?? this.position
  }

  set movementPosition(position: number) {
    this.#chosen = position
  }

  /** Reads its AWNING_STATUS. */
  setStatusFromCan([, motion, position, , lock]: CanData): void {
    const before = this.motion
    this.motion = motions[motion] ?? 'unspecified'
    const { [`${this.refName}Ext`]: extend, [`${this.refName}Ret`]: retract } = this.buttons
    if (extend) extend.state = this.motion === 'Extending'
    if (retract) retract.state = this.motion === 'Retracting'

    // Whole percents, in the direction of travel.
    if (this.motion === 'Extending') this.lastMathOperation = 'ceil'
    if (this.motion === 'Retracting') this.lastMathOperation = 'floor'
    const reached = 2 * Math[this.lastMathOperation](position / 2)
    if (reached % this.sliderStep === 0) this.position = reached

    this.oemExtensionLock = bits(lock, 6, 2) === LOCKED
    if (this.motion === 'Stopped' && before !== 'Stopped') this.#chosen = undefined
  }
}
