/*
 * Feeds bus frames to a coach with a Xantrex battery and checks its clusters, its packs and the
 * fault notices in the message centre. The first frame about a cluster only creates it, so
 * readings need a second one. The number of packs arrives in a frame of its own, which `aBattery`
 * sends before the tests send any status.
 */
import { expect, test } from 'vitest'
import { aCoach, aDocument } from '../../coach'
import { current, NO_CURRENT } from './counts'

const packs = { refName: 'packs', type: 'power', systems: ['batteryInstance'], device: 'xantrexBattery' }
const document = {
  DGN: {
    status: {
      BATTERY_STATUS_1: 'FE95',
      BATTERY_STATUS_2: 'FE94',
      BATTERY_STATUS_3: 'FE93',
      BATTERY_STATUS_6: 'FE90',
      DC_SOURCE_STATUS_2: 'FFFC',
    },
  },
  circuits: { agsStatus: { circuits: { 100: packs } } },
  power: { dcPower: { batterySystem: 'xantrexBattery' } },
}

/** A battery of so many packs. */
function aBattery(count: number) {
  const coach = aCoach(document)
  // Circuit 100 is mapped to `packs`, so the third byte of this frame becomes the number of packs.
  coach.receive('15FCE', [100, 0, count])
  const { messageCenterSvc, powerSvc } = coach
  const shown = () => messageCenterSvc.shown.map(({ notification }) => notification.message)
  return Object.assign(coach, { battery: powerSvc.xantrexBattery.house, shown })
}

test.each([
  [current(2500), '-2'],
  [current(-12_300), '+13'],
  [NO_CURRENT, '----'],
])('a cluster is read from its second message on, and its current %j is %s A', (bytes, Current) => {
  const { battery, receive } = aBattery(0)
  const flow = [0x08, 0x01, ...bytes]
  receive('1FFFD', [1, 120, ...flow])
  receive('1FFFD', [2, 100, ...flow])
  expect(battery?.batteryPacks).toEqual({ 1: { name: 'Cluster 1' } })
  receive('1FFFD', [1, 120, ...flow])
  // Neither frame with 100 in its second byte has an effect: no cluster 2 appears, and these zeros
  // do not replace the 13.2 V.
  receive('1FFFD', [1, 100, 0, 0, ...current(0)])
  expect(battery?.batteryPacks[1]).toMatchObject({ Volts: '13.2', Current })
})

test.each([
  [171, 1, 86, 'Time Till Full'],
  [200, 2, 100, 'Time Remaining'],
  [255, 0, '----', 'Time Remaining'],
])('a cluster with a charge of %i, %i has %s %%: %s', (byte, isCharged, SOC, timeText) => {
  const { battery, receive } = aBattery(0)
  for (const _ of [1, 2]) receive('1FFFC', [1, 120, 0, 0, byte, 0x41, 0x01, isCharged])
  expect(battery?.batteryPacks[1]).toMatchObject({ SOC, timeText, timeRemain: '5h 21m' })
})

test('has the packs that it was built with', () => {
  const { battery, receive } = aBattery(2)
  // Pack 3 is beyond the two that were set, and does not raise the number connected above 2.
  for (const pack of [1, 3]) receive('1FE95', [pack, 1])
  receive('1FE94', [2, 1])
  expect(battery).toMatchObject({ batteryCount: 2, batteryConnected: 1 })
  receive('1FE95', [1, 1, 0x08, 0x01, ...current(2500)])
  receive('1FE94', [2, 1, 0x20, 0x26, 171])
  expect(battery).toMatchObject({ batteryConnected: 2, batteries: { 1: { Volts: '13.2', Current: '-2' } } })
  expect(battery?.batteries[2]).toEqual({ name: 'Pack 2', Cluster: 1, SOC: 86, Temp: 89 })
})

test('the number of its packs outlives a configuration that is applied again', () => {
  const { configLoaderSvc, powerSvc } = aBattery(2)
  // The document holds no number of packs, so the 2 must be kept from the earlier frame.
  configLoaderSvc.populateData({ data: aDocument(document) })
  expect(powerSvc.xantrexBattery.house).toMatchObject({ batteryCount: 2, batteryConnected: 0 })
})

test('tells of a pack at fault, with the cluster of that pack', () => {
  const { battery, receive, shown } = aBattery(3)
  for (const [pack, cluster] of [
    [1, 1],
    [2, 7],
    [3, 1],
  ])
    receive('1FE93', [pack, cluster])
  // Before the first 1FE90 frame the faults are undefined, not 0.
  expect([battery?.faults, battery?.isFault, shown()]).toEqual([undefined, false, []])
  receive('1FE90', [2, 7, 0, 4, 0])
  receive('1FE90', [1, 1, 0, 0, 0])
  // 255 means no data here and is not counted as a fault.
  receive('1FE90', [3, 1, 255, 0, 255])
  expect([battery?.faults, battery?.isFault]).toEqual([1, true])
  expect(shown()).toEqual(['Xantrex Pack 2 in Cluster 7 is faulting'])
  // A fault belongs to pack and cluster together, so zeros for pack 2 in cluster 1 leave the fault
  // in cluster 7 standing.
  receive('1FE90', [2, 1, 0, 0, 0])
  expect(battery?.faults).toBe(1)
  receive('1FE90', [2, 7, 0, 0, 0])
  expect([battery?.faults, battery?.isFault, shown()]).toEqual([0, false, []])
})
