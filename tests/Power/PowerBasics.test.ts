/*
 * Checks how PowerBasics turns counts of two bytes into texts with one decimal, and how the
 * helpers add up and compare such texts when some are dashes.
 */
import { expect, test } from 'vitest'
import { numberOf, PowerBasics, sumOf, totalOf } from '../../classes/Power/PowerBasics'
import { twoBytes } from '../../common/bytes'

// Volts are count / 20, current is (count - 32000) / 20 and frequency is count / 128, so 7690
// gives 60.08, shown as 60.1. The rows on either side of a limit fix the valid range.
test.each([
  ['getVolts', 2400, '120.0'],
  ['getVolts', 3, '0.1'],
  ['getVolts', 5, '0.3'],
  ['getVolts', 65530, '3276.5'],
  ['getVolts', 65531, '--'],
  ['getCurrent', 32003, '0.2'],
  ['getCurrent', 22000, '-500.0'],
  ['getCurrent', 21999, '--'],
  ['getCurrent', 42001, '--'],
  ['getFrequency', 7690, '60.1'],
  ['getFrequency', 64000, '500.0'],
  ['getFrequency', 64001, '--'],
] as const)('%s of the count %i is "%s"', (field, count, text) => {
  // The low byte comes first out of twoBytes, but the getters take the high byte first.
  const [low, high] = twoBytes(count)
  expect(PowerBasics[field](high, low)).toBe(text)
})

test('what stands for no reading is neither below nor above a limit, and adds nothing', () => {
  for (const text of ['--', '---', '', undefined])
    expect([numberOf(text) < 105, numberOf(text) > 130]).toEqual([false, false])
  expect(sumOf(['1.5', '--', 2, '', undefined, '+12'])).toBe(15.5)
  expect([totalOf(['-12.0', '----']), totalOf(['----', undefined])]).toEqual([-12, '----'])
})
