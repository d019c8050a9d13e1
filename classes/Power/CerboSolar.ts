import { u16, u32 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import type { CerboSettings } from './Power'

const modes = ['----', 'No Charge', 'Bulk', 'Absorption', 'Overcharge', 'Equalize', 'Float', 'Constant Volts/Current']

const NONE = '----'
const [NO_DATA, NO_DATA_32] = [0xffff, 0xffffffff]

/** The solar charger behind a Victron Cerbo. */
export class CerboSolar {
  hide: boolean
  mode = NONE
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
    this.totalYield = u32(data, 3) === NO_DATA_32 ? NONE : u32(data, 3)
  }

  SOLAR_CONTROLLER_BATTERY_STATUS(data: CanData): void {
    const [volts, current] = [u16(data, 3), u16(data, 5)]
    const hasData = volts !== NO_DATA && current !== NO_DATA
    this.batteryVolts = volts === NO_DATA ? NONE : volts / 20
    this.batteryCurrent = current === NO_DATA ? NONE : current / 20 - 1600
    this.power = hasData ? Math.floor((volts / 20) * (current / 20 - 1600)) : NONE
  }

  SOLAR_CONTROLLER_ARRAY_STATUS(data: CanData): void {
    const [volts, current] = [u16(data, 1), u16(data, 3)]
    this.panelVolts = volts === NO_DATA ? NONE : volts / 20
    this.panelCurrent = current === NO_DATA ? NONE : Math.floor(current / 20 - 1600)
  }
}
