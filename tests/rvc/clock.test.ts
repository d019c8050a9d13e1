/*
 * Checks how a time is read from the third and fourth byte of a frame and written on a twelve-hour
 * clock.
 */
import { expect, test } from 'vitest'
import { aPanel } from '../panel'

// The bytes are minutes since midnight, low one first: 0 and 2 make 512, which is 8:32. Past 1440
// the day starts over, so 0 and 6, 1536 minutes, read 1:36 AM.
test.each([
  ['4:59 AM', 44, 1],
  ['4:15 AM', 255, 0],
  ['8:32 AM', 0, 2],
  ['12:00 AM', 160, 5],
  ['1:36 AM', 0, 6],
])('reads %s from a frame', (text, low, high) => {
  const { dgnSvc } = aPanel()
  expect(dgnSvc.formatTimeToTwelveHours(dgnSvc.hexIntoTime([0, 0, low, high, 0, 0, 0, 0]))).toBe(text)
})

// Minutes go to the nearest step: in fives, 7 becomes 5 and 8 becomes 10. Rounding can carry into
// the hour and the half of the day, as 11:58 shows. A step of 0 leaves them alone.
test.each([
  [0, 5, 0, '12:05 AM'],
  [12, 0, 1, '12:00 PM'],
  [13, 7, 1, '1:07 PM'],
  [9, 7, 5, '9:05 AM'],
  [9, 8, 5, '9:10 AM'],
  [10, 5, 10, '10:10 AM'],
  [11, 58, 5, '12:00 PM'],
  [23, 58, 5, '12:00 AM'],
])('%i h %i min in steps of %i reads %4$s', (hours, min, step, text) => {
  expect(aPanel().dgnSvc.formatTimeToTwelveHours({ hours, min }, step)).toBe(text)
})

test('a time that is not known reads as nothing', () => {
  expect(aPanel().dgnSvc.formatTimeToTwelveHours({ hours: 5 })).toBe('')
})
