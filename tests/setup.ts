import { afterEach, beforeEach, vi } from 'vitest'
import { loadSodium } from '../classes/BLE/sodium'

// What the first connection fetches is there before a test stops the clock, and never comes after the last one has ended.
await Promise.all([import('../classes/BLE/connectionTypes'), loadSodium()])

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12) })
  // Any test may look at what was logged; the lines themselves show only where one fails.
  for (const level of ['debug', 'log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level)
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})
