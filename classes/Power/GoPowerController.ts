import { longCountAt } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { Utilities } from '../../common/Utilities'
import { amperesAt, voltsAt } from './dcSource'
import type { PowerMeans } from './PowerMeans'
import { RatedSolarController, UNKNOWN } from './RatedSolarController'
import {
  byteAt,
  cut,
  hasSensor,
  ifNumber,
  NONE,
  product,
  type Reading,
  rounded,
  toTenth,
  wordAt,
} from './solarReadings'

/** One of its batteries. */
export type Slot = 1 | 2

/** Ampere-hours that a battery got. */
export interface History {
  today: Reading
  yesterday: Reading
  twoDays: Reading
  /** In the last seven days. */
  weekAvg: Reading
}

const NO_MODEL = 'NOT AVAILABLE'
const NO_SERIAL_NUMBER = '-----'
const NO_TEMPERATURE = '---'

const controllerModes = ['Stand-Alone', 'Primary', 'Secondary', 'Linked to DC Source']
const chargeModes = ['unknown', 'Not Charging', 'Bulk', 'Absorb', 'Overcharge', 'Equalize', 'Float', 'Constant']
/** The character of its model that tells its amperes. */
const models: Record<string, [model: string, controllerType: number]> = {
  1: ['GP-RVC-10-MPPT', 10],
  3: ['GP-RVC-30-MPPT', 30],
}

/** How many batteries a coach can have. */
const BATTERIES = 10
/** In °C: what lies beyond is no temperature. */
const HOTTEST = 150

/** A solar charger of Go Power!: one of 30 A for two batteries, or one of 10 A for one. */
export class GoPowerController extends RatedSolarController {
  readonly type = 'Go Power!'
  model = NO_MODEL
  serialNumber = NO_SERIAL_NUMBER
  firmwareRevision: string | undefined
  instance: number | string = UNKNOWN
  controllerMode = UNKNOWN
  operatingStatus = 'Disabled'
  totalOperatingDays: Reading = NONE
  /** In days since then. */
  lastMaintenanceCycle: Reading = NONE
  /** The parts of its serial number, by the packets in which they come. */
  readonly #serialNumber: Record<number, string> = {}

  // Of each battery
  batteryInstance1: number | string = UNKNOWN
  batteryInstance2: number | string = UNKNOWN
  batteryType1 = UNKNOWN
  batteryType2 = UNKNOWN
  batterySensorPresent1 = false
  batterySensorPresent2 = false
  chargeMode1 = 'Disabled'
  chargeMode2 = 'Disabled'
  batteryVolts1: Reading = NONE
  batteryVolts2: Reading = NONE
  batteryAmps1: Reading = NONE
  batteryAmps2: Reading = NONE
  /** In °C. */
  batteryTemp1: Reading = NO_TEMPERATURE
  batteryTemp2: Reading = NO_TEMPERATURE
  /** In kWh: all that it got so far. */
  powerGeneration1: Reading = NONE
  powerGeneration2: Reading = NONE
  history1: Partial<History> = {}
  history2: Partial<History> = {}

  /** The only charger of a coach may tell its instance on the bus: `dynamicInstance`. */
  constructor(
    means: PowerMeans,
    number: number,
    public controllerType = 30,
    readonly dynamicInstance = false,
  ) {
    super(means, number)
  }

  get batteryWatts1(): Reading {
    return product(this.batteryVolts1, this.batteryAmps1)
  }

  get batteryWatts2(): Reading {
    return product(this.batteryVolts2, this.batteryAmps2)
  }

  // What it says. In most of its messages byte 0 is one of its batteries.

  override SOLAR_CONFIG_STATUS(data: CanData): void {
    super.SOLAR_CONFIG_STATUS(data)
    this.#setInstance(data[0])
    const slot = this.#slotOf(data)
    this.controllerMode = controllerModes[data[2]] ?? UNKNOWN
    this[`batterySensorPresent${slot}`] = hasSensor(data) ?? false
    this[`batteryType${slot}`] = this.batteryTypeIn(data)
  }

  SOLAR_CONTROLLER_STATUS(data: CanData): void {
    this[`chargeMode${this.#slotOf(data)}`] = chargeModes[data[6]] ?? 'unknown'
  }

  SOLAR_CONTROLLER_STATUS_4(data: CanData): void {
    // The low byte of each count, in which every code is a value.
    const [today, yesterday, twoDays] = [1, 3, 5].map(at => ifNumber(wordAt(data, at), () => data[at]))
    Object.assign(this[`history${this.#slotOf(data)}`], { today, yesterday, twoDays })
    this.operatingStatus = data[6] === 0 ? 'Disabled' : 'Enabled'
  }

  SOLAR_CONTROLLER_STATUS_5(data: CanData): void {
    const slot = this.#slotOf(data)
    const count = longCountAt(data, 3)
    this[`powerGeneration${slot}`] = count === undefined ? NONE : (count >> 1) & 0xffff
    this[`history${slot}`].weekAvg = wordAt(data, 1)
  }

  SOLAR_CONTROLLER_BATTERY_STATUS(data: CanData): void {
    const slot = this.#slotOf(data)
    const celsius = data[7] - 40
    this[`batteryVolts${slot}`] = toTenth(voltsAt(data, 3))
    this[`batteryAmps${slot}`] = toTenth(amperesAt(data, 5))
    this[`batteryTemp${slot}`] = celsius > HOTTEST ? NO_TEMPERATURE : celsius
  }

  SOLAR_EQUALIZATION_STATUS(data: CanData): void {
    this.lastMaintenanceCycle = byteAt(data, 4)
  }

  /** As long as it hasn't told its model and serial number, each of these is answered by asking for them. */
  SOLAR_TEMP_STATUS(data: CanData): void {
    this.totalOperatingDays = wordAt(data, 1)
    this.boardTemp = ifNumber(wordAt(data, 3), () =>
      Utilities.roundHalf(HvacUtilities.hexToTemp(data[4], data[3], 'Celsius')),
    )
    const isKnown = this.model !== NO_MODEL && this.serialNumber !== NO_SERIAL_NUMBER && !/\s/.test(this.serialNumber)
    if (!isKnown) this.request(0xeb, 0xfe, 0x00)
  }

  /** A packet of "GoPower*GP-RVC-30-MPPT*12345678901*"; byte 0 is its number. */
  DEVICE_DATA(data: CanData): void {
    const [packet] = data
    const text = Utilities.bytesToString(data)
    const model = models[text[2]]
    if (packet === 3 && model) [this.model, this.controllerType] = model
    if (packet === 4) this.#serialNumber[packet] = text.slice(3)
    if (packet === 5) this.#serialNumber[packet] = text.slice(1, 7)
    const { 4: first, 5: last } = this.#serialNumber
    if (first && last) this.serialNumber = first + last
  }

  GENERIC_CONFIGURATION_STATUS(data: CanData): void {
    this.firmwareRevision = ((data[3] || 10) / 10).toFixed(1)
  }

  // As the pages show it

  getChargeMode(slot: Slot = 1): string {
    return this[`chargeMode${slot}`]
  }

  getBatteryVolts(slot: Slot = 1): Reading {
    return cut(this[`batteryVolts${slot}`])
  }

  getBatteryAmps(slot: Slot): Reading {
    return cut(this[`batteryAmps${slot}`])
  }

  getBatteryWatts(slot: Slot): Reading {
    return rounded(this[`batteryWatts${slot}`])
  }

  /** Whether the temperature of a battery is measured. Asks as `getBatteryType` does: both come in one message. */
  hasThermometer(slot: Slot): boolean {
    this.getBatteryType(slot)
    return this[`batterySensorPresent${slot}`]
  }

  getBatteryTemp(slot: Slot): string {
    return this.inUnit(this[`batteryTemp${slot}`])
  }

  /** Asks for it if the charger hasn't named it. */
  getBatteryType(slot: Slot = 1): string {
    const type = this[`batteryType${slot}`]
    const slots: Slot[] = this.controllerType === 10 ? [1] : [1, 2]
    const unknown = slots.filter(slot => this[`batteryType${slot}`] === UNKNOWN)
    if (type === UNKNOWN) this.askForTypes(unknown.map(slot => Number(this[`batteryInstance${slot}`]) || 0))
    return type
  }

  getHistory(slot: Slot, kind: keyof History): Reading {
    return this[`history${slot}`][kind] ?? NONE
  }

  #slotOf([battery]: CanData): Slot {
    return this.controllerType === 10 || battery % 2 === 1 ? 1 : 2
  }

  /** The batteries of a coach are numbered, charger by charger. */
  #setInstance(battery: number): void {
    if (battery < 1 || battery > BATTERIES) return
    if (this.controllerType === 10) {
      this.instance = battery
      this.batteryInstance1 = battery
    } else {
      this.instance = Math.ceil(battery / 2)
      this.batteryInstance1 = 2 * this.instance - 1
      this.batteryInstance2 = 2 * this.instance
    }
  }
}
