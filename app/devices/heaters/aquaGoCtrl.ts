import type { AquaGo } from '../../../classes/Heaters/AquaGo'
import { HeaterCtrl } from './HeaterCtrl'

export class AquaGoCtrl extends HeaterCtrl {
  get heater(): AquaGo | undefined {
    return this.services.tankSvc.aquaGoHeater
  }

  /** The coach has one, unless an option says otherwise. */
  get isThere(): boolean {
    const { aquaGoOpt } = this.services.RootState.circuits
    return this.heater !== undefined && (!aquaGoOpt || aquaGoOpt.state === true)
  }

  /** Not every AquaGo can be kept from freezing. */
  get hasAntiFreeze(): boolean {
    const { RootState, tankSvc } = this.services
    const { antiFreezeOpt } = RootState.circuits
    return !tankSvc.aquaGoNoAntiFreeze && (!antiFreezeOpt || antiFreezeOpt.state === true)
  }
}
