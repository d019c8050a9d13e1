import { onTestFinished, vi } from 'vitest'
import type { SimulatorOptions } from '../../simulator'
import { simulateWithPanel } from '../../simulator/inMemory'

/** A simulated coach with a whole panel that is about to connect to it, both in memory, until the end of the test. */
export function aSimulatedCoach(options?: SimulatorOptions) {
  const simulated = simulateWithPanel(options)
  onTestFinished(simulated.stop)
  return simulated
}

/** Lets time pass until what takes the two of them some exchanges has come about. */
export async function eventually(check: () => void): Promise<void> {
  for (let seconds = 0; ; seconds += 0.05) {
    try {
      return check()
    } catch (error) {
      if (seconds > 60) throw error
    }
    await vi.advanceTimersByTimeAsync(50)
  }
}
