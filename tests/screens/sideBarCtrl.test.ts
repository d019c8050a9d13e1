import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('every device is asked what it is, while the refresh icon spins', () => {
  const { sideBarCtrl, sent } = aPanel()
  sideBarCtrl.requestConfigStatus()
  expect(sent).toEqual(['18EAFF00 D8 FE 01 00 00 00 00 00', '18EAFF00 EB FE 00 00 00 00 00 00'])
  vi.advanceTimersByTime(1499)
  expect(sideBarCtrl.rotateIcon).toBe(true)
  vi.advanceTimersByTime(1)
  expect(sideBarCtrl.rotateIcon).toBe(false)
})

test('a session of remote help that goes on after a restart is on view, and can be ended', () => {
  const { platform, sideBarCtrl } = aPanel({ stored: { remoteHelp: 'true', remoteHelpRoom: '123-456-789' } })
  expect(sideBarCtrl).toMatchObject({ remoteHelp: true, remoteHelpRoom: '123-456-789' })
  sideBarCtrl.disableHelp()
  expect([sideBarCtrl.remoteHelp, platform.storage.get('remoteHelp')]).toEqual([false, null])
})
