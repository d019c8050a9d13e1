import type { CanByte } from '../../common/can'
import type { ConfigLoaderSvc } from './configLoaderSvc'

/** CHARGER_CONFIGURATION_COMMAND_2 to both chargers: it makes them report. */
const chargerRequests = [1, 2].map(charger => ['0x19FF9500', charger, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff])

/** Asks the controller on an instance for one of its variables; `bank` is two hex digits. */
export function variableRequest(instance: number, variable: number, bank: string): CanByte[] {
  return ['0x19FED900', 0xff, instance, variable, bank, 0xff, 0xff, 0xd3, 0xff]
}

/** What the panel asks of the coach after it has connected. */
export const variableRequests = {
  /** Asks for the configuration variables: on every connection of the local link, once per run on the remote one. */
  requestCvs(this: ConfigLoaderSvc): void {
    const { RootState, Settings, SocketSvc } = this.services
    console.log('Requesting Status Of CVs')
    this.waits.variables.stop()
    if (!this.variables) {
      console.log('NO CV CIRCUITS')
      this.waits.variables.after(3000, () => this.requestCvs())
      return
    }
    openLandingZone(this)
    if (this.variablesRequested && Settings.activeSvc === 'remote') return
    this.variablesRequested = true
    const requests: CanByte[][] = [...chargerRequests]
    for (const [number, { cvBank = '0' }] of Object.entries(this.variables)) {
      // "12a" is told by the same variable as 12.
      if (/\D/.test(number)) continue
      requests.push(variableRequest(RootState.QMDInstance, Number(number), `${cvBank}F`))
    }
    SocketSvc.sendOneByOne(requests)
  },

  /** Asks every node for its second load status, where the configuration wants that. */
  requestDcLoadStatus2(this: ConfigLoaderSvc): void {
    const { dgnSvc } = this.services
    if (this.inForce?.data.circuits.dcLoad2?.requestOnStart === true) {
      dgnSvc.canHandler('can,0x18EAFF00,0xDC,0xFE,0x01,0x00,0x00,0x00,0x00,0x00')
    } else {
      console.warn('requestDcLoadStatus2 did not run...')
    }
  },
}

/** Goes on to the climate zone that the owner has chosen to start on, once there are zones. */
function openLandingZone(loader: ConfigLoaderSvc): void {
  const { hvacSvc, navCtrl, navSvc, platform } = loader.services
  if (loader.landed) return
  loader.landed = true
  if (platform.storage.get('customHomePage') !== 'hvac' || navSvc.currentScreen !== 'hvac') return
  const zone = platform.storage.get('customSubPage') ?? navCtrl.getFirstHvacZone()
  if (zone && hvacSvc.hvacButtons?.includes(zone)) navSvc.changeScreen('hvac', zone)
}
