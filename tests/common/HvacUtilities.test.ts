/*
 * Pins how a temperature passes between the two bytes on the bus, the figure a user sees and the
 * command that steps a thermostat. The unit travels as a word beside the value, and several
 * helpers answer with a text of one decimal in Celsius but a number in Fahrenheit, so the expected
 * types matter as much as the values.
 */
import { expect, test } from 'vitest'
import { HvacUtilities } from '../../common/HvacUtilities'

const { hexToTemp, getTemperature, getTemp, convertTemp, findNextSetpointNumber } = HvacUtilities
const { formatSetpointMessage, atMaxSetPoint, atMinSetPoint, roundTemp } = HvacUtilities

// The pair is one count, high byte first, in steps of 1/32 degree from -273.1 °C: 0x2520 is 9504,
// 9504 / 32 = 297, and 297 - 273.1 = 23.9. Texts are read as hex, so '25' equals 0x25.
test.each([
  [0x25, 0x20, 23.9, 75],
  [0x24, 0xe8, 22.15, 72],
  [0x22, 0x20, -0.1, 32],
  [0xff, 0xff, 1774.86875, 3226],
  [0x00, 0x00, -273.1, -459],
  ['25', '20', 23.9, 75],
])('the bytes %s %s are %d °C and %d °F', (high, low, celsius, fahrenheit) => {
  expect(hexToTemp(high, low, 'Celsius')).toBeCloseTo(celsius, 9)
  expect(hexToTemp(high, low, 'Fahrenheit')).toBe(fahrenheit)
})

test.each([
  [72, 'Fahrenheit', ['24', 'e8']],
  [50, 'Fahrenheit', ['23', '61']],
  [22, 'Celsius', ['24', 'e3']],
])('a set point of %d %s leaves as %s', (setPoint, unit, bytes) => {
  expect(getTemp(setPoint, unit)).toEqual(bytes)
})

function thereAndBack(setPoint: number, unit: string) {
  const [high, low] = getTemp(setPoint, unit)
  return getTemperature(high, low, unit)
}

// 22.5 °C falls between two steps: 295.6 * 32 = 9459.2 goes out as 9459, which reads back as
// 22.49375 and is cut to '22.4'.
test('a set point comes back from the bus as the user chose it', () => {
  const degrees = Array.from({ length: 150 }, (_, degree) => degree)
  expect(degrees.map(degree => thereAndBack(degree, 'Fahrenheit'))).toEqual(degrees)
  expect(thereAndBack(-40, 'Fahrenheit')).toBe(-39)
  expect([22.4, 22.5, 22.9].map(degree => thereAndBack(degree, 'Celsius'))).toEqual(['22.4', '22.4', '22.9'])
})

test('a shown temperature is cut in Celsius and rounded to halves in Fahrenheit', () => {
  expect([21.99375, -10.00625, 24].map(degree => roundTemp(degree, 'Celsius'))).toEqual(['21.9', '-10.0', '24.0'])
  expect(roundTemp(71.3, 'Fahrenheit')).toBe(71.5)
})

test('a converted temperature loses its fraction first', () => {
  expect(convertTemp('72.9', 'Celsius')).toBe(22.2)
  expect([22, -17].map(degree => convertTemp(degree, 'Fahrenheit'))).toEqual([71.6, 1.4])
  expect(convertTemp()).toBe(172.4)
  expect(convertTemp('--', 'Celsius')).toBeNaN()
})

// Results land on half degrees: 72.3 + 1 = 73.3 becomes 73.5.
test.each<[current: number | string, direction: string, unit: string, next: number | string]>([
  [22.3, 'up', 'Celsius', '23.0'],
  ['22.4', 'down', 'Celsius', '22.0'],
  [72, 'up', 'Fahrenheit', 73],
  [72.3, 'up', 'Fahrenheit', 73.5],
  [72, 'down', 'Fahrenheit', 71],
])('from %s one step %s in %s is %s', (current, direction, unit, next) => {
  expect(findNextSetpointNumber(current, direction, unit)).toBe(next)
})

test.each([
  ['down', 'cool', 'Fahrenheit', [2, 0xff, 0xff, 0xff, 0xff, 0xf9, 0xff, 0xff]],
  ['up', 'cool', 'Celsius', [2, 0xff, 0xff, 0xff, 0xff, 0xfc, 0xff, 0xff]],
  ['up', 'heat', 'Fahrenheit', [2, 0xff, 0xff, 0xfa, 0xff, 0xff, 0xff, 0xff]],
  ['down', 'heat', 'Celsius', [2, 0xff, 0xff, 0xfb, 0xff, 0xff, 0xff, 0xff]],
])('the thermostat steps %s to %s in %s', (direction, method, unit, bytes) => {
  // With canID taken out, Object.values lists the data bytes in property order, so that order is
  // part of what is checked.
  const { canID, ...data } = formatSetpointMessage(2, direction, method, unit)
  expect(canID).toBe('0x19FEF900')
  expect(Object.values(data)).toEqual(bytes)
})

// Limits are in Fahrenheit whatever the unit: 85 °F is 29.44 °C, rounded to 29.5.
test('a set point at the stop of its zone goes no further', () => {
  expect(atMaxSetPoint(85, 29.5, 'Celsius')).toBe(true)
  expect(atMaxSetPoint(85, '29.0', 'Celsius')).toBe(false)
  expect(atMaxSetPoint(85, 85, 'Fahrenheit')).toBe(true)
  expect(atMinSetPoint(50, 50, 'Fahrenheit')).toBe(true)
  expect(atMinSetPoint(50, 51, 'Fahrenheit')).toBe(false)
  expect(atMaxSetPoint(undefined, 200, 'Fahrenheit')).toBe(false)
})
