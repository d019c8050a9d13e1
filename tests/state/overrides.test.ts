/*
 * Checks overrides, with which a variable gives fields of a circuit, a service or `$rootScope`
 * another value while it is on. `report` with 1 applies the entries of `override` and with 0 gives
 * the old values back. Where several variables want the same target, priority and order decide
 * which one holds it. The tests therefore run through sequences on one coach and compare with a
 * copy or a value taken before the first report. `logged` collects what goes to `console.error`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { aDocument } from '../coach'
import { withVariables } from './withVariables'

const fan = { name: 'Fan', type: 'relay', state: false, icons: { on: 'fast', off: 'still' } }
const lamp = { name: 'Lamp', type: 'relay' }
const logged = vi.fn()

beforeEach(() => {
  // The mock is shared by all tests here, and one of them compares its complete list of calls, so
  // calls from earlier tests have to go.
  logged.mockClear()
  vi.spyOn(console, 'error').mockImplementation(logged)
})

test('a field has another value while the variable is on', () => {
  const override = [
    { destRefName: 'fan', _key: 'hide', _value: true },
    { destRefName: 'fan', _key: 'name', _value: 'Blower' },
  ]
  const { RootState, report } = withVariables({ blower: { type: 'optsOnly', override } }, { fan })
  // A copy is needed because an override changes the circuit itself; a mere reference would change
  // along with it.
  const before = structuredClone(RootState.circuits.fan)
  report('blower', 1)
  expect(RootState.circuits.fan).toEqual({ ...before, hide: true, name: 'Blower' })
  // A value written while the override holds lasts until the next report of 1. It does not become
  // the value to go back to either: after the 0 the name is "Fan", not "Other".
  RootState.circuits.fan.name = 'Other'
  report('blower', 1)
  expect(RootState.circuits.fan.name).toBe('Blower')
  report('blower', 0)
  expect(RootState.circuits.fan).toEqual(before)
})

test('several fields come back as they were, and what the coach told meanwhile stays', () => {
  const override = { destRefName: 'fan', name: 'Blower', timer: 5, icons: { on: 'faster' }, priority: 2 }
  const { RootState, report } = withVariables({ blower: { type: 'optsOnly', override } }, { fan })
  const before = structuredClone(RootState.circuits.fan)
  report('blower', 1)
  // `icons` is merged and not replaced, so `off` is still there. `priority` lands on the circuit
  // like the other fields.
  const overridden = { ...before, name: 'Blower', timer: 5, icons: { on: 'faster', off: 'still' }, priority: 2 }
  expect(RootState.circuits.fan).toEqual(overridden)
  // Neither field belongs to the override, so ending it must not reset them to what they were when
  // it began.
  Object.assign(RootState.circuits.fan, { state: true, fault: true })
  report('blower', 0)
  expect(RootState.circuits.fan).toEqual({ ...before, state: true, fault: true })
})

test('two overrides of one field by the same variable end with its first value', () => {
  const override = [
    { destRefName: 'fan', name: 'Blower' },
    { destRefName: 'fan', _key: 'name', _value: 'Storm' },
  ]
  const { RootState, report } = withVariables({ blower: { type: 'optsOnly', override } }, { fan })
  report('blower', 1)
  // The entries are applied in order, so the later one is seen. The second entry finds "Blower" in
  // place, yet the value to return to remains the "Fan" from before the first.
  expect(RootState.circuits.fan.name).toBe('Storm')
  report('blower', 0)
  expect(RootState.circuits.fan.name).toBe('Fan')
})

/** After each report the names of fan and lamp. */
function namesAfter(variables: Record<string, object[]>, reports: [refName: string, value: number][]) {
  const listed = Object.entries(variables).map(([refName, override]) => [refName, { type: 'optsOnly', override }])
  const { RootState, report } = withVariables(Object.fromEntries(listed), { fan, lamp })
  // All reports go to one coach in the given order, so a line of the result depends on those
  // before it.
  return reports.map(([refName, value]) => {
    report(refName, value)
    return `${RootState.circuits.fan.name} ${RootState.circuits.lamp.name}`
  })
}

test('of two variables the first one keeps a field', () => {
  const named = (_value: string) => [{ destRefName: 'fan', _key: 'name', _value }]
  const variables = { first: named('First'), second: named('Second') }
  // Neither variable has a priority, so `second` gets nothing while `first` holds the field. It is
  // off again before `first` ends, and the name goes back to "Fan".
  const names = namesAfter(variables, [
    ['first', 1],
    ['second', 1],
    ['second', 0],
    ['first', 0],
  ])
  expect(names).toEqual(['First Lamp', 'First Lamp', 'First Lamp', 'Fan Lamp'])
})

test('of two variables the one with the lower priority number has a circuit, and the other one loses all it had', () => {
  // The priority stands in the entry for `fan` alone, but losing `fan` costs a variable its `lamp`
  // too.
  const named = (name: string, priority?: number) => [
    { destRefName: 'fan', name, priority },
    { destRefName: 'lamp', _key: 'name', _value: name },
  ]
  const variables = {
    any: named('Any'),
    fifth: named('Fifth', 5),
    first: [{ destRefName: 'fan', name: 'First', priority: 1 }],
  }
  // `fifth` with 5 beats `any`, which has no number, and `first` with 1 beats `fifth`, whose name
  // on `lamp` goes as well. Told again, `fifth` gets just the free `lamp`. Once all are off, `any`
  // does not come back by itself although its last report was 1; it would have to be told again.
  const names = namesAfter(variables, [
    ['any', 1],
    ['fifth', 1],
    ['first', 1],
    ['fifth', 1],
    ['fifth', 0],
    ['first', 0],
  ])
  expect(names).toEqual(['Any Any', 'Fifth Fifth', 'First Lamp', 'First Fifth', 'First Lamp', 'Fan Lamp'])
})

test.each<[why: string, fields: object]>([
  ['that is hidden', { hide: true }],
  ['whose condition does not hold', { conditional: '$rootScope.blockCan' }],
  ['whose condition cannot be read', { conditional: 'nonsense(' }],
])('a variable %s overrides nothing', (_, fields) => {
  const override = { destRefName: 'fan', _key: 'name', _value: 'Blower' }
  const { RootState, backendSvc, variable } = withVariables({ blower: { type: 'optsOnly', override } }, { fan })
  // An option frame gets here without the first look at the variable's condition.
  backendSvc.processCV(Object.assign(variable('blower'), fields), [0, 0, 1, 0, 0, 0, 0, 0])
  // The third byte of the frame is 1, which would turn the override on, so it is the added field
  // that prevents it.
  expect(RootState.circuits.fan.name).toBe('Fan')
})

test('a target that is missing costs only its own entry', () => {
  // The valid entry comes last, so its effect shows that the two failures before it did not stop
  // the list.
  const override = [
    { destRefName: 'absent', name: 'Blower' },
    { destRefName: 'dgnSvc.slides.absent', name: 'Blower' },
    { destRefName: 'fan', name: 'Blower' },
  ]
  const { RootState, report } = withVariables({ blower: { type: 'optsOnly', override } }, { fan })
  report('blower', 1)
  expect(RootState.circuits.fan.name).toBe('Blower')
  const text = 'Could not find circuit absent to override. Please check the override destRefName syntax.'
  // One message for each missing target, in the order of the entries, and none for `fan`.
  expect(logged.mock.calls).toEqual([[text], [text.replace('absent', 'dgnSvc.slides.absent')]])
})

test('an override ends with its configuration, also where its target goes on', () => {
  // The target is an object of a service here: `service.icons` leads to `backendSvc.icons`.
  const override = { destRefName: 'service.icons', _key: 'lights', _value: 'custom/bulb.svg' }
  const { backendSvc, configLoaderSvc, report } = withVariables({ bulb: { type: 'optsOnly', override } })
  const { icons } = backendSvc
  const { lights } = icons
  // The override ends once by its own 0 and once by loading another document. `icons` is held
  // throughout, so the old value has to return in that very object, which outlives the
  // configuration.
  for (const end of [() => report('bulb', 0), () => configLoaderSvc.populateData({ data: aDocument() })]) {
    report('bulb', 1)
    expect(icons.lights).toBe('custom/bulb.svg')
    end()
    expect(icons.lights).toBe(lights)
  }
})

test('a value of the panel can be overridden, and a name that it does not know', () => {
  const override = [
    { destRefName: '$rootScope', _key: 'hasGenerator', _value: true },
    { destRefName: '$rootScope', _key: 'hasHotTub', _value: true },
  ]
  const { RootState, evalSvc, report } = withVariables({ luxury: { type: 'optsOnly', override } })
  // `hasHotTub` is read through an expression, as rules in a configuration would read it. The
  // panel has no such field, so it has to be undefined again at the end, whereas `hasGenerator`
  // returns to false.
  const both = () => [RootState.hasGenerator, evalSvc.eval('$rootScope.hasHotTub')]
  report('luxury', 1)
  expect(both()).toEqual([true, true])
  report('luxury', 0)
  expect(both()).toEqual([false, undefined])
})

test.each(['apply', 'circuits', 'moduleType', 'constructor', '__proto__', 'services', 'toString'])(
  'no override takes the place of %s',
  name => {
    // Both ways to write an override are tried. A computed key makes even `__proto__` an ordinary
    // own field of the entry, where a literal one would set its prototype.
    const override = [
      { destRefName: '$rootScope', _key: name, _value: 'other' },
      { destRefName: '$rootScope', [name]: 'other' },
    ]
    const { RootState, report } = withVariables({ hostile: { type: 'optsOnly', override } })
    const before = RootState[name as keyof typeof RootState]
    report('hostile', 1)
    expect(RootState[name as keyof typeof RootState]).toBe(before)
    // Ending is checked too, since giving back an old value is also a write to that name.
    report('hostile', 0)
    expect(RootState[name as keyof typeof RootState]).toBe(before)
  },
)

test('an override that a variable causes by its own waits for its end', () => {
  const named = (_value: string) => ({ type: 'optsOnly', override: { destRefName: 'fan', _key: 'name', _value } })
  const { RootState, report } = withVariables({ first: named('First'), second: named('Second') }, { fan })
  const names: unknown[] = []
  // Stands in for a consequence of the override that turns the same variable off while its 1 is
  // still being handled. It replaces one call only, so the handling of the 0 does not start it
  // again.
  vi.spyOn(RootState, 'recalculateNav').mockImplementationOnce(() => {
    report('first', 0)
    names.push(RootState.circuits.fan.name)
  })
  report('first', 1)
  // Inside the nested report the name is still "First", because the 0 waits. It is carried out
  // before the outer report returns, which leaves "Fan".
  expect([...names, RootState.circuits.fan.name]).toEqual(['First', 'Fan'])
})
