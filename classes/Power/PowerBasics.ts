import { countAt } from '../../common/bytes'

/** A field of two bytes, the high one first. */
type Field = [high: number, low: number]

/** NaN without data. */
const count = ([high, low]: Field) => countAt([low, high], 0) ?? NaN

/** Stands for a reading that has no data or makes no sense. */
const NONE = '--'

/** The fields that power messages have in common, as the pages show them: texts with one decimal. */
export const PowerBasics = {
  getVolts(...field: Field): string {
    const volts = count(field) / 20
    return volts >= 0 ? volts.toFixed(1) : NONE
  },

  getCurrent(...field: Field): string {
    const amperes = count(field) / 20 - 1600
    return Math.abs(amperes) <= 500 ? amperes.toFixed(1) : NONE
  },

  getFrequency(...field: Field): string {
    const hertz = count(field) / 128
    return hertz <= 500 ? hertz.toFixed(1) : NONE
  },
}

/** A reading as a number. "--" and the like are none: NaN, with which every comparison fails. */
export function numberOf(reading: string | number | undefined): number {
  return Number.parseFloat(String(reading))
}

/** The readings that are numbers. */
export function numbersIn(readings: (string | number | undefined)[]): number[] {
  return readings.map(numberOf).filter(value => !Number.isNaN(value))
}

/** The sum of the readings that are numbers. */
export function sumOf(readings: (string | number | undefined)[]): number {
  return numbersIn(readings).reduce((sum, value) => sum + value, 0)
}

/** The mean of the readings that are numbers; undefined without any. */
export function meanOf(readings: (string | number | undefined)[]): number | undefined {
  const { length } = numbersIn(readings)
  return length > 0 ? sumOf(readings) / length : undefined
}

/** The sum of readings as it is shown, in whole units; "----" while none of them is a number. */
export function totalOf(readings: (string | number | undefined)[]): number | string {
  return numbersIn(readings).length > 0 ? Math.round(sumOf(readings)) : '----'
}
