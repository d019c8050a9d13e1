import type { CanData } from '../../common/can'
import type { CvCircuit } from '../../common/circuit'

/** What the variables of each type change. So far they change nothing. */
export const optionHandlers = {
  /** Shows or hides a system, or chooses its variant. */
  processOpts(_option: CvCircuit, _state: boolean, _data: CanData, _hide: boolean): void {},
  /** Applies every bit of the value as an option of its own. */
  processBitwiseOpt(_option: CvCircuit, _data: CanData): void {},
  /** Names a system. */
  proccessName(_option: CvCircuit, _data: CanData): void {},
  /** Shows as many systems of a kind as the coach has. */
  processCount(_option: CvCircuit, _data: CanData): void {},
  /** Shows or hides a screen. */
  processPageOpts(_option: CvCircuit, _state: boolean): void {},
  /** Passes a status on to other circuits. */
  secondaryStateSet(_variable: CvCircuit, _data: CanData): void {},
}
