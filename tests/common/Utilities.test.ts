/*
 * Pins the conversions between bytes, numbers, texts and times that the helpers offer, mostly as
 * rows of a result beside its expected value. The clock and Math.random are fixed where a helper
 * depends on them.
 */
import { expect, test, vi } from 'vitest'
import { Utilities } from '../../common/Utilities'

const sparse: (number[] | undefined)[] = [[1, 65, 66], undefined, [3, 0, 255]]

// The results are computed while this table is built, so a helper that throws here stops the whole
// file from loading instead of failing one row.
test.each<[name: string, result: unknown, expected: unknown]>([
  ['a big-endian pair', Utilities.calc16BitValue(0x01, 0x2c, 20), 15],
  ['a little-endian pair', Utilities.combineBytes(0x34, 0x12), 0x1234],
  ['packets with one missing', Utilities.getStringFromDecimal2dArray(sparse), 'AB\0ÿ'],
  ['hex of at least two digits', Utilities.intToHex([10, 256]), ['0a', '100']],
  ['minutes without hours', Utilities.convertToMinutesAndSeconds(3_725_000), '2:05'],
  ['the last millisecond of a minute', Utilities.convertToMinutesAndSeconds(59_999), '0:59'],
  ['hours and minutes', Utilities.convertToHoursAndMinutes(307), '5h 07m'],
  ['more hours than fit', Utilities.convertToHoursAndMinutes(60_005), '?h 05m'],
  ['binary digits', Utilities.bin2Hex('1011'), 11],
  ['a letter', Utilities.convertByteASCII(26) + Utilities.convertByteASCII(1, true), 'Za'],
  ['a padded text', Utilities.padString('1F'), '001F'],
  ['a text longer than its pad', Utilities.padString('abc', '00'), 'abc'],
  ['an empty pad', Utilities.padString('7', ''), '0007'],
  ['hex of a number', Utilities.convertToHex(5), '0x05'],
  ['hex of a decimal text', Utilities.convertToHex('12'), '0x0c'],
  ['a quarter', Utilities.roundHalf(0.25), 0.5],
  ['a quarter below zero', Utilities.roundHalf(-1.25), -1],
  ['a capitalised text', Utilities.capitalizeString('hELLO wORLD'), 'Hello world'],
  ['a capitalised number', Utilities.capitalizeString(7), ''],
  ['an existing path', Utilities.doesPathExist({ a: { b: 0 } }, 'a.b'), 0],
  ['a missing path', Utilities.doesPathExist({ a: null }, 'a.b.c'), undefined],
  ['one decimal, downwards', Utilities.floorTheNumber(-0.01), -0.1],
  ['Fahrenheit', Utilities.convertToFahrenheit(22), 71.6],
])('%s', (_, result, expected) => {
  expect(result).toEqual(expected)
})

// The lowest bit comes first and only the low byte counts: 300 is 0x12c, its low byte 0x2c is 4 +
// 8 + 32, which sets places 2, 3 and 5. Negative or unreadable input gives eight zeros.
test.each<[value: number | string, bits: number[]]>([
  ['0x0F', [1, 1, 1, 1, 0, 0, 0, 0]],
  ['15', [1, 1, 1, 1, 0, 0, 0, 0]],
  [300, [0, 0, 1, 1, 0, 1, 0, 0]],
  [-1, [0, 0, 0, 0, 0, 0, 0, 0]],
  ['zz', [0, 0, 0, 0, 0, 0, 0, 0]],
])('the bits of %s', (value, bits) => {
  expect(Utilities.byteToBit(value)).toEqual(bits)
})

// Each UTF-16 unit keeps just its low byte: € is 0x20ac and leaves 0xac, and 😀 is the pair 0xd83d
// 0xde00 and leaves 0x3d and 0x00. Such texts cannot be restored.
test('bytes, texts and Base64 turn into each other', () => {
  expect([...Utilities.stringToBytes('A€😀')]).toEqual([0x41, 0xac, 0x3d, 0x00])
  expect(Utilities.bytesToString([0x41, 0, 0xff])).toBe('A\0ÿ')
  expect(Utilities.bytesToEncodedString([0, 0xff, 0x10, 0x80])).toBe('AP8QgA==')
  expect([...Utilities.encodedStringToBytes('AP8QgA==')]).toEqual([0, 0xff, 0x10, 0x80])
  expect(() => Utilities.encodedStringToBytes('no Base64!')).toThrow()
})

test('the time of day has two digits each, the date has not', () => {
  // Date counts months from zero, so 2 is March.
  vi.setSystemTime(new Date(2027, 2, 7, 9, 5, 2))
  expect(Utilities.getDate()).toBe('2027-3-7 09:05:02')
})

// The bounds are drawn inwards to 2 and 4, which leaves three numbers: 0.999999 * 3 is cut to 2,
// and 2 + 2 = 4.
test('a random whole number reaches both ends', () => {
  const random = vi.spyOn(Math, 'random')
  random.mockReturnValue(0)
  expect(Utilities.getRandomIntInclusive(1.2, 4.8)).toBe(2)
  random.mockReturnValue(0.999999)
  expect(Utilities.getRandomIntInclusive(1.2, 4.8)).toBe(4)
})
