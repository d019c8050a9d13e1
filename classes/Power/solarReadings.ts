import { bits, countAt, countIn, longCountAt } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { milliamperes } from './dcSource'
import { numberOf } from './PowerBasics'

/*
 * The fields of the messages of solar chargers, and how their pages show them. Expressions and sums read the numbers
 * themselves.
 */

/** A number, or a text that stands for none. */
export type Reading = number | string

export const NONE = '--'

// Fields

export const byteAt = (data: CanData, at: number): Reading => countIn(data[at]) ?? NONE

export const wordAt = (data: CanData, at: number): Reading => countAt(data, at) ?? NONE

/** Of a DC source. */
export const panelAmperes = (data: CanData): Reading =>
  longCountAt(data, 4) === undefined ? NONE : milliamperes(data) / 1000

/** Whether the battery has a sensor for its temperature; undefined while nobody knows. */
export const hasSensor = (data: CanData): boolean | undefined => [false, true, true][bits(data[3], 0, 2)]

// Readings

/** What stands for no number stays as it is. */
export const ifNumber = (reading: Reading | undefined, change: (value: number) => Reading): Reading =>
  typeof reading === 'number' ? change(reading) : (reading ?? NONE)

/** Rounded down, as `toWhole` does. */
export const toTenth = (reading: Reading | undefined): Reading => ifNumber(reading, Utilities.floorTheNumber)

export const toWhole = (reading: Reading | undefined): Reading => ifNumber(reading, Math.floor)

export function product(one: Reading, other: Reading): Reading {
  const value = numberOf(one) * numberOf(other)
  return Number.isNaN(value) ? NONE : value
}

/** With one decimal; the others are cut off. */
export const cut = (reading: Reading): Reading => ifNumber(reading, value => (Math.trunc(value * 10) / 10).toFixed(1))

export const rounded = (reading: Reading): Reading => ifNumber(reading, value => value.toFixed(1))
