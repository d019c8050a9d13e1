/*
 * Feeds raw messages to OnanGenerator and checks the readings, warnings and faults it makes of
 * them. Some readings go into the AcPower object handed to the constructor, others stay on the
 * generator itself. Values of two bytes come low byte first, and bytes without data are 0xff.
 * Warnings and faults depend on earlier messages, so the order of calls within those tests
 * matters.
 */
import { expect, test, vi } from 'vitest'
import onanFaults from '../../app/json/onanFaults.json'
import { OnanGenerator } from '../../classes/Power/OnanGenerator'
import type { AcPower } from '../../classes/Power/Power'

/**
 * The generator keeps this object and looks at the unit whenever a text is asked for, so a test
 * can switch units after the reading has come in.
 */
const units = { tempUnits: 'Celsius' as 'Celsius' | 'Fahrenheit' }

function aGenerator() {
  const acPower: AcPower = {}
  const onan = new OnanGenerator(acPower, units)
  onan.faults = onanFaults.faults
  return { acPower, onan }
}

/** Eight bytes, with these from a place on. */
const from = (place: number, ...bytes: number[]) => Array.from({ length: 8 }, (_, i) => bytes[i - place] ?? 0xff)

const NONE = '---'

test('its messages become readings', () => {
  const { acPower, onan } = aGenerator()
  onan.ONAN_GENERATOR_STATUS(from(0, 5, 0, 40))
  // 0xf7 is 247 in twentieths, 12.35, and reads 12.3; the battery voltage below works the same
  // way. The rail's 0x0fa0 is 4000 twentieths, or 200.
  onan.ONAN_GENERATOR_HOURS(from(0, 0xf7, 0))
  onan.ONAN_ACPOWER_STATUS(from(2, 120, 0, 60, 0, 31, 0))
  onan.ONAN_BATTERY_VOLTAGE_STATUS(from(4, 0xf7, 0))
  onan.ONAN_DCRAIL_VOLTAGE(from(2, 0xa0, 0x0f))
  // Each pump has two bits, lowest first: 0x39 is 00 11 10 01, which gives 01 for Active, 10 for
  // Error and 11 for Not available.
  onan.ONAN_PUMP_STATUSES([0x39])
  onan.ONAN_GENERATOR_GAS_TYPE_STATUS(from(6, 5))
  expect(acPower).toEqual({
    genText: 'Priming',
    ags: { genRunTimeHours: 12.3 },
    onan: { volts: 120, frequency: 60, current: 31, genLoad: 40 },
  })
  expect(onan).toMatchObject({
    batteryVoltage: 12.3,
    railVoltage: 200,
    gasType: 'LPG',
    fuelPumpStatus: 'Active',
    starterStatus: 'Error',
    liftPumpStatus: 'Not available',
  })
})

test('what has no data, or makes no sense, is no reading', () => {
  const { acPower, onan } = aGenerator()
  onan.ONAN_GENERATOR_STATUS(from(0, 4))
  onan.ONAN_GENERATOR_HOURS(from(0))
  // These bytes do hold data, 1000 volts, 100 hertz and 100 amperes, but such values are out of
  // range and count as no reading.
  onan.ONAN_ACPOWER_STATUS(from(2, 0xe8, 3, 100, 0, 100, 0))
  onan.ONAN_BATTERY_VOLTAGE_STATUS(from(0))
  onan.processOnanMessage([0, 0, 0, 0, 0x10, 0xff, 0, 0])
  expect(acPower.onan).toEqual({ volts: NONE, frequency: NONE, current: NONE, genLoad: NONE })
  expect([acPower.ags?.genRunTimeHours, onan.batteryVoltage, onan.rpmSpeed]).toEqual(['--', NONE, NONE])
})

test.each([
  [[0x20, 0x2c], '80.0 °C', '176 °F'],
  [[0, 0], '--- °C', '--- °F'],
])('its oil at %j has %s or %s', (bytes, celsius, fahrenheit) => {
  const { onan } = aGenerator()
  // The second byte tells what the message is about, here 5 for the oil. 0x2c20 is 11296 in steps
  // of 1/32 degree above -273, so 11296 / 32 - 273 = 80. Two zero bytes would mean -273 and give
  // no reading.
  onan.processOnanMessage([0, 5, 0, 0, ...bytes, 0, 0])
  const texts = (['Celsius', 'Fahrenheit'] as const).map(unit => {
    units.tempUnits = unit
    return onan.oilTempText
  })
  expect(texts).toEqual([celsius, fahrenheit])
})

test.each([
  [0x0e10, 90],
  [2048, -80.7],
  [2016, -90],
])('at %i turns the needle is at %i degrees', (speed, degrees) => {
  const { onan } = aGenerator()
  onan.processOnanMessage([0, 0, 0, 0, speed & 0xff, speed >> 8, 0, 0])
  expect(onan.rpmNeedlePosition).toBeCloseTo(degrees, 1)
})

test('its speed is the mean of 75 whole speeds', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { onan } = aGenerator()
  // 25 speeds are 0x0dfd (3581) and 50 are 0x0e00 (3584), so the mean is 3583. The high bytes
  // differ on purpose: rounding the mean of each byte on its own would give 14 * 256 + 84 = 3668.
  for (let i = 0; i < 75; i++) onan.ONAN_GENERATOR_RPM_STATUS(from(3, ...(i % 3 ? [0, 0x0e] : [0xfd, 0x0d])))
  expect(onan.rpmSpeed).toBe(3583)
})

test('the owner hears once that the inverter is too hot, and again after it has cooled down', () => {
  const { onan } = aGenerator()
  const warnsAt = (celsius: number) => {
    // The byte holds the temperature plus 40, so that readings below zero fit.
    onan.ONAN_INVERTER_TEMPERATURE(from(2, celsius + 40))
    return onan.inverterTempWarning
  }
  expect([89, 92, 96].map(warnsAt)).toEqual([false, true, true])
  expect(onan.tempNeedlePosition).toBeCloseTo(82.8)
  // The owner dismisses the warning while it is still hot. It stays away at 96, 110 and 91, and
  // only the 89 arms it again, so that the 90 warns. The 214 in between must neither warn nor
  // count as heat.
  onan.inverterTempWarning = false
  // 214 is no reading: its sensor has failed.
  expect([96, 110, 91, 89, 214, 90].map(warnsAt)).toEqual([false, false, false, false, false, true])
})

/**
 * The first two faults share the part 0xbe in the third byte and differ in the fifth, the kind.
 * Both are needed to find the fault in the list.
 */
const SENSE_LOST = [0x04, 0, 0xbe, 0, 0x02, 0x03, 0xff, 0xff]
const OVER_SPEED = [0x04, 0, 0xbe, 0, 0x00, 0x01, 0xff, 0xff]
const NO_FAULT = [0, 0, 0, 0, 0, 0, 0xff, 0xff]

test('a fault is known by its part and kind', () => {
  const { onan } = aGenerator()
  onan.ONAN_ACTIVE_FAULT_STATUS(SENSE_LOST, {})
  expect(onan.currentFault).toEqual({
    code: 'FC: 45',
    name: 'Speed Sense Lost',
    description: 'Unable to determine engine speed.',
    lamp1: 'Amber Warning Lamp',
    lamp2: 'Off',
    spn: '00be',
    fmi: '2',
    conversionMethod: 0,
    occurrences: 3,
  })
})

test('the owner is told of a fault until he has read it, and of the next one', () => {
  const { onan } = aGenerator()
  const [GENERATOR, OTHER] = [0x41, 0x60]
  const after = (data: number[], SA = GENERATOR) => {
    onan.ONAN_ACTIVE_FAULT_STATUS(data, { SA })
    return onan.showWarning
  }
  // The message without a fault from another sender says nothing about the generator, so its
  // warning stays.
  expect([after(NO_FAULT), after(SENSE_LOST), after(NO_FAULT, OTHER)]).toEqual([false, true, true])
  onan.releaseWarning(true)
  // A fault that has been read stays quiet while it lasts, and the other sender's message does not
  // make it count as new.
  expect([after(SENSE_LOST), after(NO_FAULT, OTHER), after(SENSE_LOST)]).toEqual([false, false, false])
  // A different fault warns at once. When the generator itself reports no fault, the last one is
  // forgotten, so the same fault warns again.
  expect([after(OVER_SPEED), after(NO_FAULT), after(OVER_SPEED)]).toEqual([true, false, true])
})

test('previous faults come in three packets; one that is not known leaves its place alone', () => {
  const { onan } = aGenerator()
  const mechanical = [0xbe, 0, 0x0b, 1]
  const cranked = [0x8b, 0x06, 0x0e, 1]
  const unknown = [1, 2, 3, 1]
  const bytes = [0, 0, ...mechanical, ...cranked, ...unknown, ...mechanical, ...cranked]
  // Each packet has its number and 7 bytes, so faults of 4 bytes run across packets and have to be
  // joined first. The three packets hold 21 of the 22 bytes; the last count is cut off, and the
  // fifth fault is still recognised.
  for (const packet of [1, 2, 3]) onan.LONG_MESSAGE_DATA([packet, ...bytes.slice(7 * packet - 7, 7 * packet)])
  expect(onan.prevFaultList.map(({ code }) => code)).toEqual(['FC: 36', 'FC: 04', '00', 'FC: 36', 'FC: 04'])
})
