/*
 * Checks the small language in which conditions are written: what it computes, what it refuses to
 * read and what it rejects. A text is first turned into a function, which is then called with the
 * names it may use. Operators behave as in JavaScript, but members can be read just as far as they
 * are data, and few methods can be called.
 */
import { expect, test } from 'vitest'
import { expression } from '../../app/rvc/expression'

/**
 * Its start throws, so a test fails loudly if an expression manages to call it. The private field
 * makes the getter work on the real object alone.
 */
class Pump {
  running = true
  #hours = 12
  get hours() {
    return this.#hours
  }
  start() {
    throw new Error('An expression has started the pump')
  }
}

/**
 * `root` has a method and a named value that are both called apply; root.apply must give the named
 * one.
 */
const names = {
  plan: 'J',
  level: 7,
  empty: null,
  pump: new Pump(),
  rooms: ['front', 'rear'],
  names: { front: 'Salon', '2nd': 'Bath' },
  root: { apply() {}, named: Object.assign(Object.create(null), { ignition: 1, apply: 'chosen' }) },
}

// Both sides of '||' and '&&' are left unread when the first decides: 'level || empty.member'
// gives 7, although reading a member of null is an error.
test.each([
  ["plan === 'J'", true],
  ['level === "7"', false],
  ["level == '7'", true],
  ['empty == names.missing', true],
  ['empty == 0', false],
  ['true == 1', true],
  ['level != 7.0', false],
  ["'10' < '9'", true],
  ["'10' < 9", false],
  ['level >= 7 && level <= 7', true],
  ['names.missing < 1', false],
  ["plan === 'K' || plan === 'J' && level > 9", false],
  ["(plan === 'K' || plan === 'J') && level > 3", true],
  ["'' || 0 || 'last'", 'last'],
  ['empty && empty.member', null],
  ['level || empty.member', 7],
  ['!plan === false', true],
  ['rooms[1]', 'rear'],
  ['rooms.length', 2],
  ["names['2nd']", 'Bath'],
  ['names[rooms[0]]', 'Salon'],
  ['names.missing', undefined],
  ['pump.running && pump.hours', 12],
  ['root.ignition', 1],
  ['root.apply', 'chosen'],
  ['(level - 32) * 5 / -9', 13.88888888888889],
  ["level > 5 ? 'high' : 'low'", 'high'],
  ["rooms.includes('rear') && rooms.indexOf('bath') === -1", true],
])('%s', (text, value) => {
  expect(expression(text)(names)).toEqual(value)
})

test.each(['pump.start', 'pump.constructor', "pump['__proto__']", 'pump[keys]', 'pump.services', "'text'.constructor"])(
  'only data can be read, which %s is not',
  text => {
    // Even a plain text is withheld under the name `services`. The list in `keys` would turn into
    // 'constructor' if it were accepted as a member name.
    const pump = Object.assign(new Pump(), { services: 'the way to every service' })
    expect(expression(text)({ pump, keys: ['constructor'] })).toBeUndefined()
  },
)

// An unknown name is an error even where the other side of '||' would do. The same goes for calls
// outside the permitted ones, assignments, leftovers and an empty text.
test.each([
  'missing',
  'missing || true',
  'empty.member',
  'names.missing.member',
  'pump.start()',
  "pump.includes('a')",
  "rooms.push('bath')",
  "rooms.constructor('a')",
  "plan = 'K'",
  'plan level',
  'plan ===',
  '[1]',
  'this',
  '',
])('%s is an error', text => {
  expect(() => expression(text)(names)).toThrow()
  // Shows that the rejected push was not carried out before the error.
  expect(names.rooms).toHaveLength(2)
})

test('a text is parsed once', () => {
  // The same function comes back, so a condition that is evaluated over and over costs one
  // parsing.
  expect(expression('level > 3')).toBe(expression('level > 3'))
})
