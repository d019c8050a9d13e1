/*
 * Lets choices and reports compete for the fields of one object and looks at it twice: at once,
 * and after three seconds. A choice shows immediately and holds reports back for a while; after
 * that the latest report counts. Time is moved by hand, so no test waits.
 */
import { expect, test, vi } from 'vitest'
import { Choices } from '../../common/Choices'
import { Timers } from '../../common/timers'

interface Fan {
  speed: number
  isOn?: boolean
}

// Each fan starts at speed 3. In the second row 2 is chosen and 1 reported: it shows 2 at once,
// and 1 after three seconds.
test.each<[string, chosen: Fan[], reported: Fan[], shown: Fan[]]>([
  ['shows at once, over an older report', [{ speed: 2 }], [{ speed: 1 }, { speed: 2 }], [{ speed: 2 }, { speed: 2 }]],
  ['gives way to a device that does not follow', [{ speed: 2 }], [{ speed: 1 }], [{ speed: 2 }, { speed: 1 }]],
  ['gives way to what happened later', [{ speed: 2 }], [{ speed: 2 }, { speed: 0 }], [{ speed: 2 }, { speed: 0 }]],
  ['stays if nothing is reported', [{ speed: 1 }, { speed: 2 }], [], [{ speed: 2 }, { speed: 2 }]],
  [
    'holds back all that an older report tells',
    [{ speed: 2 }],
    [{ speed: 0, isOn: false }],
    [{ speed: 2 }, { speed: 0, isOn: false }],
  ],
])('a choice %s', (_, chosen, reported, [atOnce, later]) => {
  const choices = new Choices({ coachTimers: new Timers({ RootState: { apply() {} } }) })
  const fan: Fan = { speed: 3 }
  for (const fields of chosen) choices.choose(fan, fields)
  for (const fields of reported) choices.report(fan, fields)
  expect(fan).toEqual(atOnce)
  vi.advanceTimersByTime(3000)
  expect(fan).toEqual(later)
  // The choice has run out by now, so a report shows without delay.
  choices.report(fan, { speed: 5 })
  expect(fan.speed).toBe(5)
})

test('what was reported before a choice does not come back after it', () => {
  const choices = new Choices({ coachTimers: new Timers({ RootState: { apply() {} } }) })
  const fan: Fan = { speed: 3 }
  choices.choose(fan, { isOn: true })
  choices.report(fan, { speed: 1 })
  // The speed of 1 is still held back here; the newer choice must discard it, or it would surface
  // after three seconds.
  choices.choose(fan, { speed: 2 })
  vi.advanceTimersByTime(3000)
  expect(fan).toEqual({ speed: 2, isOn: true })
})

test('what a finger slides is its own until it has left', () => {
  const gestures = { isTouched: true }
  const choices = new Choices({ coachTimers: new Timers({ RootState: { apply() {} } }), gestures })
  const fan: Fan = { speed: 3 }
  choices.slide(fan, { speed: 2 })
  choices.report(fan, { speed: 1 })
  // Far longer than the three seconds that end an ordinary choice, yet the touch keeps the value
  // at 2.
  vi.advanceTimersByTime(10_000)
  expect(fan.speed).toBe(2)
  gestures.isTouched = false
  vi.advanceTimersByTime(3000)
  expect(fan.speed).toBe(1)
})
