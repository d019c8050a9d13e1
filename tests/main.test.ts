/*
 * Runs `setUp` on a panel in memory and checks that it starts even when the device refuses a
 * setting or the storage holds unusable text. `started` sets the panel up first and raises 'ready'
 * afterwards, since the build is known only from that event on. `production` turning from
 * undefined to false is the sign that the start got that far.
 */
import { expect, test, vi } from 'vitest'
import { setUp } from '../main'
import { MemoryPlatform } from '../platform/memory'
import { aPanel, type Panel } from './panel'

function started(platform = new MemoryPlatform()): Panel {
  const panel = aPanel({ platform })
  setUp(panel)
  platform.raise('ready')
  return panel
}

test('the panel knows its edition at once, and its build when the device is ready', () => {
  const panel = aPanel()
  setUp(panel)
  expect(panel.RootState).toMatchObject({ moduleName: 'Vardane', production: undefined })
  panel.platform.raise('ready')
  expect(panel.RootState.production).toBe(false)
})

test('a device without a setting for the text size starts all the same', async () => {
  const platform = new MemoryPlatform()
  vi.spyOn(platform.page, 'fixTextSize').mockRejectedValue(new Error('not implemented'))
  expect(started(platform).RootState.production).toBe(false)
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith(expect.stringContaining('not implemented')))
})

test('the screen is drawn after each event of the device', () => {
  const { platform, RootState } = started()
  const draw = vi.fn()
  RootState.draw = draw
  for (const event of ['pause', 'resume'] as const) {
    // Each event gets a frame of its own, so two events have to give two drawings.
    platform.raise(event)
    platform.showFrame()
  }
  expect(draw).toHaveBeenCalledTimes(2)
})

test.each(['', 'word', '{"broken":', 'null', '7', '[null]', '{}'])(
  'the panel starts with %j for every stored text',
  text => {
    const fresh = new MemoryPlatform()
    // A first start on empty storage collects the keys that are read. Checking for one known key
    // guards against an empty set, with which the second start would prove nothing.
    const read = vi.spyOn(fresh.storage, 'get')
    started(fresh)
    const keys = new Set(read.mock.calls.map(([key]) => key))
    expect(keys).toContain('cachedFloorPlan')

    const stored = Object.fromEntries([...keys].map(key => [key, text]))
    const panel = started(new MemoryPlatform({ stored }))
    vi.advanceTimersByTime(10_000)
    expect(panel.RootState.production).toBe(false)
  },
)
