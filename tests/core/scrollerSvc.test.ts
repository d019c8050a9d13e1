/*
 * Checks the picker: openWheel takes a storage key and the name of a definition in
 * scrollerSvc.wheels, and 500 ms later the picker shows in RootState.scroller. Its chosen field
 * holds one index per column, not the values themselves. closeWheel turns these indexes into
 * valueText and calls the callbacks of the definition. The definitions must be in place before
 * openWheel, and the tests move the clock by hand to look before and after the delay.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

const hours = { data: [9, 10, 11] }
const minutes = { data: ['00', '15', '30'] }
const halves = { data: ['am', 'pm'] }

test('a picker opens after half a second on the stored value, and gives the chosen one', () => {
  const { RootState, scrollerSvc } = aPanel()
  const closed = vi.fn()
  scrollerSvc.wheels.time = { wheels: [[hours, minutes, halves]], onClose: closed }
  scrollerSvc.openWheel('startTime', 'time')
  expect(scrollerSvc.currentSelector).toBe('startTime')
  vi.advanceTimersByTime(499)
  expect(RootState.scroller?.shown).toBe(false)
  vi.advanceTimersByTime(1)
  // The indexes 1, 0 and 1 point at 10, "00" and "pm".
  expect(RootState.scroller).toMatchObject({ shown: true, chosen: [1, 0, 1] })

  // Replaces the first two indexes in place, so [1, 0, 1] becomes [2, 1, 1], which reads as 11, 15
  // and pm.
  RootState.scroller?.chosen.splice(0, 2, 2, 1)
  scrollerSvc.closeWheel('Set')
  expect(RootState.scroller?.shown).toBe(false)
  expect(closed.mock.calls[0][0].valueText).toBe('11 15 pm')
})

test('a cancelled picker says so to its close action, which may open the next', () => {
  const { RootState, scrollerSvc } = aPanel()
  const calls: unknown[] = []
  scrollerSvc.wheels.make = {
    wheels: [[{ data: ['Sony', 'LG'] }]],
    // cancelled is still false here and turns true only for onClose. valueText is filled even
    // after a cancel, so a close action has to look at the flag itself.
    onBeforeClose: ({ button }) => calls.push([button, scrollerSvc.cancelled]),
    onClose: ({ valueText }) => {
      calls.push([valueText, scrollerSvc.cancelled])
      scrollerSvc.openWheel('', 'time')
    },
  }
  scrollerSvc.wheels.time = { wheels: [[hours]], onClose() {} }
  scrollerSvc.openWheel('startTime', 'make')
  vi.advanceTimersByTime(500)
  scrollerSvc.closeWheel('Cancel')
  expect(calls).toEqual([
    ['Cancel', false],
    ['Sony', true],
  ])
  // The picker opened from within onClose must start without the flag of the cancelled one.
  expect(scrollerSvc.cancelled).toBe(false)
  vi.advanceTimersByTime(500)
  expect(RootState.scroller).toMatchObject({ shown: true, columns: [hours] })
})

// A single column is compared with the whole text, so "IR 2" is not split at its space. "1:2:3" is
// read as "1 2:3", which gives "1" for the first column and "2:3" for the second.
test.each([
  ['a text with spaces in the only column', 'IR 2', [['IR 1', 'IR 2']], [1]],
  ['only the first colon as a space', '1:2:3', [['0', '1'], ['2:3']], [1, 0]],
  ['the first value for an unknown one', 'IR 7', [['IR 1', 'IR 2']], [0]],
  ['"Default" for none', '', [['IR 1', 'Default']], [1]],
])('a picker starts with %s', (_, startTime, columns, chosen) => {
  const { RootState, scrollerSvc } = aPanel({ stored: { startTime } })
  scrollerSvc.wheels.port = { wheels: [columns.map(data => ({ data }))], onClose() {} }
  scrollerSvc.openWheel('startTime', 'port')
  vi.advanceTimersByTime(500)
  expect(RootState.scroller?.chosen).toEqual(chosen)
})

test('a picker opens on the page that has asked for it, whatever another page has just asked for', () => {
  const { RootState, navSvc, scrollerSvc } = aPanel()
  scrollerSvc.wheels.time = { wheels: [[hours]], onClose() {} }
  scrollerSvc.wheels.half = { wheels: [[halves]], onClose() {} }
  scrollerSvc.openWheel('startTime', 'time')
  navSvc.currentScreen = 'settings'
  vi.advanceTimersByTime(300)
  // The first request falls due 200 ms into the wait that follows, but it came from another
  // screen, so only the halves may show.
  scrollerSvc.openWheel('startTime', 'half')
  vi.advanceTimersByTime(500)
  expect(RootState.scroller).toMatchObject({ shown: true, columns: [halves] })
  scrollerSvc.openWheel('startTime', 'time')
  // Leaving the screen during the delay voids the request, and the picker shown before is gone
  // too.
  navSvc.currentScreen = 'home'
  vi.advanceTimersByTime(500)
  expect(RootState.scroller).toBeUndefined()
})

test('a key without a definition opens nothing', () => {
  const { RootState, scrollerSvc } = aPanel()
  scrollerSvc.openWheel('startTime', 'time')
  vi.advanceTimersByTime(500)
  expect(RootState.scroller).toBeUndefined()
  // A valid call sets the selector at once; this one must leave no trace of the key.
  expect(scrollerSvc.currentSelector).toBe('')
})
