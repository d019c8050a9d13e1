/*
 * Feeds battery messages to a coach with a Relion bank and checks the totals that the bank derives
 * from its single batteries. The first byte selects the kind of message, and a battery joins the
 * bank once a message names it. Vitest's fake clock must be running, since silence and loading are
 * played by advancing it.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../../coach'

const document = {
  DGN: { status: { RELION_BATTERY_STATUS: '05FF' } },
  power: { dcPower: { batterySystem: 'relion' } },
}

function aBank() {
  const coach = aCoach(document)
  return Object.assign(coach, { bank: coach.powerSvc.relion.house })
}

test('the readings of a bank are those of its batteries that have told them', () => {
  const { bank, receive } = aBank()
  // 0x338c is 13196 mV, shown as 13.2 V. Battery 3 reports just a fault, so it counts as connected
  // without touching the mean.
  receive('005FF', [0x31, 1, 0x8c, 0x33])
  receive('005FF', [0x20, 0, 0, 3, 0, 1])
  expect(bank).toMatchObject({ batteryConnected: 2, faults: 1, isFault: true })
  expect(bank).toMatchObject({ avgVoltage: '13.2', stateOfCharge: '----', sumCurrent: '0.0' })
  receive('005FF', [0x30, 1, 90])
  receive('005FF', [0x30, 2, 87])
  // These four bytes are a signed number, low byte first: -1000 mA here and 2500 mA from battery 2
  // add up to 1.5 A.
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

test('batteries that spoke before their configuration came are there with it, and after the next one with their faults', () => {
  const { configLoaderSvc, powerSvc, receive } = aCoach()
  const speak = () => {
    for (const battery of [1, 2, 3, 4]) {
      receive('005FF', [0x30, battery, 90])
      receive('005FF', [0x20, 0, 0, battery, battery < 3 ? 1 : 0, 0])
    }
  }
  const configure = () => {
    configLoaderSvc.populateData({ data: aDocument(document) })
    vi.advanceTimersByTime(200)
    return powerSvc.relion.house
  }
  speak()
  expect(configure()).toMatchObject({ batteryConnected: 4, stateOfCharge: 90 })
  // Speaking again between the two loads lets the second one find faults already known for
  // batteries 1 and 2.
  speak()
  expect(configure()).toMatchObject({ batteryConnected: 4, stateOfCharge: 90, faults: 2 })
})
