/*
 * Collects what a solar charger and its battery report and hands it out as numbers or as texts
 * that stand for none. Configuration, array, status and battery messages each fill their own
 * fields, and array and status messages also note the sender's address, which `request` needs.
 * Where a base handler exists it runs first, and the override rounds or adds to its result.
 */
import type { CanData, CanRxFrame } from '../../common/can'
import { amperesAt, voltsAt } from './dcSource'
import { RatedSolarController, UNKNOWN } from './RatedSolarController'
import { byteAt, cut, hasSensor, ifNumber, NONE, product, type Reading, toTenth, toWhole } from './solarReadings'

const chargeModes: Record<number, string> = { 1: 'Do Not Charge', 2: 'Bulk', 3: 'Absorb', 6: 'Float' }

/** A solar charger of FSi, for one battery. It counts whole amperes and watts. */
export class fsiSolarController extends RatedSolarController {
  readonly type = 'FSI'
  batteryType = 'N/A'
  /** "Connected" or "Disconnected" */
  batterySensorPresent = NONE
  chargeMode = '---'
  batteryVolts: Reading = NONE
  batteryAmps: Reading = NONE
  /** In °C. */
  batteryTemp: Reading = NONE

  override get displayName(): string {
    return `Controller ${this.number}`
  }

  override get chargerWatts(): Reading {
    // Volts in tenths times whole amperes can leave a fraction: 13.2 V and 7 A make 92.4, shown as
    // 92.
    return toWhole(super.chargerWatts)
  }

  get batteryWatts(): Reading {
    return product(this.batteryVolts, this.batteryAmps)
  }

  override SOLAR_CONFIG_STATUS(data: CanData): void {
    super.SOLAR_CONFIG_STATUS(data)
    const isPresent = hasSensor(data)
    // Undefined is tested first, or a sensor state that nobody knows would read as 'Disconnected'.
    this.batterySensorPresent = isPresent === undefined ? NONE : isPresent ? 'Connected' : 'Disconnected'
    this.batteryType = this.batteryTypeIn(data)
  }

  override SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS(data: CanData, frame: CanRxFrame): void {
    super.SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS(data, frame)
    // Must follow the base handler, which writes tenths to this field: 7.8 becomes 7.
    this.chargerAmps = toWhole(this.chargerAmps)
  }

  SOLAR_CONTROLLER_STATUS(data: CanData, { SA }: CanRxFrame): void {
    this.sourceAddress = SA
    this.chargeMode = chargeModes[data[6]] ?? UNKNOWN
  }

  SOLAR_CONTROLLER_BATTERY_STATUS(data: CanData): void {
    this.batteryVolts = toTenth(voltsAt(data, 3))
    this.batteryAmps = toWhole(amperesAt(data, 5))
    // The byte counts from -40 °C, so 65 means 25; without data the dashes stay.
    this.batteryTemp = ifNumber(byteAt(data, 7), count => count - 40)
  }

  getChargeMode(): string {
    return this.chargeMode
  }

  override getChargerAmps(): Reading {
    // Returned uncut, as the base getter would turn 7 into "7.0".
    return this.chargerAmps
  }

  override getChargerWatts(): Reading {
    return this.chargerWatts
  }

  getBatteryVolts(): Reading {
    return cut(this.batteryVolts)
  }

  /** Asks for it if the charger hasn't named it. */
  getBatteryType(): string {
    // Before the first configuration message the type is 'N/A' and nothing is sent; only a code
    // without a name leads to a request. The caller gets the present text at once, without waiting
    // for an answer.
    if (this.batteryType === UNKNOWN) this.askForTypes([this.number])
    return this.batteryType
  }
}
