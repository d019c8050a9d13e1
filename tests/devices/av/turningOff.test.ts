/*
 * Turns zones off by ctrl.masterPower, or the whole installation by RootState.masterPower, and
 * checks that devices still in use elsewhere stay on. The state of a device changes as its command
 * is handed to the link. A later 'tcpAVLost' message corrects it by naming the text that did not
 * arrive, which decides what the next touch sends.
 */
import { expect, test, vi } from 'vitest'
import { anInstallation } from './anInstallation'

/** Both rooms watch the satellite. */
async function inUse() {
  const panel = anInstallation()
  panel.touch('living', 'sat')
  await panel.heard(7000)
  panel.touch('bedroom', 'sat')
  await panel.heard(7000)
  // The spy is set after both rooms are on, so the calls that turned the amplifier on are not
  // counted.
  return Object.assign(panel, { configCan: vi.spyOn(panel.dgnSvc, 'configCan') })
}

test('a zone is turned off without what the other one uses', async () => {
  const { ctrl, configCan, heard } = await inUse()
  ctrl.selectZone('living')
  ctrl.masterPower()
  // sat and matrix are missing here because the bedroom still uses them; they go off with that
  // room below.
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
  // 100 ms after the change sat is still waiting to be turned off. 'Power' takes over that command
  // and must not add a second one.
  await heard(100)
  ctrl.masterPower()
  expect((await heard(1000)).filter(text => text === 'sat powerOff')).toHaveLength(1)
})

test('what was touched without a link can be touched again', async () => {
  const { bleSocketSvc, ctrl, heard, touch } = anInstallation()
  // Without a synced link nothing is sent and the state stays as it was, for a touch as well as
  // for 'Power'. Were it changed, the next touch would believe the work done.
  bleSocketSvc.isSynced = false
  touch('living', 'sat')
  expect([await heard(7000), ctrl.navigation.living.sat.state]).toEqual([[], false])
  bleSocketSvc.isSynced = true
  touch('living', 'sat')
  expect(await heard(7000)).toContain('tv powerOn')
  bleSocketSvc.isSynced = false
  ctrl.masterPower()
  expect([await heard(1000), ctrl.navigation.living.sat.state]).toEqual([[], true])
  bleSocketSvc.isSynced = true
  ctrl.masterPower()
  expect(await heard(1000)).toContain('tv powerOff')
})

/** A text that the link has lost on its way to an IR gateway. */
const lost = (text: string, port = 1) => ({
  data: JSON.stringify({ controlCommand: `sendir,1:${port},${text}`, controlDeviceIpAddress: '10.0.0.9' }),
})

test('what did not hear that it was turned off is turned off by the next touch of "Power", and only that', async () => {
  const { ctrl, heard, says, touch } = anInstallation()
  touch('living', 'sat')
  await heard(7000)
  ctrl.masterPower()
  expect(await heard(1000)).toEqual(['sat powerOff', 'tv powerOff', 'matrix powerOff', 'receiver powerOff'])
  // The link may take its time, and the owner look at another page.
  ctrl.loadAV()
  says('tcpAVLost', lost('tv powerOff'))
  // The television counts as on again, and it alone gets a second powerOff. As that one is not
  // reported lost, a third touch sends nothing.
  ctrl.masterPower()
  expect(await heard(1000)).toEqual(['tv powerOff'])
  ctrl.masterPower()
  expect(await heard(1000)).toEqual([])
})

test('a source that was off when "Power" was lost is turned on by the next touch', async () => {
  const { ctrl, heard, says, touch } = anInstallation()
  for (const source of ['dvd', 'sat']) {
    touch('living', source)
    await heard(7000)
  }
  ctrl.masterPower()
  // Everything that 'Power' sent is lost, so sat, television, matrix and receiver count as on. dvd
  // had gone off earlier, when sat took its place, and is the one that needs a powerOn.
  for (const text of await heard(1000)) says('tcpAVLost', lost(text))
  touch('living', 'dvd')
  expect((await heard(7000)).filter(text => text.endsWith('powerOn'))).toEqual(['dvd powerOn'])
})

test('what did not hear that it was turned on is turned on by the next touch', async () => {
  const { heard, says, touch } = anInstallation()
  touch('living', 'sat')
  await heard(7000)
  // A lost powerOn marks the matrix as off; a lost input command changes no state. The matrix is
  // therefore turned on again, and its input C1 comes last, after it has had its time.
  for (const text of ['matrix powerOn', 'tv hdmi1']) says('tcpAVLost', lost(text))
  touch('living', 'sat')
  expect(await heard(7000)).toEqual(['tv hdmi1', 'matrix powerOn', 'receiver B1', 'sat initCommands', 'matrix C1'])
})

test('of two televisions of one model only that counts as off which did not hear it', async () => {
  const powerOn = { command: 'on,{{frequency}}' }
  const { ctrl, heard, says, touch } = anInstallation(
    { bedTv: { GCPort: '2' } },
    { tv: { powerOn }, bedTv: { powerOn } },
  )
  for (const zone of ['living', 'bedroom']) {
    touch(zone, 'sat')
    await heard(7000)
  }
  says('tcpAVLost', lost('on,1', 2))
  expect([ctrl.activities.tv.state, ctrl.activities.bedTv.state]).toEqual([true, false])
})

test('every zone is turned off at once, and can be turned on again', async () => {
  const { RootState, ctrl, configCan, heard, touch } = await inUse()
  RootState.masterPower()
  // The five are sat, matrix, receiver and the two televisions; shared devices are turned off just
  // once.
  expect(await heard(1000)).toHaveLength(5)
  expect([ctrl.remote, ctrl.currentDevices, configCan.mock.calls]).toEqual([{}, {}, []])
  touch('bedroom', 'sat')
  expect(await heard()).toContain('bedTv powerOn')
})
