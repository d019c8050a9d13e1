import { GoPowerController } from '../../classes/Power/GoPowerController'
import type { SolarController } from '../../classes/Power/SolarController'
import { NONE, type Reading, rounded } from '../../classes/Power/solarReadings'
import type { PowerSvc } from '../devices/power/powerSvc'
import { hasGenerator } from '../state/homeScreen'
import type { HomeCtrl } from './HomeCtrl'

/** What the solar widgets show of the charger on view, and of all together. */
const solarReadings = {
  getDisplayName: charger => charger.displayName,
  panelVolts: charger => charger.getPanelVolts(),
  panelVoltsAverage: charger => charger.getPanelVolts(),
  panelAmps: charger => charger.getPanelAmps(),
  chargeMode: charger => charger.getChargeMode(),
  chargePercent: charger => charger.getChargePercent(),
  chargerVolts: charger => charger.getChargerVolts(),
  chargerAmps: charger => charger.getChargerAmps(),
  chargerWatts: charger => charger.getChargerWatts(),
  internalTemp: charger => charger.getBoardTemp(),
  today: charger => (charger instanceof GoPowerController ? charger.getHistory(1, 'today') : NONE),
  chargerVoltsAverage: (_, powerSvc) => rounded(powerSvc.getAverageChargerVolts()),
  panelAmpSum: (_, powerSvc) => rounded(powerSvc.getChargerAmperageSum()),
  totalChargerWatts: (_, powerSvc) => rounded(powerSvc.getTotalPower()),
} satisfies Record<string, (charger: SolarController, powerSvc: PowerSvc) => Reading>

/** What the home screen has of the power. */
export const powerWidgets = {
  showPowerOnHome(this: HomeCtrl): boolean {
    const { backendSvc, powerSvc } = this.services
    const { acSettings, dcSettings, powerPage } = backendSvc.views
    const { batteries, cerboDevices, power } = powerSvc
    const hasBattery = [batteries.house, batteries.chassis].some(battery => battery && !battery.hide)
    const hasPages = acSettings || dcSettings || powerPage
    return Boolean(
      backendSvc.customizeHome ||
        hasBattery ||
        power.homeAmps ||
        cerboDevices.length > 0 ||
        (hasPages ? powerPage || (acSettings && dcSettings) : hasGenerator(this.services)),
    )
  },

  /** A coach that has only chargers with pages of their own has other places for them. */
  isSolarChargerDiv(this: HomeCtrl): boolean {
    return this.services.powerSvc.plainSolarChargers.length > 0
  },

  setSolarObj(this: HomeCtrl, charger: SolarController | undefined): void {
    this.services.powerSvc.currentSolarCharger = charger
  },

  updateSolarWidget(this: HomeCtrl, name: keyof typeof solarReadings): Reading {
    const { powerSvc } = this.services
    const charger = powerSvc.currentSolarCharger
    return charger ? solarReadings[name](charger, powerSvc) : NONE
  },
}
