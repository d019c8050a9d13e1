/*
 * Checks that a stored text is read as JSON and returned only if it has the requested form, and is
 * null otherwise. An unfit value leaves one warning and an absent one leaves none.
 */
import { expect, test, vi } from 'vitest'
import { storedJson, storedNumber } from '../../app/core/stored'
import { isRecord } from '../../common/records'
import { memoryStore } from '../../platform/memory'

const storage = memoryStore({ minutes: '5', word: 'soon', list: '[1]', broken: '{"a":', nothing: 'null' })

test.each([
  [storedNumber(storage, 'minutes'), 5],
  [storedJson(storage, 'list', Array.isArray), [1]],
])('a stored value of the right form is read (%#)', (value, expected) => {
  expect(value).toEqual(expected)
})

// The reads are wrapped in functions so that they run after the spy is set. Called directly, as in
// the table above, they would warn while the tests are still being collected.
test.each([
  ['a text for a number', () => storedNumber(storage, 'word')],
  ['a list for a number', () => storedNumber(storage, 'list')],
  ['a list for a record', () => storedJson(storage, 'list', isRecord)],
  ['broken JSON', () => storedJson(storage, 'broken', isRecord)],
  ['null for a record', () => storedJson(storage, 'nothing', isRecord)],
])('%s counts as absent, with one log line', (_, read) => {
  const log = vi.spyOn(console, 'warn').mockReturnValue()
  expect(read()).toBeNull()
  expect(log).toHaveBeenCalledOnce()
})

test('an absent value is nothing to report', () => {
  const log = vi.spyOn(console, 'warn').mockReturnValue()
  expect(storedNumber(storage, 'absent')).toBeNull()
  expect(log).not.toHaveBeenCalled()
})
