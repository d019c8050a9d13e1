import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('every device is asked what it is, while the refresh icon spins', () => {
  const { RootState, sideBarCtrl, sent } = aPanel()
  RootState.requestConfigStatus()
  expect(sent).toEqual(['18EAFF00 D8 FE 01 00 00 00 00 00', '18EAFF00 EB FE 00 00 00 00 00 00'])
  vi.advanceTimersByTime(1499)
  expect(sideBarCtrl.rotateIcon).toBe(true)
  vi.advanceTimersByTime(1)
  expect(sideBarCtrl.rotateIcon).toBe(false)
})
