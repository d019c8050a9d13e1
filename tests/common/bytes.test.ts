/*
 * Checks that counts are read low byte first and that values above the highest valid one, such as
 * 0xfffb after 0xfffa, become undefined.
 */
import { expect, test } from 'vitest'
import { countAt, countIn, longCountAt } from '../../common/bytes'

test('one byte counts up to 250', () => {
  expect([countIn(250), countIn(251)]).toEqual([250, undefined])
})

test.each([
  [countAt, [0xfa, 0xff], 65_530],
  [countAt, [0xfb, 0xff], undefined],
  [longCountAt, [0xfa, 0xff, 0xff, 0xff], 4_294_967_290],
  [longCountAt, [0xfb, 0xff, 0xff, 0xff], undefined],
])('%o of %j is %s', (read, data, count) => {
  expect(read(data, 0)).toBe(count)
})
