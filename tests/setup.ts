import { afterEach, beforeEach, vi } from 'vitest'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12) })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})
