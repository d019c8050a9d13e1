import { expect, test, vi } from 'vitest'
import { Choices } from '../../common/Choices'
import { Timers } from '../../common/timers'

test.each<[string, chosen: number[], reported: number[], shown: number[]]>([
  ['keeps what was chosen over an older report', [20], [15, 20, 15], [20, 20]],
  ['goes back to what the device reports if it does not follow', [20], [15], [20, 15]],
  ['keeps the last choice if nothing is reported', [15, 20], [], [20, 20]],
])('a touched field %s', (_, chosen, reported, [atOnce, later]) => {
  const choices = new Choices(new Timers({ RootState: { apply() {} } }))
  const breaker = { size: 30 }
  for (const size of chosen) choices.choose(breaker, 'size', size)
  for (const size of reported) choices.report(breaker, 'size', size)
  expect(breaker.size).toBe(atOnce)
  vi.advanceTimersByTime(3000)
  expect(breaker.size).toBe(later)
  choices.report(breaker, 'size', 50)
  expect(breaker.size).toBe(50)
})
