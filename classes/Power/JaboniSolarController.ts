/*
 * Turns the messages of a solar charger into readings for display. Configuration, charging status
 * and temperatures come in separate messages, each of which overwrites its own fields, so readings
 * may differ in age. The getters return what was stored last and send no request.
 */
import { bits } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import { amperesAt, voltsAt } from './dcSource'
import { SolarController } from './SolarController'
import { byteAt, hasSensor, ifNumber, NONE, type Reading } from './solarReadings'

const UNKNOWN = 'unknown'
const batteryTypes = ['Wet', 'Gel', 'AGM', 'Lithium']
const chargeModes: Record<number, string> = { 1: 'No Chrg', 2: 'Bulk', 3: 'Absorb', 6: 'Float' }

/** A solar charger of Jaboni, for one battery. */
export class JaboniSolarController extends SolarController {
  readonly type = 'Jaboni'
  instance: number | string = 'Unknown'
  controllerMode = UNKNOWN
  batterySensorPresent: boolean | string = UNKNOWN
  batteryType = UNKNOWN
  chargeMode = 'No Chrg'
  chargePercent = '0 %'
  /** In °C. */
  heatSinkTemp: Reading = NONE

  override SOLAR_CONFIG_STATUS(data: CanData): void {
    super.SOLAR_CONFIG_STATUS(data)
    this.instance = data[0]
    this.controllerMode = data[2] === 0 ? 'Stand-alone' : UNKNOWN
    // Only a missing answer becomes "unknown"; a false one stays false.
    this.batterySensorPresent = hasSensor(data) ?? UNKNOWN
    // The type is in the upper four bits: 0x20 gives 2, "AGM". Numbers beyond the list give
    // "unknown".
    this.batteryType = batteryTypes[bits(data[3], 4, 4)] ?? UNKNOWN
  }

  SOLAR_CONTROLLER_STATUS(data: CanData, { SA }: CanRxFrame): void {
    this.sourceAddress = SA
    this.chargerVolts = voltsAt(data, 1) ?? NONE
    this.chargerAmps = amperesAt(data, 3) ?? NONE
    // The byte counts half percents, rounded down to whole ones: 151 becomes "75 %".
    this.chargePercent = `${ifNumber(byteAt(data, 5), count => Math.floor(count / 2))} %`
    // Codes without an entry, such as 0 or 4, show as "unknown", not as "No Chrg".
    this.chargeMode = chargeModes[data[6]] ?? UNKNOWN
  }

  SOLAR_TEMP_STATUS(data: CanData): void {
    this.heatSinkTemp = byteAt(data, 5)
    this.boardTemp = byteAt(data, 4)
  }

  override getChargePercent(): string {
    return this.chargePercent
  }

  getChargeMode(): string {
    return this.chargeMode
  }

  getBatteryType(): string {
    return this.batteryType
  }
}
