/*
 * Checks how conditions from a configuration are evaluated and what their results choose: commands
 * to send, fields of a circuit, buttons, temperatures or colours. A condition is an expression
 * followed by the names of its branches, parted by '::', and the record that carries it usually
 * holds these branches as members. The tests set up one panel with a known state before each case
 * and then go from plain evaluation to the operations built on it. Errors are expected in the log,
 * not as exceptions, except from eval itself.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { aPanel, type Panel } from '../panel'

const ON = 'can,0x19FEDB00,0x01,0xFF,0xFA,0x01,0xFF,0x00,0xFF,0xFF'
const OFF = 'can,0x19FEDB00,0x01,0xFF,0x00,0x03,0xFF,0x00,0xFF,0xFF'
const onFrame = '19FEDB00 01 FF FA 01 FF 00 FF FF'
const offFrame = '19FEDB00 01 FF 00 03 FF 00 FF FF'

let panel: Panel

beforeEach(() => {
  panel = aPanel()
  panel.RootState.selectedFloorPlan = 'J'
  panel.RootState.circuits = { ceiling: { refName: 'ceiling', state: true } }
  // What is put in `named` is read by expressions as a direct member, here as $rootScope.ignition.
  panel.RootState.named.ignition = 1
})

// The value comes back as it is, not as yes or no: an '&&' gives its last operand, here 1. No
// expression at all gives false, and what is not a text is handed back.
test.each([
  ["$rootScope.selectedFloorPlan === 'J'", true],
  ['$rootScope.circuits.ceiling.state && $rootScope.ignition', 1],
  ['diagnosticSvc === aquaHotSvc && diagnosticSvc !== tankSvc', true],
  ['$rootScope.parked === undefined', true],
  [undefined, false],
  [true, true],
  [7, 7],
])('eval of %o gives %o', (expression, value) => {
  expect(panel.evalSvc.eval(expression)).toBe(value)
})

// Expressions see a fixed set of names. The last case shows that there is no way round through
// $rootScope either.
test.each(['platform', 'Settings', 'obj', 'window', '$rootScope.services.Settings'])('eval cannot reach %s', text => {
  expect(() => panel.evalSvc.eval(text)).toThrow()
})

// Both operations have to agree on these cases. In an expression `obj` is the record itself, and a
// branch may hold a further condition. A branch is sent if it is a list; a single text or numbered
// groups send nothing.
describe.each(['processConditional', 'processCanConditional'] as const)('%s', operation => {
  test.each([
    ['the first branch on yes', { conditional: '$rootScope.ignition::on::off', on: [ON], off: [OFF] }, [onFrame]],
    ['the second branch on no', { conditional: '!$rootScope.ignition::on::off', on: [ON], off: [OFF] }, [offFrame]],
    ['a choice within a branch', { conditional: 'true::a', a: { conditional: 'false::b::c', c: [OFF] } }, [offFrame]],
    ['the branch that the record itself asks for', { conditional: "obj.on[0] === ''::off::on", on: [ON] }, [onFrame]],
    ['no branch that is a single text', { conditional: 'true::on', on: ON }, []],
    ['no branch of message groups', { conditional: 'true::on', on: { 1: { message: [ON] } } }, []],
  ])('sends %s', (_, record, frames) => {
    panel.evalSvc[operation](record)
    expect(panel.sent).toEqual(frames)
  })
})

test('a missing branch or record is logged and sends nothing', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  panel.evalSvc.processConditional({ conditional: 'true::on' })
  panel.evalSvc.processCanConditional({ conditional: 'true' })
  panel.evalSvc.circuitStateConditional(undefined)
  expect(error.mock.calls).toEqual([
    ['error in processConditional'],
    ['error in processCanConditional obj undefined'],
    ['error in processCircuitStateConditional obj undefined'],
  ])
  expect(panel.sent).toEqual([])
})

test('the state of a command can decide', () => {
  // Here `state` is the second argument of the call, not a member of the record.
  const record = { conditional: "state === 'cool'::a::b", a: 'cooling', b: 'heating' }
  expect(panel.evalSvc.processLocationConditional(record, 'cool')).toBe('cooling')
  expect(panel.evalSvc.processLocationConditional(record, 'heat')).toBe('heating')
  // The branch name is one that every plain object inherits, so the lookup must stop at the
  // record's own members. Otherwise a function would come back instead of an empty text.
  expect(panel.evalSvc.processLocationConditional({ conditional: 'false::a::toString' })).toBe('')
})

const branches = { k0: 'zero', k1: 'one', k2: 'two' }

// With two branches the value counts as yes or no, so 1 takes the first. From three on it is a
// position, so 1 takes the second, while a 'true' or 'false' in any case still means first or
// second. A position outside the list gives the fallback, as does '02'. A branch without a member
// of its own stands for itself. Null and a text that holds a list are results in themselves and
// skip the branches.
test.each([
  ['true::k0::k1', 'zero'],
  ['1::k0::k1', 'zero'],
  ['0::k0::k1', 'one'],
  ['1::k0::k1::k2', 'one'],
  ['0::k0::k1::k2', 'zero'],
  ["'TRUE'::k0::k1::k2", 'zero'],
  ["'False'::k0::k1::k2", 'one'],
  ["'2'::k0::k1::k2", 'two'],
  ["'02'::k0::k1::k2", 'fallback'],
  ["'k1'::k0::k1::k2", 'fallback'],
  ['3::k0::k1::k2', 'fallback'],
  ['-1::k0::k1::k2', 'fallback'],
  ['false', 'fallback'],
  ['true::bare', 'bare'],
  ['true::constructor', 'constructor'],
  ['null::k0::k1', null],
  ["'[1, 2]'::k0::k1", [1, 2]],
  ["'[1, 2'::k0::k1", 'fallback'],
])('%s chooses %o', (conditional, result) => {
  expect(panel.evalSvc.getConditionalResult({ conditional, ...branches }, 'fallback')).toEqual(result)
})

describe('the rules of a circuit', () => {
  // The field to write is named by _key or _target. A result that is itself the name of a member
  // is looked up once more: a gives 'b', and b gives 'c'. Rules run in order, so the last one
  // wins, and one without an expression is passed over.
  test.each([
    ['write the chosen branch', { conditional: 'true::a::b', _key: 'name', a: 'Porch' }, { name: 'Porch' }],
    ['write a key without a branch', { conditional: 'false::a::b', _target: 'name' }, { name: 'b' }],
    ['look a result up once more', { conditional: 'true::a::b', _key: 'name', a: 'b', b: 'c' }, { name: 'c' }],
    [
      'follow each other',
      [
        { conditional: 'true::a', _key: 'name' },
        { _key: 'name', note: 'without an expression' },
        { conditional: 'true::b', _key: 'name' },
      ],
      { name: 'b' },
    ],
  ])('%s', (_, condition, fields) => {
    const circuit = { refName: 'porch', condition }
    // The circuit is changed in place and returned, so whoever holds the record sees the new
    // fields.
    expect(panel.evalSvc.circuitStateConditional(circuit)).toBe(circuit)
    expect(circuit).toEqual({ refName: 'porch', condition, ...fields })
  })

  test('apply beside one that cannot be evaluated', () => {
    const error = vi.spyOn(console, 'error').mockReturnValue()
    const condition = [
      { conditional: 'nonsense(', _key: 'a' },
      { conditional: 'true::yes', _key: 'b' },
    ]
    expect(panel.evalSvc.circuitStateConditional({ condition })).toMatchObject({ b: 'yes' })
    expect(error).toHaveBeenCalledOnce()
  })

  test('without a target write the conditionState, with a warning', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const circuit = { condition: { conditional: 'true::a' } }
    // A list of circuits is accepted too, and an empty place in it is skipped.
    panel.evalSvc.circuitStateConditional([circuit, null])
    expect(circuit).toHaveProperty('conditionState', 'a')
    expect(warn).toHaveBeenCalledExactlyOnceWith(
      'No target condition for circuitStateConditional, obj.conditionState set instead: {"condition":{"conditional":"true::a"},"conditionState":"a"}',
    )
  })

  test.each(['__proto__', 'constructor', 'prototype'])('never write %s', _key => {
    const error = vi.spyOn(console, 'error').mockReturnValue()
    const circuit = { condition: { conditional: 'true::a', _key, a: { hide: true } } }
    panel.evalSvc.circuitStateConditional(circuit)
    expect(Object.keys(circuit)).toEqual(['condition'])
    // Writing to __proto__ would leave no key of its own, but would make `hide` readable by
    // inheritance. That is why the keys alone are not enough to check.
    expect(circuit).not.toHaveProperty('hide')
    expect(error).toHaveBeenCalledOnce()
  })
})

// A button goes if its condition fails. One whose condition is already true, or that is a mere
// text, stays, and the rules of the remaining ones are applied to them.
test('applyConditional leaves out what the coach does not have', () => {
  const front = { name: 'front', condition: { conditional: 'true::Salon', _key: 'name' } }
  const buttons = [front, { name: 'bath', conditional: 'false' }, { name: 'rear', conditional: true }, 'all']
  expect(panel.evalSvc.applyConditional(buttons)).toEqual([{ ...front, name: 'Salon' }, buttons[2], 'all'])
})

// Here the branch text itself is the answer, next to the raw value. A no without a second branch
// gives an empty condition.
test.each([
  ['$rootScope.ignition::5::10', { result: 1, condition: '5' }],
  ['$rootScope.parked::5::10', { result: undefined, condition: '10' }],
  ['false::5', { result: false, condition: '' }],
])('processHvacConditional of %s', (conditional, result) => {
  expect(panel.evalSvc.processHvacConditional({ conditional })).toEqual(result)
})

// In a list the last condition that holds decides, and its place counts from one: the third gives
// c3, the first c1, none c0. A single condition chooses between c1 and c0.
test.each([
  [['true', 'false', 'true'], 'c3'],
  [['true', 'false', 'false'], 'c1'],
  [['false', 'false', 'false'], 'c0'],
  ['obj.state', 'c1'],
  ['!obj.state', 'c0'],
])('the colour for %o is %s', (conditional, color) => {
  const button = { state: true, colorCondition: { conditional, colors: ['c0', 'c1', 'c2', 'c3'] } }
  expect(panel.evalSvc.processColorConditional(button)).toBe(color)
})
