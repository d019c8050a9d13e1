import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
import type { SideBarCtrl } from './sideBarCtrl'

/** The way to the coach through the relay server. */
export const remotePairing = {
  /**
   * Pairs with the coach id and the PIN that were typed, or with those of the paired module if one is missing.
   *
   * A phone that was refused has forgotten the id. It still knows the name of its module, so that the PIN is enough. Where
   * nothing is known, what was typed stays for its owner to complete.
   */
  pairRemotely(this: SideBarCtrl): void {
    const { Settings, SocketSvc, bleSocketSvc } = this.services
    const { blePin } = this
    const coachId = this.coachId || (!Settings.coachId && bleSocketSvc.cloudName)
    if (coachId && blePin) SocketSvc.pair(coachId, sixDigits(blePin))
    else if (Settings.coachId) SocketSvc.pair(Settings.coachId, Settings.blePinCode)
    else return
    this.coachId = ''
    this.blePin = ''
  },

  /** The firmware of the module when it was last connected. */
  fwVersions(this: SideBarCtrl): string {
    const { bleVersion, stmVersion, wifiVersion, hwVersion } = this.services.Settings
    return [bleVersion, stmVersion, wifiVersion, hwVersion].filter(Boolean).join(' | ')
  },

  /** Older firmware may not connect to the cloud. */
  isFirmwareOutdated(this: SideBarCtrl): boolean {
    const { stmVersion, wifiVersion } = this.services.Settings
    return Number.parseFloat(stmVersion ?? '') < 2.096 || Number.parseFloat(wifiVersion ?? '') < 1.082
  },
}
