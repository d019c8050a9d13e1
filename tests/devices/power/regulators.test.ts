/*
 * Drives a simulated coach with raw bus messages and checks what a Wakespeed or a Raza battery
 * regulator then shows. The tests feed bytes through receive and read the same live device object
 * again afterwards, so later messages and a changed temperature unit must show up on it. Where
 * both devices get the same bytes, the tests pin down how their formats differ.
 */
import { describe, expect, test } from 'vitest'
import { aCoach } from '../../coach'
import { current, NO_CURRENT } from './counts'

const status = {
  CHARGER_STATUS_2: 'FEA3',
  DC_SOURCE_STATUS_2: 'FFFC',
  DC_SOURCE_STATUS_11: 'FEA5',
  PROPRIETARY_STATUS: 'EFDF',
}

/**
 * The spelling of the name may vary: 'ws500' and 'wakespeed500' both lead to the Wakespeed.
 */
function aRegulator(batteryRegulator: string) {
  const coach = aCoach({ DGN: { status }, power: { dcPower: { batteryRegulator } } })
  return Object.assign(coach, { raza: coach.powerSvc.raza, wakespeed: coach.powerSvc.wakespeed.ws500 })
}

// The sign is turned round, so -12000 mA on the bus reads as +12 A. Halves go up after that turn:
// -11500 becomes 11.5 and then 12, while 11500 becomes -11.5 and then -11.
test.each([
  [current(-12_000), '+12', 12],
  [current(-11_500), '+12', 12],
  [current(11_500), '-11', -11],
  [current(0), '0', 0],
  [NO_CURRENT, '----', '----'],
])('a current of %j is %s A to a Wakespeed', (bytes, text, amperes) => {
  const [one, other] = ['ws500', 'raza'].map(aRegulator)
  for (const { receive } of [one, other]) receive('1FFFD', [1, 120, 0x20, 0x01, ...bytes])
  expect(one.wakespeed).toMatchObject({ voltage: '14.4', current: text })
  expect(other.raza).toMatchObject({ voltage: '14.4', current: amperes })
})

describe('a Wakespeed', () => {
  test('shows the temperature of the battery in the unit of the owner', () => {
    const { hvacSvc, receive, wakespeed } = aRegulator('wakespeed500')
    const shown: unknown[] = [wakespeed?.temperature]
    // 0x2620 is 9760 counts of 1/32 K, thus 305 K or 31.85 °C, which shows as 89 °F or '31.9'.
    receive('1FFFC', [1, 120, 0x20, 0x26])
    shown.push(wakespeed?.temperature)
    hvacSvc.tempUnits = 'Celsius'
    shown.push(wakespeed?.temperature)
    receive('1FFFC', [1, 120])
    expect([...shown, wakespeed?.temperature]).toEqual(['----', 89, '31.9', '----'])
  })

  test('knows whether the battery is charged by its current, too', () => {
    const { receive, wakespeed } = aRegulator('ws500')
    const shown = (byte: number) => {
      receive('1FEA5', [1, 120, byte])
      return wakespeed?.chargeStatus
    }
    expect([shown(0xff), shown(0x14), shown(0)]).toEqual(['Idle', 'Charging', 'Discharging'])
    receive('1FFFD', [1, 120, 0, 0, ...current(0)])
    expect(shown(0x04)).toBe('Idle')
  })

  // The fault number is the fourth byte times 8 plus the top three bits of the fifth: 0x0b and
  // 0xe0 give 88 + 7 = 95. A first byte of 5 keeps the number but names no fault.
  test.each([
    [[21, 128, 1, 0x05, 0x20], 41, 'FET Temp High'],
    [[5, 128, 1, 0x05, 0x20], 41, 'None'],
    [[21, 128, 1, 0x0b, 0xe0], 95, 'Wakespeed Internal Error'],
    [[21, 128, 1, 0x0a, 0x20], 81, 'DC-DC Error'],
    [[21, 0, 1, 0x05, 0x20], 0, 'None'],
  ])('told %j has the fault %i: %s', (data, faultNum, faults) => {
    const { receive, wakespeed } = aRegulator('ws500')
    receive('1FECA', data)
    expect(wakespeed).toMatchObject({ faultNum, faults })
  })
})

test('a variable that names the regulator again takes no readings away', () => {
  const { powerSvc, receive } = aRegulator('wakespeed500')
  receive('1FFC7', [5, 0, 0, 0, 0, 42, 2])
  // Naming the same regulator in another spelling must keep its object, or the 'Bulk' read before
  // would be lost.
  powerSvc.initializeBatteryRegulator('WS500')
  expect(powerSvc.wakespeed.ws500?.altOPStatus).toBe('Bulk')
  powerSvc.initializeBatteryRegulator('raza')
  expect([powerSvc.regulator(), powerSvc.power.dcPower?.batteryRegulator]).toEqual([powerSvc.raza, 'raza'])
})

test.each([
  [7, 'Constant Volt./Curr.', 'Constant V/A'],
  [0, 'Disable', 'Disabled'],
  [8, 'Unknown', 'Unknown'],
])('a charger in state %i is shown as %s or %s', (state, wakespeed, raza) => {
  const [one, other] = ['ws500', 'raza'].map(aRegulator)
  for (const { receive } of [one, other]) receive('1FFC7', [1, 0, 0, 0, 0, 42, state])
  expect(one.wakespeed?.altOPStatus).toBe(wakespeed)
  expect(other.raza).toMatchObject({ chargeOpState: raza, altDuty: 42 })
})

describe('a Raza', () => {
  test('shows what its alternator gives, and what is missing as missing', () => {
    const { hvacSvc, raza, receive } = aRegulator('raza')
    // 0x7cff is 31999 counts of 0.05 A above -1600 A, thus -0.05 A, which goes down to -1. The
    // temperature byte has an offset of 40: 65 means 25 °C.
    receive('1FEA3', [1, 0, 0, 0x01, 0x01, 0xff, 0x7c, 65])
    expect(raza).toMatchObject({ altVoltage: 12.9, altCurrent: -1, altTemp: 77 })
    hvacSvc.tempUnits = 'Celsius'
    expect(raza?.altTemp).toBe(25)
    receive('1FEA3', [1, 0, 0, 0xff, 0xff, 0xff, 0xff, 0xfe])
    receive('1FFC7', [1, 0, 0, 0, 0, 0xfe])
    const missing = { altVoltage: '----', altCurrent: '----', altTemp: '----', altDuty: '----' }
    expect(raza).toMatchObject({ ...missing, chargeOpState: 'Unknown' })
  })

  test('reports its generator mode, which is asked for the other way round', () => {
    const { powerSvc, raza, receive, sent } = aRegulator('raza')
    // The mode is read after the toggle and still is the reported one, so only a report from the
    // device changes it.
    const modes = [0x31, 0x32, 0x30].map(mode => {
      receive('0EFDF', [0x2a, 0, 0, mode])
      powerSvc.razaGenToggle()
      return raza?.generatorMode
    })
    expect(modes).toEqual([true, true, false])
    expect(sent).toEqual(['30', '30', '31'].map(mode => `19EFFF00 2A 06 47 ${mode} FF FF FF C7`))
  })
})
