import type { CanData } from '../../../common/can'
import type { PowerSvc } from './powerSvc'

/** What the panel asks before it starts the generator, unless the coach has a question of its own. */
export const START_QUESTION = 'Please confirm operation: <br> Would you like to start the generator?'

export const generator = {
  /** Takes from the status of the generator whether it runs: some coaches tell only that, others every step of a start. */
  GENERATOR_STATUS_1(this: PowerSvc, [status]: CanData): void {
    const { acPower = {} } = this.power
    acPower.genRun = acPower.expandedGenStatus === false ? status === 3 : status !== 0
    this.power.acPower = acPower
    this.services.hvacSvc.raiseGenError()
  },
}
