import { expect, test, vi } from 'vitest'
import { aCoach, eventually } from './aCoach'

test('a panel loads the configuration from the module, and follows the coach', async () => {
  const { panel, coach, module } = await aCoach()
  panel.bleSocketSvc.bleAuthenticatePin(module.guard.pin)
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  const { frontCeilingLight } = panel.lightSvc.lights
  panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 100 }))
  expect(module.commands.at(-1)).toBe('1FEDB 01 FF FB 05 FF 00 FF FF')
  coach.light('front ceiling', 40)
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 40 }))
})

test('a panel connects again by itself when the link is lost in mid-sync, and when the coach comes back', async () => {
  const { panel, module } = await aCoach()
  const { bleSocketSvc } = panel
  module.dropLink(8)
  bleSocketSvc.bleAuthenticatePin(module.guard.pin)
  await vi.advanceTimersByTimeAsync(100)
  expect(bleSocketSvc.isSynced).toBe(false)
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))

  module.setReach(false)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(bleSocketSvc.isReady).toBe(false)
  module.setReach(true)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(bleSocketSvc.isReady).toBe(true)
})
