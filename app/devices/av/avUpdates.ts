import type { AvData } from '../../../classes/AV/AvData'
import { registry } from '../../../common/records'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** How the screen follows the zones and devices that the coach has. */
export const avUpdates = {
  /** The screen comes on view with its zones. What they watch and hear stays known: they could not be turned off otherwise. */
  loadAV(this: AvScreenCtrl): void {
    this.exitSetup()
    if (!this.av.customAV && Object.keys(this.activities).length === 0) this.forgetActivities()
  },

  /** Forgets what the zones watch and hear, and their remotes. */
  forgetActivities(this: AvScreenCtrl): void {
    this.currentDevices = registry()
    this.activities = registry()
    this.remote = registry()
  },

  /** Another phone has changed the zones and devices, or the module tells only that it can't keep them. */
  updateAVRemotes(this: AvScreenCtrl, told: AvData | undefined): void {
    if (!told) return
    const { zones, deviceList } = told
    // Fails where they can't be read, and nothing may have changed by then.
    if (deviceList || zones) this.av.takeChange({ zones, deviceList })
    if (!deviceList) this.forgetActivities()
  },
}
