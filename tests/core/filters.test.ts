/*
 * Checks the helpers that prepare names and lists for display: capitals and blanks for names,
 * removal of hidden entries, and completion of room records. Several of them work on the objects
 * they are given, so the tests look at identity as well as content.
 */
import { expect, test } from 'vitest'
import { expandRoomArray, hide, initialCaps } from '../../app/core/filters'

// Underscores become blanks, "of" and "the" stay small, and blanks at the ends go while double
// ones inside stay.
test.each([
  ['front_bedroom', 'Front Bedroom'],
  ['mid_bath_room', 'Mid Bath Room'],
  ['Bedroom_2', 'Bedroom 2'],
  ['bunk room of kids', 'Bunk Room of Kids'],
  ['the kitchen', 'the Kitchen'],
  [' two  blanks_', 'Two  Blanks'],
])('%s is shown as %s', (name, shown) => {
  expect(initialCaps(name)).toBe(shown)
})

test('records are capitalised in place, whatever has no name is left alone', () => {
  const rooms = [{ displayName: 'front' }, { displayName: 7 }, undefined]
  const shown = initialCaps(rooms)
  expect(shown).toEqual([{ displayName: 'Front' }, { displayName: 7 }, undefined])
  // The list is a new one, but the records in it are the caller's own, already changed.
  expect(shown).not.toBe(rooms)
  expect(shown[0]).toBe(rooms[0])
})

test('hidden entries leave a list at any depth', () => {
  // Only the boolean true hides an entry; the text "true" does not.
  const shown = { name: 'a', hide: 'true' }
  const hidden = { name: 'b', hide: true }
  const list = [shown, [shown]]
  expect(hide(list)).toBe(list)
  expect(hide([shown, hidden, undefined, [hidden]])).toEqual([shown, []])
  expect(hide(hidden)).toBeUndefined()
  expect(hide('text')).toBe('text')
})

test('rooms are completed from their names and from partly filled records', () => {
  const patio = { refName: 'patio', hide: true }
  expect(expandRoomArray(['front_room', patio])).toEqual([
    { name: 'front_room', refName: 'front_room', displayName: 'Front Room', hide: false },
    { name: 'patio', refName: 'patio', displayName: 'Patio', hide: true },
  ])
  const records = [patio]
  // A list of records comes back as the same array, so whoever holds it sees the completed rooms.
  expect(expandRoomArray(records)).toBe(records)
  expect(expandRoomArray(undefined)).toBeUndefined()
  expect(() => expandRoomArray({} as [])).toThrow('expandRoomArray must be an array for ')
})
