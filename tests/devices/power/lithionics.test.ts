/*
 * Feeds raw frames to a simulated coach with Lithionics batteries and compares the text and
 * numbers that the batteries then show. The first byte of a frame picks the battery, so a frame
 * for one instance leaves the others at their placeholders. Readings also depend on the mocked
 * clock and on the owner's temperature unit.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { current, NO_CURRENT } from './counts'

const status = {
  DC_SOURCE_STATUS_2: 'FFFC',
  DC_SOURCE_STATUS_3: 'FFFB',
  DC_SOURCE_STATUS_11: 'FEA5',
  LITHIONICS_PROPRIETARY_STATUS_1: 'FF80',
  LITHIONICS_PROPRIETARY_STATUS_2: 'FF81',
  LITHIONICS_PROPRIETARY_STATUS_3: 'FF82',
  LITHIONICS_PROPRIETARY_STATUS_6: 'FF85',
}

function aSystem() {
  const devices = { bms: { name: 'House' }, bms2: { name: 'Aux' }, bms3: { hide: true } }
  const coach = aCoach({ DGN: { status }, power: { lithionics: { devices } } })
  const { bms, bms2, bms3 } = coach.powerSvc.lithionics
  return Object.assign(coach, { bms, bms2, bms3 })
}

test('each of several Lithionics reads its own instance while it is on view', () => {
  const { bms, bms2, bms3, powerSvc, receive } = aSystem()
  expect(powerSvc.lithionicsDevices).toEqual(['bms', 'bms2'])
  // The hidden bms3 gets the same frame as bms2 but keeps '---'. Charge comes in half percents,
  // 150 / 2 = 75, and 0x01AB = 427 minutes make 7h 07m.
  for (const instance of [2, 3]) receive('1FFFC', [instance, 120, 0, 0, 150, 0xab, 0x01])
  expect([bms, bms2, bms3].map(({ stateOfCharge }) => stateOfCharge)).toEqual(['---', 75, '---'])
  expect(bms2.timeRemain).toBe('7h 07m')
})

test('its state of charge is out of date after 30 s', () => {
  const { bms, receive } = aSystem()
  // Moves the clock before it reads, so the calls add up: 29 s and then 1 s reach the limit of 30.
  const isOut = (seconds: number) => {
    vi.advanceTimersByTime(1000 * seconds)
    return bms.voltageReadings
  }
  expect(isOut(0)).toBe(true)
  receive('1FFFC', [1, 120, 0, 0, 150])
  expect([isOut(29), isOut(1)]).toEqual([false, true])
  // A frame too short to hold a charge still counts as fresh, but the charge turns into '----'.
  receive('1FFFC', [1, 120])
  expect([isOut(0), bms.stateOfCharge]).toEqual([false, '----'])
})

test.each([
  [-12_000, '+12', 1000],
  [11_500, '-11', -1000],
])('a current of %i mA is %s A, and its watts have the same sign', (milliamperes, amperes, watts) => {
  const { bms, receive } = aSystem()
  // Both rows send the same unsigned 0x03E8 = 1000 W, so the sign of dcPower can only come from
  // the current, which is shown with its sign turned round.
  receive('1FEA5', [1, 120, 0x10, 0, 0, 0xe8, 0x03])
  receive('1FFFD', [1, 120, 0x08, 0x01, ...current(milliamperes)])
  expect(bms).toMatchObject({ batteryID: 1, voltage: '13.2', current: amperes, dcPower: watts })
  receive('1FFFD', [1, 120, 0, 0, ...NO_CURRENT])
  expect(bms.current).toBe('----')
})

test('it keeps saying whether it is charged until it says otherwise', () => {
  const { bms, receive } = aSystem()
  // 0x10 means charging and 0 discharging; 0x20 and 0x30 keep the last answer.
  const states = [0x10, 0x20, 0, 0x30].map(byte => {
    receive('1FEA5', [1, 120, byte])
    return bms.isDischarge
  })
  expect(states).toEqual(['Charging', 'Charging', 'Discharging', 'Discharging'])
})

// Health is halved and cut, 199 to 99; 201 would exceed 100 %. A capacity of 65530 still counts,
// 65531 gives 0.
test.each([
  [[1, 120, 199, 0xfa, 0xff], 99, 65530],
  [[1, 120, 201, 0xfb, 0xff], '----', 0],
])('%j tells its health and capacity', (data, stateOfHealth, capacityRemain) => {
  const { bms, receive } = aSystem()
  receive('1FFFB', data)
  expect(bms).toMatchObject({ stateOfHealth, capacityRemain })
})

test('it tells its temperatures in the unit of the owner, and codes for the service', () => {
  const { bms, hvacSvc, receive } = aSystem()
  const degrees = () => [bms.temperature, bms.BMSInternalTemp, bms.maxRecordedTemp, bms.minRecordedTemp]
  expect(degrees()).toEqual(['---', '---', '---', '---'])
  receive('1FFFC', [1, 120, 0x20, 0x26])
  // 254 is no temperature; 65 and 22 are 40 too high, hence 25 and -18 °C. Codes have their low
  // byte first.
  receive('0FF80', [1, 4, 254, 65, 22, 0x01, 0x02, 0xa0])
  receive('0FF81', [1, 0, 0, 0, 0, 0x09, 0x00, 0x10])
  receive('0FF82', [1, 0x39, 0x30, 0, 0])
  expect(degrees()).toEqual([89, '---', 77, -1])
  hvacSvc.tempUnits = 'Celsius'
  expect(degrees()).toEqual(['31.9', '---', '25.0', '-18.0'])
  expect(bms).toMatchObject({
    numberOfModules: 4,
    BMSStatusCode: 'a00201',
    lastStatusCode: '100009',
    lifetimeAhConsumed: 12345,
  })
})

// The first two digits of the padded major number are split, so 12 gives 1.2 and 123 does too. The
// later 1FF85 frame must not overwrite what 0FF85 told.
test.each([
  [[1, 12, 5, 0x3d, 0x2c, 0x1b, 0x0a], '1.2.05', 'ND169552957'],
  [[1, 5, 10, 1, 0, 0, 0], '0.5.10', 'ND000000001'],
  [[1, 123, 0, 255, 255, 255, 255], '1.2.00', 'ND000000000'],
])('%j has firmware %s and serial number %s', (data, firmware, serialNumber) => {
  const { bms, receive } = aSystem()
  receive('0FF85', data)
  // Of a transfer switch.
  receive('1FF85', [1, 1, 1, 1, 1, 1, 1])
  expect([`${bms.majorFirmware}.${bms.minorFirmware}`, bms.serialNumber]).toEqual([firmware, serialNumber])
})
