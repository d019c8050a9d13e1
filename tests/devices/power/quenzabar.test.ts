/*
 * Sends frames to a Quenzabar house battery and checks the decoded values and condition texts. The
 * numbers are 16 bits wide with the low byte first, some of them signed.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'

function aBattery() {
  const keys = ['0351', '0355', '0356', '0359', '035C']
  const status = Object.fromEntries(keys.map((key, i) => [`QUENZABAR_BATTERY_STATUS_${i + 1}`, key]))
  const coach = aCoach({ DGN: { status }, power: { dcPower: { batterySystem: 'quenzabar' } } })
  return Object.assign(coach, { battery: coach.powerSvc.quenzabar.house })
}

// Current is cut downwards: 0xFF85 = -123 gives -12.3 and so -13. Volts are unsigned, 0x0538 =
// 1336 giving 13.4. The Fahrenheit values agree with rounding to halves: 25.3 °C is 77.54, shown
// as 77.5.
test.each([
  [[0x38, 0x05, 0x85, 0xff, 0xfd, 0x00], '13.4', '-13', 77.5, '25.3'],
  [[0x38, 0x05, 0x7b, 0x00, 0xfa, 0x00], '13.4', '+12', 77, '25.0'],
  [[0xff, 0xff, 0x09, 0x00, 0xce, 0xff], '655.4', '0', 23, '-5.0'],
  [[0x00, 0x00, 0xff, 0xff, 0xff, 0xff], '0.0', '-1', 32, '-0.1'],
])('%j are %s V, %s A, %s °F and %s °C', (data, voltage, current, fahrenheit, celsius) => {
  const { battery, hvacSvc, receive } = aBattery()
  expect(battery?.temperature).toBe('----')
  receive('00356', data)
  expect(battery).toMatchObject({ voltage, current, temperature: fahrenheit })
  hvacSvc.tempUnits = 'Celsius'
  expect(battery?.temperature).toBe(celsius)
})

test('tells its charge, its limits and whether it may be used', () => {
  const { battery, receive } = aBattery()
  // 0x03F9 = 1017 tenths are cut to 101. The sign shows the direction, so even zero has one.
  receive('00351', [0x92, 0x00, 0xf9, 0x03, 0x00, 0x00, 0x69, 0x00])
  receive('00355', [87, 0, 99, 0])
  receive('0035C', [0x40])
  expect(battery).toMatchObject({ chargeVolts: '14.6', chargeCurrLimit: '+101' })
  expect(battery).toMatchObject({ dischargeVolts: '10.5', dischargeCurrLimit: '-0' })
  expect(battery).toMatchObject({ stateOfCharge: 87, stateOfHealth: 99, isCharge: false, isDischarge: true })
})

// The first two bytes hold protections, the last two alarms. The lowest known bit wins: 0x82 has
// bits 1 and 7 and tells bit 1. The bits of the last row name no condition.
test.each([
  [[0x82, 0x00, 0x08, 0x00], 'Cell or Module Over Voltage', 'Cell High Temperature'],
  [[0x80, 0x01, 0x80, 0x01], 'Discharge Over Current', 'Discharge High Current'],
  [[0x00, 0x08, 0x00, 0x08], 'System Error', 'Internal Communication Fail'],
  [[0x61, 0xf6, 0x61, 0xf6], 'None', 'None'],
])('the conditions %j are %s and %s', (data, protectionStat, alarmStat) => {
  const { battery, receive } = aBattery()
  receive('00359', data)
  expect(battery).toMatchObject({ protectionStat, alarmStat })
})
