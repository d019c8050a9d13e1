/*
 * Checks actions of the side bar: asking devices for their identity, remote help and restarting
 * the module. Simple cases use a panel alone, while the restart needs one with a connected module.
 * Flags that only tell the owner something are followed until their timers run out.
 */
import { expect, test, vi } from 'vitest'
import { aReadyPanel, closing } from '../link/aModule'
import { aPanel } from '../panel'

test('every device is asked what it is, while the refresh icon spins', async () => {
  const { sideBarCtrl, sent } = aPanel()
  sideBarCtrl.requestConfigStatus()
  // Moves no time, but lets waiting promises run, so the requests are out while the icon still has
  // its full 1500 milliseconds.
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toEqual(['18EAFF00 D8 FE 01 00 00 00 00 00', '18EAFF00 EB FE 00 00 00 00 00 00'])
  vi.advanceTimersByTime(1499)
  expect(sideBarCtrl.rotateIcon).toBe(true)
  vi.advanceTimersByTime(1)
  expect(sideBarCtrl.rotateIcon).toBe(false)
})

test('a module between the two parts of its update is told to the owner', () => {
  const { RootState, sideBarCtrl } = aPanel()
  RootState.stmVersion = '02.083'
  sideBarCtrl.requestConfigStatus()
  expect(sideBarCtrl.warning).toBe('helperStm')
})

test('a session of remote help has a room of its own, and ends where its page is cancelled', () => {
  const { platform, remoteHelp, sideBarCtrl } = aPanel()
  const room = () => platform.storage.get('remoteHelpRoom')
  // Each call must draw a new number, so a repeat among the twenty makes the set smaller than 20.
  // The form is nine digits in threes, not beginning with zero.
  const rooms = Array.from({ length: 20 }, () => {
    sideBarCtrl.remoteConnection()
    return sideBarCtrl.randomNumber
  })
  expect(new Set(rooms).size).toBe(20)
  expect(rooms.filter(room => !/^[1-9]\d\d-\d{3}-\d{3}$/.test(room))).toEqual([])

  sideBarCtrl.enableRemoteHelp()
  expect([remoteHelp.remoteHelpOn, room(), sideBarCtrl.remoteConnectionSetup]).toEqual([true, rooms[19], false])
  // Opens the page again during a running session. Cancelling there ends that session too and
  // deletes its room from the storage.
  sideBarCtrl.remoteConnection()
  sideBarCtrl.cancelRemoteHelp()
  expect([remoteHelp.remoteHelpOn, room(), sideBarCtrl.remoteConnectionSetup]).toEqual([false, null, false])
})

test('a module is said to restart only if it was told to', async () => {
  const { module, sideBarCtrl } = await aReadyPanel()
  await sideBarCtrl.bleResetDevice()
  expect([module.asked, sideBarCtrl.resettingModule]).toEqual([['sendResetDevice'], true])
  vi.advanceTimersByTime(10_000)
  expect(sideBarCtrl.resettingModule).toBe(false)

  // The module goes out of reach before the link is cut, so the second restart cannot be delivered
  // and must not be announced.
  module.inReach = false
  module.connection.drop()
  await closing()
  await sideBarCtrl.bleResetDevice()
  expect([sideBarCtrl.resettingModule, sideBarCtrl.warning]).toEqual([false, 'notConnected'])
})
