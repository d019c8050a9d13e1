/*
 * Feeds frames to the CAN trace and checks which lines it keeps: newest first, with bytes in
 * hexadecimal, and thinned out by a capture of known traffic or by a typed filter.
 */
import { expect, test } from 'vitest'
import { aPanel } from '../panel'

const ceiling = [1, 255, 200, 5, 255, 0, 255, 255]
const ceilingLine = 'FEDA,01,FF,C8,05,FF,00,FF,FF'

test('a capture hides the usual traffic until the trace is reset', () => {
  const { dgnSvc } = aPanel()
  dgnSvc.toggleCanTrace()
  dgnSvc.saveCan('FEDA', ceiling)
  expect(dgnSvc.canMessages).toEqual([ceilingLine])

  // During a capture the list stays empty. A new line is shown as the last one caught, a repeated
  // one as 'Filtered'.
  dgnSvc.toggleCanFilter()
  expect([dgnSvc.canMessages, dgnSvc.canFiltersLastMessage]).toEqual([[], ceilingLine])
  dgnSvc.saveCan('FECA', [5])
  expect(dgnSvc.canFiltersLastMessage).toBe('FECA,05')
  dgnSvc.saveCan('FEDA', ceiling)
  expect([dgnSvc.canMessages, dgnSvc.canFiltersLastMessage]).toEqual([[], 'Filtered'])

  dgnSvc.toggleCanFilter()
  dgnSvc.saveCan('FECA', [5])
  dgnSvc.saveCan('FEDA', ceiling)
  dgnSvc.saveCan('FEDA', [2, 255])
  expect(dgnSvc.canMessages).toEqual(['FEDA,02,FF'])

  dgnSvc.resetCanTrace()
  dgnSvc.saveCan('FEDA', ceiling)
  expect([dgnSvc.canTrace, dgnSvc.canMessages]).toEqual([false, [ceilingLine]])
})

// The DGN is looked up in the filter, not the reverse: "1FEDA" contains FEDA, "FED" does not.
// FED8, saved beforehand, is missing even with an empty filter, because setting one clears the
// list.
test.each([
  ['', ['FECA,01', 'FEDA,01']],
  ['feda', ['FEDA,01']],
  ['1FEDA', ['FEDA,01']],
  ['FEDA FECA', ['FECA,01', 'FEDA,01']],
  ['FED', []],
])('the filter "%s" lets through what occurs in it', (filter, lines) => {
  const { dgnSvc } = aPanel()
  dgnSvc.saveCan('FED8', [1])
  dgnSvc.holdFilter = filter
  dgnSvc.setFilter()
  for (const dgn of ['FEDA', 'FECA']) dgnSvc.saveCan(dgn, [1])
  expect(dgnSvc.canMessages).toEqual(lines)
})

test('the trace keeps the latest hundred lines', () => {
  const { dgnSvc } = aPanel()
  // This saves 101 lines, so byte 0 drops out: 100, hexadecimal 64, comes first and 1 last.
  for (let byte = 0; byte <= 100; byte++) dgnSvc.saveCan('FEDA', [byte])
  expect(dgnSvc.canMessages).toHaveLength(100)
  expect([dgnSvc.canMessages[0], dgnSvc.canMessages[99]]).toEqual(['FEDA,64', 'FEDA,01'])
})
