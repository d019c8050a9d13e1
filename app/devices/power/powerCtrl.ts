import type { Slot } from '../../../classes/Power/GoPowerController'
import { addOperations, type Joined, Service } from '../../core/Service'
import { acLines } from './acLines'
import { batteryGauges } from './batteryGauges'
import { generatorMaintenance, usualMaintenance } from './generatorMaintenance'
import { inverterKeys } from './inverterKeys'
import { loadRows } from './loadRows'
import { razaMode } from './razaMode'

const operations = [acLines, batteryGauges, generatorMaintenance, inverterKeys, loadRows, razaMode] as const
export interface PowerCtrl extends Joined<typeof operations> {}

/** What is on view on the power pages. */
export class PowerCtrl extends Service {
  /** The charger that waits for the owner's word to be switched off. */
  chargerToDisable: 1 | 2 = 1

  /** The battery on view, of the two that a solar charger of Go Power! can have. */
  selectedBatteryInstance: Slot = 1

  /** The page of an Onan generator shows what its owner needs, what is due, or all that a technician asks for. */
  onanPage: 'power' | 'maintenance' | 'technician' = 'power'
  techShow: 'engine' | 'acPower' | 'dcPower' = 'engine'
  onanRvMaintenanceList = usualMaintenance()

  // The generator mode of a Raza regulator
  showRazaWarning = false
  /** The key that enables it was held for long enough. */
  razaEnableBtn = false
  /** In percent: how far the bar of that key fills. */
  razaProgress = 0

  getChassisBridgeName(): string {
    const { chassisBridge, power } = this.services.powerSvc
    return (power.dcPower?.chassis?.chassisBridge && chassisBridge?._name) || 'Chassis Details'
  }

  /** Opens the page of one of the solar chargers of FSi. */
  fsiControllerNav(number: number): void {
    const { RootState, powerSvc } = this.services
    powerSvc.currentSolarCharger = powerSvc.fsiChargers[number]
    RootState.changeScreen('fsiSolarController', 'footer')
  }

  /** A page begins where it always does. */
  openPage(): void {
    Object.assign(this, new PowerCtrl(this.services))
  }
}

addOperations(PowerCtrl, operations)
