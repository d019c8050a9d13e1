/*
 * Checks how a field settles between a value chosen by hand and the values a device reports, with
 * a clock the test moves itself.
 */
import { expect, test, vi } from 'vitest'
import { Touches } from '../../common/Touches'
import { Timers } from '../../common/timers'

// In the first row the report of 20 confirms the choice, so the stale 15 after it is not applied
// even later.
test.each<[string, chosen: number[], reported: number[], shown: number[]]>([
  ['keeps what was chosen over an older report', [20], [15, 20, 15], [20, 20]],
  ['goes back to what the device reports if it does not follow', [20], [15], [20, 15]],
  ['keeps the last choice if nothing is reported', [15, 20], [], [20, 20]],
])('a touched field %s', (_, chosen, reported, [atOnce, later]) => {
  const touches = new Touches(new Timers({ RootState: { apply() {} } }))
  const breaker = { size: 30 }
  for (const size of chosen) touches.choose(breaker, 'size', size)
  for (const size of reported) touches.report(breaker, 'size', size)
  expect(breaker.size).toBe(atOnce)
  vi.advanceTimersByTime(3000)
  expect(breaker.size).toBe(later)
  touches.report(breaker, 'size', 50)
  expect(breaker.size).toBe(50)
})
