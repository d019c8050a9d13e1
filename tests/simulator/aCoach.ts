import { expect, onTestFinished, vi } from 'vitest'
import { simulateWithPanel } from '../../simulator/inMemory'

/**
 * A whole panel beside a simulated coach, both in memory, until the end of the test. The panel is connected to the module,
 * which waits for its PIN: `panel.bleSocketSvc.bleAuthenticatePin(module.guard.pin)`.
 */
export async function aCoach() {
  const simulated = simulateWithPanel()
  onTestFinished(simulated.stop)
  const { panel, module } = simulated
  const { bleSocketSvc } = panel
  await eventually(() => expect(bleSocketSvc.enabled).toBe(true))
  bleSocketSvc.pair(module.name, module.address)
  await eventually(() => expect(bleSocketSvc.isConnected).toBe(true))
  return simulated
}

/** Waits for what takes the two of them some exchanges. */
export const eventually = (check: () => void) => vi.waitFor(check, { timeout: 60_000, interval: 50 })
