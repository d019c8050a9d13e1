/*
 * Checks how the panel carries a firmware update of its module from request to restart, failure or
 * silence. Most tests here begin with anUpdate, which starts the update and returns helpers: tell
 * feeds a status in as the module would, page reads the two flags that pick the screen, and relay
 * records when remote connections are blocked and opened. The last tests use a simulated coach
 * instead, where the module runs through the update by itself. Time is moved by hand, so deadlines
 * are checked to the millisecond.
 */
import { expect, test, vi } from 'vitest'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import { aReadyPanel, closing } from '../link/aModule'
import { aPanel } from '../panel'
import { settle } from '../settle'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'

/** A panel whose owner has had the module updated, and what that then tells. */
async function anUpdate() {
  const panel = await aReadyPanel()
  const { link, module, sideBarCtrl, webSocketSvc } = panel
  const relay: string[] = []
  // Both spies replace the real calls and write into one array, so a test can check the order of
  // blocking and opening as well as the number of calls.
  vi.spyOn(webSocketSvc, 'blockRemoteConnection').mockImplementation(() => void relay.push('blocked'))
  vi.spyOn(webSocketSvc, 'unblockRemoteConnection').mockImplementation(() => void relay.push('open'))
  // Not awaited here: settle gives the pending work its turn, and the tests then go on while the
  // update is still under way.
  sideBarCtrl.fwUpdate()
  await settle()
  const tell = (status: string, more?: Partial<LinkEventArgs<'fwUpdateStatus'>>) =>
    module.connection.tell('fwUpdateStatus', { status, ...more })
  // The order of these two flags must match the pairs in updating and failed below, which are
  // compared with it as a whole.
  const page = () => [link.updatingFirmware, link.fwOutOfDateWarning]
  return Object.assign(panel, { relay, tell, page })
}

const [updating, failed] = [
  [true, false],
  [false, true],
]

test('the module gets the address of its firmware, and nobody else may connect meanwhile', async () => {
  const { Settings, module, page, relay, sideBarCtrl, tell } = await anUpdate()
  expect(module.asked).toEqual([expect.stringMatching(/^startFirmwareUpdate https:.*_N05.02_S02.28_E01.16.qpk$/)])
  // Both stored versions are emptied once the update has begun, and the remote side has been
  // blocked once and not opened yet.
  expect([Settings.bleVersion, Settings.serverVersion, relay, page()]).toEqual([null, null, ['blocked'], updating])
  tell('Downloading', { percent: 42 })
  // "Unknown" carries no news: the status and the 42 percent of the message before it stay as they
  // were.
  tell('Unknown')
  expect(sideBarCtrl).toMatchObject({ updateStatus: 'Downloading', updatePercentage: 42 })
})

test('the panel starts anew when the module had time to install its firmware', async () => {
  const { platform, relay, sideBarCtrl, tell } = await anUpdate()
  tell('Installing')
  vi.advanceTimersByTime(1000)
  tell('Unknown')
  // 73 seconds after "Installing" the remote side is open again and the progress stands at 50, but
  // nothing has restarted yet.
  vi.advanceTimersByTime(72_000)
  expect([relay.at(-1), sideBarCtrl.updatePercentage, platform.restarts]).toEqual(['open', 50, 0])
  // Stops one millisecond short. The restart comes 143 seconds after "Installing" (1 + 72 + 69.999
  // + 0.001), which is 142 seconds after "Unknown".
  vi.advanceTimersByTime(69_999)
  expect(platform.restarts).toBe(0)
  vi.advanceTimersByTime(1)
  expect(platform.restarts).toBe(1)
  // The log of the next start tells of it, once.
  expect(platform.storage.get('recentlyUpdatedFirmware')).toBe('true')
  // Object.values reads each property of the second panel, so a part that a getter builds gets
  // built too. The platform is shared, and with it the storage that holds the mark.
  Object.values(aPanel({ platform }))
  expect(platform.storage.get('recentlyUpdatedFirmware')).toBeNull()
})

test('an error ends the update for good, and the owner reads its code and why', async () => {
  const { page, platform, relay, sideBarCtrl, tell } = await anUpdate()
  tell('Installing')
  vi.advanceTimersByTime(9000)
  tell('Error', { message: 'stm checksum' })
  // One block is followed by two openings here, so opening a remote side that is open already has
  // to be harmless.
  expect([page(), relay, sideBarCtrl.errorCode]).toEqual([failed, ['blocked', 'open', 'open'], '7'])
  expect(sideBarCtrl.fwUpdateError).toContain('damaged')
  // A message without a known code counts as -1 and is added behind the first code instead of
  // replacing it.
  tell('Error', { message: 'never heard of' })
  expect(sideBarCtrl.errorCode).toBe('7,-1')
  // 300 seconds are well past the 143 after which an installation restarts the panel, so the error
  // must have called that restart off.
  vi.advanceTimersByTime(300_000)
  expect([platform.restarts, sideBarCtrl.updatePercentage]).toEqual([0, 0])
  // A new "Preparing" means another attempt, which begins without the codes and the text of the
  // last one.
  tell('Preparing')
  expect([sideBarCtrl.errorCode, sideBarCtrl.fwUpdateError]).toEqual(['', ''])
})

test.each(['Requested', 'Preparing', 'Unknown'])('a module that falls silent after "%s" is given up', async status => {
  const { page, relay, sideBarCtrl, tell } = await anUpdate()
  vi.advanceTimersByTime(50_000)
  // For "Requested" nothing is told, and the limit is 50 + 10 = 60 seconds from the request. Any
  // other status comes at 50 seconds and starts a new minute, so the update is given up at 110.
  if (status !== 'Requested') tell(status)
  vi.advanceTimersByTime(status === 'Requested' ? 9999 : 59_999)
  expect(page()).toEqual(updating)
  vi.advanceTimersByTime(1)
  expect([page(), relay.at(-1)]).toEqual([failed, 'open'])
  expect(sideBarCtrl.fwUpdateError).toContain('stopped answering')
})

test('a Wi-Fi chip that is too busy to tell its version after a lost link has no new one', async () => {
  const { link, module, platform, sideBarCtrl } = await aReadyPanel()
  // The first pass loses the link without an update and serves as the comparison. The second does
  // the same during an update, with the version of the Wi-Fi chip refused.
  for (const isUpdating of [false, true]) {
    if (isUpdating) await sideBarCtrl.fwUpdate()
    if (isUpdating) module.refuse('getWifiVersion', 'Timeout')
    module.connection.drop()
    await vi.advanceTimersByTimeAsync(10_000)
    // After ten seconds the link is back in both passes. The unanswered version must not count as
    // a finished update, so the second pass is still updating and has not restarted.
    expect([link.isReady, link.updatingFirmware, platform.restarts]).toEqual([true, isUpdating, 0])
  }
})

test('without a local connection nothing changes, and the owner reads why', async () => {
  const panel = await aReadyPanel()
  const { Settings, link, module, sideBarCtrl, webSocketSvc } = panel
  const block = vi.spyOn(webSocketSvc, 'blockRemoteConnection')
  // Set before the link is dropped, so that an attempt to connect again finds no module.
  module.inReach = false
  module.connection.drop()
  await closing()
  link.fwOutOfDateWarning = true
  sideBarCtrl.fwUpdate()
  await settle()
  // An update that does start empties bleVersion and blocks the remote side. Here the version, the
  // flag set by hand above and the relay are all untouched.
  expect([block.mock.calls, Settings.bleVersion, link.fwOutOfDateWarning]).toEqual([[], '05.02', true])
  expect(sideBarCtrl.warning).toBe('notConnected')
})

test('an update asked for before the relay server has let the phone in goes out later, with the same firmware', async () => {
  const { SocketSvc, module, sideBarCtrl, webSocketSvc } = await aReadyPanel()
  SocketSvc.setActiveSocket('remote')
  await settle()
  // Forgets what the module was asked while the panel got ready, so the list below holds only the
  // update.
  module.asked = []
  sideBarCtrl.setWarnings('FWUpdate', 'previous')
  sideBarCtrl.fwUpdate()
  // The choice changes while the request is still waiting. What goes out later must be the
  // firmware chosen when fwUpdate was called.
  sideBarCtrl.setWarnings('FWUpdate', 'latest')
  await vi.advanceTimersByTimeAsync(4000)
  expect(module.asked).toEqual([])
  webSocketSvc.isAuthenticated = true
  await vi.advanceTimersByTimeAsync(4000)
  expect(module.asked).toEqual([expect.stringContaining('N03.16')])
})

// The three values are internet, server and module. Only a module that is off line while the other
// two are reachable gets "latestESP"; null stands for what is not known without internet.
test.each([
  ['that is on line', [true, true, true], undefined],
  ['that alone is off line', [true, true, false], 'latestESP'],
  ['without a cloud to reach', [true, false, false], undefined],
  ['of a phone without internet', [false, null, null], undefined],
])('a module %s gets the right firmware, whatever the owner was told before', (_, connections, firmware) => {
  const panel = aPanel()
  const { backendSvc, sideBarCtrl } = panel
  const update = vi.spyOn(sideBarCtrl, 'fwUpdate').mockResolvedValue()
  const connect = ([internetConnection, serverConnection, moduleConnection]: (boolean | null)[]) =>
    Object.assign(backendSvc, { internetConnection, serverConnection, moduleConnection })
  // Gives the panel an earlier finding, a module off line, before the real state of the case
  // replaces it. An answer kept from this first check would fail three of the four cases.
  connect([true, true, false])
  backendSvc.checkIfReadyForRemote()
  connect(connections)
  sideBarCtrl.setWarnings('FWUpdate', 'latest')
  // The optional calls hide no failure: without a question to confirm, update is not called and
  // the list below is empty.
  sideBarCtrl.question()?.confirmed?.(panel)
  expect(update.mock.calls).toEqual([[firmware]])
})

test('a module that cannot update itself is not asked to, and its owner learns what to do', async () => {
  const { panel } = aSimulatedCoach({ plain: true, firmware: { stm: '01.22' } })
  const { bleSocketSvc, sideBarCtrl } = panel
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  // Cleared so that the true expected at the end can only come from fwUpdate.
  bleSocketSvc.fwOutOfDateWarning = false
  await sideBarCtrl.fwUpdate()
  const { updatingFirmware, fwOutOfDateWarning, hardwareNeedsReplaced } = bleSocketSvc
  expect([updatingFirmware, fwOutOfDateWarning, hardwareNeedsReplaced]).toEqual([false, true, true])
})

test.each([
  ['within a minute, the panel starts anew', 30, [1, 'true', '']],
  ['later, nobody reads of a failure any more', 90, [0, 'true', '']],
])('when a module is back with new firmware whose installation was never told: %s', async (_, seconds, outcome) => {
  const { module, panel, platform, relay } = aSimulatedCoach({ firmware: { ble: '05.01', stm: '02.19' } })
  const { bleSocketSvc, sideBarCtrl } = panel
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  await sideBarCtrl.fwUpdate()
  await eventually(() => expect(sideBarCtrl.updateStatus).toBe('Verifying'))
  // The link is cut at "Verifying", before the module can tell of its installation. It carries on
  // alone, as its new version shows below.
  module.setReach(false)
  await vi.advanceTimersByTimeAsync(1000 * seconds)
  // The panel gives a silent module one minute: after 30 seconds there is no error yet, after 90
  // there is one.
  expect([module.firmware.ble, sideBarCtrl.fwUpdateError !== '']).toEqual(['05.02', seconds > 60])
  module.setReach(true)
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  const { fwUpdateError } = sideBarCtrl
  // The outcome lists restarts, the stored mark and the error text. In the late case the error of
  // the silent minute has to be gone once the new firmware is seen.
  expect([platform.restarts, platform.storage.get('recentlyUpdatedFirmware'), fwUpdateError]).toEqual(outcome)
  expect(sideBarCtrl.covers()).not.toContain('firmwareOutdated')
  await eventually(() => expect(relay.updater).toBeUndefined())
})

test('an update that begins over the remote link is followed over Bluetooth, where the module tells of it', async () => {
  const { panel, relay } = aSimulatedCoach()
  const { SocketSvc, bleSocketSvc, sideBarCtrl, webSocketSvc } = panel
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  SocketSvc.setActiveSocket('remote')
  await eventually(() => expect(webSocketSvc.isReady).toBe(true))
  await sideBarCtrl.fwUpdate()
  await eventually(() => expect(sideBarCtrl.updateStatus).toBe('Installing'))
  // The panel has moved from the remote link to the local one by itself, and the relay no longer
  // holds an updater.
  await eventually(() => expect([SocketSvc.activeSocket(), relay.updater]).toEqual(['local', undefined]))
})
