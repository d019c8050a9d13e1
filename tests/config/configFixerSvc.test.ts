/*
 * Checks which type determineType derives from a refName: frontFanHigh is an hvacIndicator,
 * galleyFan an error, and among these names only a missing one is logged.
 */
import { expect, test } from 'vitest'
import { aPanel } from '../panel'

test.each([
  ['frontFanHigh', 'hvacIndicator'],
  ['rearBathFan', 'error'],
  ['galleyFan', 'error'],
  ['zone3Fan', 'error'],
  ['frontAHStatus', 'hvacIndicator'],
  ['midACStatus', 'hvacIndicator'],
  ['rearHP', 'hvacIndicator'],
  ['accent', 'hvacIndicator'],
  ['', 'error'],
  [undefined, 'error'],
])('%s without a type is of type %s', (refName, type) => {
  expect(aPanel().configFixerSvc.determineType({ refName })).toBe(type)
  expect(console.error).toHaveBeenCalledTimes(refName === undefined ? 1 : 0)
})
