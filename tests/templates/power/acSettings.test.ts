/*
 * Checks when the triggers of the automatic start are offered: with the acSettings view or
 * showInverter, unless hasAgsTriggers is false or the ags has hasAes. A false hasHvacTriggers does
 * not matter.
 */
import { expect, test } from 'vitest'
import { hasTriggers } from '../../../templates/power/acSettings'
import { aCoach } from '../../coach'

test.each([
  [true, { hasHvacTriggers: false }, true],
  [true, { hasAgsTriggers: false }, false],
  [false, { hasHvacTriggers: false }, false],
  [false, { hasHvacTriggers: false, showInverter: true }, true],
  [true, { acPower: { ags: { hasAes: true } } }, false],
])(
  'with the lines on the AC page (%s) and %j, the triggers of the automatic start are there: %s',
  (acSettings, power, areThere) => {
    expect(hasTriggers(aCoach({ views: { acSettings }, power }))).toBe(areThere)
  },
)
