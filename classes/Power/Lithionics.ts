/*
 * Turns the bus messages of one battery into the readings that the pages show. The handlers
 * compare byte 0 with the instance and drop what belongs to another battery. Each message fills
 * its own fields, which keep their placeholders until it comes. Power and temperatures stay as
 * numbers and get their sign or unit only when a getter is read, so a change of unit shows without
 * a new message.
 */
import { bits, countAt, countIn, i32, u32 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { BatteryMonitor } from './BatteryMonitor'
import { amountAt, duration, milliamperes, percent, signed, temperature, volts, warmth, wholeDegrees } from './dcSource'
import type { LithionicsSettings } from './Power'
import { numberOf } from './PowerBasics'
import type { PowerMeans } from './PowerMeans'

/** Stands for a reading that has not come yet. */
const NONE = '---'
/**
 * All ones in the four bytes; it is shown as nine zeros, as before any message.
 */
const NO_SERIAL_NUMBER = 0xffffffff

/** A battery, or several as one, with the management that reports it in a DC instance of its own. */
export class Lithionics extends BatteryMonitor {
  hide: boolean
  batteryID: number | string = NONE
  voltage = NONE
  /** Into the battery. */
  current = NONE
  stateOfCharge: number | string = NONE
  /** Until it is empty, or full while it is charged. */
  timeRemain = '0h 00m'
  stateOfHealth: number | string = NONE
  /** In ampere-hours. */
  capacityRemain: number | string = NONE
  lifetimeAhConsumed: number | string = NONE
  isDischarge: 'Charging' | 'Discharging' | undefined
  numberOfModules: number | string = NONE
  BMSStatusCode = NONE
  lastStatusCode = NONE
  majorFirmware = NONE
  minorFirmware = NONE
  serialNumber = 'ND000000000'
  #watts: number | undefined
  /** As the bus counts them. */
  #temperature: number | undefined
  /**
   * Replaced as a whole by one message, so the three belong together.
   */
  #temperatures: { internal?: number; highest?: number; lowest?: number } = {}

  constructor(
    readonly instance: number,
    readonly settings: LithionicsSettings,
    means: PowerMeans,
  ) {
    super(means)
    this.hide = settings.hide ?? false
  }

  get batteryName(): string {
    return this.settings.name ?? `BMS ${this.instance}`
  }

  /** In watts; less than 0 out of the battery. */
  get dcPower(): number | string {
    if (this.#watts === undefined) return NONE
    // The sign comes from the current, which another message brings. While that is still '---',
    // numberOf gives NaN, the comparison fails and the power stays as it was counted.
    return numberOf(this.current) < 0 ? -this.#watts : this.#watts
  }

  get temperature(): string | number {
    return temperature(this.#temperature, this.means.units) ?? NONE
  }

  get BMSInternalTemp(): string | number {
    return this.#degrees(this.#temperatures.internal)
  }

  get maxRecordedTemp(): string | number {
    return this.#degrees(this.#temperatures.highest)
  }

  get minRecordedTemp(): string | number {
    return this.#degrees(this.#temperatures.lowest)
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    if (data[0] !== this.instance) return
    this.batteryID = data[0]
    this.voltage = volts(data)
    // The minus makes current into the battery positive. Rounding down comes first: -1500 mA gives
    // -2 and then 2, while 1500 mA gives 1 and then -1.
    this.current = signed(-Math.floor(milliamperes(data) / 1000))
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    if (data[0] !== this.instance) return
    this.hearStateOfCharge()
    this.#temperature = warmth(data)
    this.stateOfCharge = percent(data[4])
    this.timeRemain = duration(countAt(data, 5))
  }

  DC_SOURCE_STATUS_3(data: CanData): void {
    if (data[0] !== this.instance) return
    this.stateOfHealth = percent(data[2])
    this.capacityRemain = amountAt(data, 3)
  }

  DC_SOURCE_STATUS_11(data: CanData): void {
    if (data[0] !== this.instance) return
    const charges = bits(data[2], 4, 2)
    // Bits 4 and 5 hold 0 or 1 for a direction: 0x10 gives 1, 'Charging'. With 2 or 3 the last
    // known direction stays.
    if (charges <= 1) this.isDischarge = charges === 1 ? 'Charging' : 'Discharging'
    this.#watts = countAt(data, 5)
  }

  LITHIONICS_PROPRIETARY_STATUS_1(data: CanData): void {
    if (data[0] !== this.instance) return
    const [, modules, internal, highest, lowest] = data
    this.numberOfModules = countIn(modules) ?? NONE
    this.#temperatures = { internal, highest, lowest }
    this.BMSStatusCode = statusCode(data)
  }

  LITHIONICS_PROPRIETARY_STATUS_2(data: CanData): void {
    if (data[0] === this.instance) this.lastStatusCode = statusCode(data)
  }

  LITHIONICS_PROPRIETARY_STATUS_3(data: CanData): void {
    if (data[0] === this.instance) this.lifetimeAhConsumed = i32(data, 1)
  }

  /** "1.2.05" of 12 and 5 */
  LITHIONICS_PROPRIETARY_STATUS_6(data: CanData): void {
    if (data[0] !== this.instance) return
    // Two digits at least, so that a major version of 5 becomes "05" and then "0.5"; without the
    // padding its second character would be undefined.
    const [, major, minor] = data.map(byte => String(byte).padStart(2, '0'))
    const serialNumber = u32(data, 3)
    this.majorFirmware = `${major[0]}.${major[1]}`
    this.minorFirmware = minor
    this.serialNumber = `ND${String(serialNumber === NO_SERIAL_NUMBER ? 0 : serialNumber).padStart(9, '0')}`
  }

  /**
   * In Celsius a text with one decimal, otherwise the number itself; the unit is looked up at each
   * call.
   */
  #degrees(byte: number | undefined): string | number {
    const { units } = this.means
    const degrees = wholeDegrees(byte, units)
    if (degrees === undefined) return NONE
    return units.tempUnits === 'Celsius' ? degrees.toFixed(1) : degrees
  }
}

/** "a00201" */
const statusCode = (data: CanData) => Utilities.intToHex([data[7], data[6], data[5]]).join('')
