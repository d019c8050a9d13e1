/*
 * Checks that leaving a coach ends in a restart with the secrets gone, whatever happens on the
 * way. unPair waits for the link to close while the pairing cover stays up, and the platform
 * restarts after that or once the wait has run out. What still has to be forgotten is taken up
 * again by the next start.
 */
import { expect, test, vi } from 'vitest'
import { aLinkedPanel, closing } from '../link/aModule'
import { aPanel } from '../panel'
import { settle } from '../settle'

test('an unpaired panel starts anew once its link has closed, and nothing is left of what it still stored', async () => {
  const { Settings, SocketSvc, module, platform, remoteHelp, sideBarCtrl } = await aLinkedPanel()
  const { deviceUUIDKey } = SocketSvc.getDevice()
  remoteHelp.open('123-456-789')
  SocketSvc.unPair()
  SocketSvc.pair('VARD-0042', 'C0:FF:EE:00:00:42')
  await settle()
  expect([platform.restarts, sideBarCtrl.covers()]).toEqual([0, ['pairing']])
  // These are stored while the link is still closing, so clearing the store at the time of unPair
  // alone would leave them behind.
  Object.assign(Settings, { cachedFloorPlan: '{}', unconfirmedPin: '002468' })
  await closing()
  expect([platform.restarts, module.connections.map(({ state }) => state)]).toEqual([1, ['closed']])

  // One that is ended before its secrets are gone goes on from there.
  const forget = vi.spyOn(platform.credentials, 'set').mockReturnValue(new Promise(() => {}))
  aPanel({ platform })
  await settle()
  forget.mockRestore()
  const next = aPanel({ platform })
  await settle()
  expect(platform.storage.keys()).toEqual(['deviceUUIDKey', 'remoteHelp', 'remoteHelpRoom'])
  expect(next.Settings).toMatchObject({ deviceUUIDKey, blePinCode: null, unconfirmedPin: null })
})

test('a link that does not close keeps no panel from leaving its coach, and none goes over to the other link', async () => {
  const { SocketSvc, bleSocketSvc, module, platform, sideBarCtrl } = await aLinkedPanel()
  module.connection.disconnect = () => new Promise(() => {})
  bleSocketSvc.closeConnection()
  sideBarCtrl.covers()
  await vi.advanceTimersByTimeAsync(55_000)
  SocketSvc.unPair()
  // The wait counts from unPair and not from the earlier attempt to close: 9 seconds are too few,
  // and the tenth brings the restart.
  await vi.advanceTimersByTimeAsync(9000)
  expect([platform.restarts, sideBarCtrl.covers()]).toEqual([0, ['pairing']])
  await vi.advanceTimersByTimeAsync(1000)
  expect(platform.restarts).toBe(1)
})
