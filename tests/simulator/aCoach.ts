import { onTestFinished, vi } from 'vitest'
import { installBleSimulator } from '../../app/link/BleSimulator'
import { createServices } from '../../app/services'
import { MemoryPlatform } from '../../platform/memory'
import { simulate } from '../../simulator'

/** A whole panel beside a simulated coach, both in memory, until the end of the test. */
export function aCoach() {
  const { openSocket, stop, ...simulated } = simulate()
  onTestFinished(stop)
  const platform = new MemoryPlatform()
  platform.openSocket = openSocket
  const panel = createServices({ platform })
  installBleSimulator(panel)
  Object.values(panel)
  platform.raise('ready')
  return { ...simulated, panel, platform }
}

/** Waits for what takes the two of them some exchanges. */
export const eventually = (check: () => void) => vi.waitFor(check, { timeout: 60_000, interval: 50 })
