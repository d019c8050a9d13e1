/*
 * Checks how RootState.apply gathers requests to draw. The fake platform shows a frame only when
 * told to, so the tests decide when a requested draw runs and count how often it did.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from './panel'

test('however many callers ask, the page is drawn once per display frame', () => {
  const { RootState, platform } = aPanel()
  const draw = vi.fn()
  RootState.draw = draw
  RootState.apply()
  RootState.apply()
  expect(draw).not.toHaveBeenCalled()
  platform.showFrame()
  expect(draw).toHaveBeenCalledTimes(1)
})

test('what a page asks for while it is drawn is drawn a second later, once', () => {
  const { RootState, platform } = aPanel()
  // Only the first draw asks for more, three times over; the second falls back to the plain mock,
  // so the chain ends there.
  const draw = vi.fn().mockImplementationOnce(() => {
    for (let calls = 0; calls < 3; calls++) RootState.apply()
  })
  RootState.draw = draw
  RootState.apply()
  platform.showFrame()
  vi.advanceTimersByTime(999)
  // At 999 ms no frame has been asked for yet; one millisecond later there is exactly one for all
  // three calls.
  expect(platform.showFrame()).toBe(0)
  vi.advanceTimersByTime(1)
  expect(platform.showFrame()).toBe(1)
  expect(draw).toHaveBeenCalledTimes(2)
})

test('a page that fails is drawn again', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { RootState, platform } = aPanel()
  const draw = vi.fn().mockImplementationOnce(() => {
    throw new Error('no such light')
  })
  RootState.draw = draw
  RootState.apply()
  platform.showFrame()
  RootState.apply()
  platform.showFrame()
  expect(draw).toHaveBeenCalledTimes(2)
  expect(log).toHaveBeenCalledOnce()
})
