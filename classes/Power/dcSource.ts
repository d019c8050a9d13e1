import { countAt, countIn, u16, u32 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities, type Units } from '../../common/HvacUtilities'
import { Utilities } from '../../common/Utilities'
import { PowerBasics } from './PowerBasics'

/*
 * The fields of DC_SOURCE_STATUS_1 and its like, as the pages show them. The sign and the rounding of a current differ by
 * make, so each make calculates its own from `milliamperes`.
 */

/** Stands for a reading that has no data or makes no sense. */
export const NONE = '----'
/** The end of the scale of temperatures, 1735 °C. */
const HOTTEST = 64256
/** In amperes: what lies beyond is no current. */
const MOST = 9000

/** Of a DC_SOURCE_STATUS_1: "13.2". */
export const volts = (data: CanData): string => PowerBasics.getVolts(data[3], data[2])

/** Of a DC_SOURCE_STATUS_1: out of the battery; less than 0 while it is charged. */
export const milliamperes = (data: CanData): number => u32(data, 4) - 2_000_000_000

/** Amperes, if they make sense; 0 has no sign. */
export const inRange = (amperes: number): number | typeof NONE => (Math.abs(amperes) > MOST ? NONE : amperes + 0)

/** Amperes as a text that tells both directions, "+12" and "-12", if they make sense. */
export const signed = (amperes: number): string => `${amperes > 0 && amperes <= MOST ? '+' : ''}${inRange(amperes)}`

/** Of a byte in half percents, rounded down. */
export const percent = (byte: number): number | typeof NONE => (byte > 200 ? NONE : Math.floor(byte / 2))

/** Of a byte in half percents, rounded up, of a make that also counts beyond 100 %. */
export function percentUp(byte: number): number | typeof NONE {
  const count = countIn(byte)
  return count === undefined ? NONE : Math.ceil(count / 2)
}

/** "5h 07m"; "0h 00m" without data. */
export const duration = (minutes = 0): string => Utilities.convertToHoursAndMinutes(minutes)

/** Ampere-hours, cycles and the like in two bytes; 0 without data. */
export const amountAt = (data: CanData, at: number): number => countAt(data, at) ?? 0

/** Volts in two bytes; undefined without data. */
export function voltsAt(data: CanData, at: number): number | undefined {
  const count = countAt(data, at)
  return count && count / 20
}

/** Amperes in two bytes, from -1600 on; undefined without data. */
export function amperesAt(data: CanData, at: number): number | undefined {
  const count = countAt(data, at)
  return count === undefined ? undefined : (count - 32_000) / 20
}

/** The temperature of a DC source as the bus counts it. Without a sensor that is 0, with a broken one beyond the scale. */
export function warmth(data: CanData): number | undefined {
  const count = u16(data, 2)
  return count > 0 && count <= HOTTEST ? count : undefined
}

/** A `warmth` in the owner's unit. */
export function temperature(count: number | undefined, { tempUnits }: Units): string | number | undefined {
  return count && HvacUtilities.getTemperature(count >> 8, count & 0xff, tempUnits)
}

/** Whole degrees in the owner's unit, of a byte that counts degrees Celsius from -40 on. */
export function wholeDegrees(byte: number | undefined, { tempUnits }: Units): number | undefined {
  const count = countIn(byte ?? NaN)
  if (count === undefined) return undefined
  const celsius = count - 40
  return tempUnits === 'Celsius' ? celsius : Math.floor(HvacUtilities.convertToFahrenheit(celsius))
}
