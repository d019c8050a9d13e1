import { expect, test, vi } from 'vitest'
import { aCoach, eventually } from './aCoach'

/** A coach whose module the panel has just been paired with. */
async function aPairedCoach() {
  const simulated = aCoach()
  const { panel, module } = simulated
  const { bleSocketSvc } = panel
  await eventually(() => expect(bleSocketSvc.enabled).toBe(true))
  bleSocketSvc.pair(module.name, module.address)
  await eventually(() => expect(bleSocketSvc.isConnected).toBe(true))
  bleSocketSvc.bleAuthenticatePin(module.guard.pin)
  return simulated
}

test('a panel finds the module, loads the configuration, and follows the coach', async () => {
  const { panel, coach, module } = await aPairedCoach()
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  const { frontCeilingLight } = panel.lightSvc.lights
  panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 100 }))
  expect(module.commands.at(-1)).toBe('1FEDB 01 FF FB 05 FF 00 FF FF')
  coach.light('front ceiling', 40)
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 40 }))
})
