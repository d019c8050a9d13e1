import { Service } from '../core/Service'
import type { MasterState } from '../devices/lighting/Light'

/** The home screen. */
export class HomeCtrl extends Service {
  lightMasterToggle(location: string, state: MasterState): void {
    this.services.lightSvc.toggleMaster(location, state)
  }

  lightMasterFullOn(location: string, state: MasterState): void {
    if (state !== 'off') this.services.lightSvc.fullOnMaster(location)
  }
}
