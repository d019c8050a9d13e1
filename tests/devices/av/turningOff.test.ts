import { expect, test, vi } from 'vitest'
import { anInstallation } from './anInstallation'

/** Both rooms watch the satellite. */
async function inUse() {
  const panel = anInstallation()
  panel.touch('living', 'sat')
  await panel.heard(7000)
  panel.touch('bedroom', 'sat')
  await panel.heard(7000)
  return Object.assign(panel, { configCan: vi.spyOn(panel.dgnSvc, 'configCan') })
}

test('a zone is turned off without what the other one uses', async () => {
  const { ctrl, configCan, heard } = await inUse()
  ctrl.selectZone('living')
  ctrl.masterPower()
  expect(await heard(1000)).toEqual(['tv powerOff', 'receiver powerOff'])
  expect(configCan.mock.calls).toEqual([['amplifier', 'off']])
  expect([Object.keys(ctrl.activities), Object.keys(ctrl.remote), ctrl.currentDevices]).toEqual([
    ['sat', 'matrix', 'bedTv'],
    ['bedroom'],
    { bedroom: 'sat' },
  ])
  ctrl.selectZone('bedroom')
  ctrl.masterPower()
  expect(await heard(1000)).toEqual(['sat powerOff', 'matrix powerOff', 'bedTv powerOff'])
})

test('a source that was left a moment ago goes off with its zone, and only once', async () => {
  const { ctrl, heard, touch } = anInstallation()
  touch('living', 'sat')
  await heard(7000)
  touch('living', 'box')
  await heard(100)
  ctrl.masterPower()
  expect((await heard(1000)).filter(text => text === 'sat powerOff')).toHaveLength(1)
})

test('every zone is turned off at once, and can be turned on again', async () => {
  const { RootState, ctrl, configCan, heard, touch } = await inUse()
  RootState.masterPower()
  expect(await heard(1000)).toHaveLength(5)
  expect([ctrl.remote, ctrl.currentDevices, configCan.mock.calls]).toEqual([{}, {}, []])
  touch('bedroom', 'sat')
  expect(await heard()).toContain('bedTv powerOn')
})
