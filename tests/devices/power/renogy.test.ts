/*
 * Checks that a Renogy battery decodes charge, temperature, volts, current and faults from the
 * same messages as a regulator, and that the Wakespeed beside it takes none of them.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'

// Charge comes in half percents, so 171 is 85.5 and rounds to 86, while 251 counts as missing.
test.each([
  [171, 86],
  [200, 100],
  [250, 125],
  [251, '----'],
])('a Renogy battery that says %i has a charge of %s %%, and speaks as a regulator does', (byte, stateOfCharge) => {
  const { powerSvc, receive } = aCoach({
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC' } },
    power: { dcPower: { batterySystem: 'renogy', batteryRegulator: 'ws500' } },
  })
  const { house } = powerSvc.renogy
  receive('1FFFC', [1, 120, 0x20, 0x26, byte])
  receive('1FFFD', [1, 120, 0x08, 0x01, 0x38, 0x75, 0x35, 0x77])
  receive('1FECA', [21, 128, 1, 0x0b, 0x60])
  expect(house).toMatchObject({ stateOfCharge, temperature: 89, voltageReadings: false })
  expect(house).toMatchObject({ voltage: '13.2', current: '+8', faults: 'CAN BMS Sunc Lost', faultNum: 91 })
  expect(powerSvc.wakespeed.ws500).toMatchObject({ voltage: '----', faultNum: 0 })
})
