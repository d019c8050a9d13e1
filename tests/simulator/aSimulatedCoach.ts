import { onTestFinished, vi } from 'vitest'
import { simulateWithPanel } from '../../simulator/inMemory'

/** A simulated coach with a whole panel that is about to connect to it, both in memory, until the end of the test. */
export function aSimulatedCoach() {
  const simulated = simulateWithPanel()
  onTestFinished(simulated.stop)
  return simulated
}

/** Waits for what takes the two of them some exchanges. */
export const eventually = (check: () => void) => vi.waitFor(check, { timeout: 60_000, interval: 50 })
