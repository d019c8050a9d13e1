import { longCountAt } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { amperesAt, NONE, voltsAt } from './dcSource'
import type { CerboSettings } from './Power'

const modes = ['----', 'No Charge', 'Bulk', 'Absorption', 'Overcharge', 'Equalize', 'Float', 'Constant Volts/Current']

/** The solar charger behind a Victron Cerbo. */
export class CerboSolar {
  hide: boolean
  mode = NONE as string
  /** In kWh. */
  totalYield: number | string = NONE
  batteryVolts: number | string = NONE
  batteryCurrent: number | string = NONE
  /** In watts. */
  power: number | string = NONE
  panelVolts: number | string = NONE
  panelCurrent: number | string = NONE

  constructor(readonly settings: CerboSettings) {
    this.hide = settings.hide ?? false
  }

  get name(): string {
    return this.settings.name ?? ''
  }

  SOLAR_CONTROLLER_STATUS(data: CanData): void {
    this.mode = modes[data[6]] ?? ''
  }

  SOLAR_CONTROLLER_STATUS_5(data: CanData): void {
    this.totalYield = longCountAt(data, 3) ?? NONE
  }

  SOLAR_CONTROLLER_BATTERY_STATUS(data: CanData): void {
    const [volts, amperes] = [voltsAt(data, 3), amperesAt(data, 5)]
    this.batteryVolts = volts ?? NONE
    this.batteryCurrent = amperes ?? NONE
    this.power = volts === undefined || amperes === undefined ? NONE : Math.floor(volts * amperes)
  }

  SOLAR_CONTROLLER_ARRAY_STATUS(data: CanData): void {
    const amperes = amperesAt(data, 3)
    this.panelVolts = voltsAt(data, 1) ?? NONE
    this.panelCurrent = amperes === undefined ? NONE : Math.floor(amperes)
  }
}
