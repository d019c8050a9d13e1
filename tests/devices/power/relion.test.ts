import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'

function aBank() {
  const coach = aCoach({
    DGN: { status: { RELION_BATTERY_STATUS: '05FF' } },
    power: { dcPower: { batterySystem: 'relion' } },
  })
  return Object.assign(coach, { bank: coach.powerSvc.relion.house })
}

test('the readings of a bank are those of its batteries that have told them', () => {
  const { bank, receive } = aBank()
  receive('005FF', [0x31, 1, 0x8c, 0x33])
  receive('005FF', [0x20, 0, 0, 3, 0, 1])
  expect(bank).toMatchObject({ batteryConnected: 2, faults: 1, isFault: true })
  expect(bank).toMatchObject({ avgVoltage: '13.2', stateOfCharge: '----', sumCurrent: '0.0' })
  receive('005FF', [0x30, 1, 90])
  receive('005FF', [0x30, 2, 87])
  receive('005FF', [0x33, 1, 0x18, 0xfc, 0xff, 0xff])
  receive('005FF', [0x33, 2, 0xc4, 0x09, 0, 0])
  receive('005FF', [0x20, 0, 0, 3, 0, 0])
  expect(bank).toMatchObject({ batteryConnected: 3, faults: 0, isFault: false })
  expect(bank).toMatchObject({ avgVoltage: '13.2', stateOfCharge: 88, sumCurrent: '1.5' })
})

test.each([[[0x30, 255, 50]], [[0x32, 1, 50]]])('%j is about no battery, but the bank is there', data => {
  const { bank, receive } = aBank()
  receive('005FF', data)
  expect(bank).toMatchObject({ batteries: {}, voltageReadings: false })
  vi.advanceTimersByTime(30_000)
  expect(bank?.voltageReadings).toBe(true)
})
