/*
 * Looks up values by dotted paths, in which a step may be a name or a search such as "type=sli"
 * through the entries of a list. The second half has missing parts made, and checks where that is
 * refused.
 */
import { beforeEach, expect, test } from 'vitest'
import { aPanel, type Panel } from '../panel'

const ceiling = { refName: 'ceiling', name: 'Ceiling', circuit: 3 }
const oddity = { refName: 'odd(one', name: 'Oddity' }
/** As a pattern it would be sought for ever in a long text. */
const endless = { refName: 'a (a+)+$' }
/** In this one any pattern with two repetitions takes seconds. */
const long = { refName: 'a'.repeat(10_000) }
let panel: Panel

// Tests add entries to the panel, so each starts with a new one.
beforeEach(() => {
  panel = aPanel()
  Object.assign(panel.RootState.circuits, { ceiling })
  // null and a plain text stand in the list because a search has to get past entries without
  // fields.
  Object.assign(panel.hvacSvc, { list: [null, 'text', { refName: 'front', type: 'slide' }, oddity, endless, long] })
  Object.assign(panel.RootState.circuits, { slide: { refName: 'slide', module: panel.bleSocketSvc } })
})

// A search also matches part of a text, and "^" ties it to the start. Characters like "(" are
// sought as they stand. "a*a*b" finds nothing, so "length" is read from the list itself and gives
// its 6 entries.
test.each<[path: string, value: unknown]>([
  ['ceiling', ceiling],
  ['ceiling.name', 'Ceiling'],
  ['ceiling.name.length', undefined],
  ['absent', undefined],
  ['absent.name', undefined],
  ['service.views.hvac', true],
  ['$rootScope.circuits.ceiling', ceiling],
  ['$rootScope.circuits.name=^Ceil.circuit', 3],
  ['hvacSvc.list.front.type', 'slide'],
  ['hvacSvc.list.=front.type', 'slide'],
  ['hvacSvc.list.type=sli', { refName: 'front', type: 'slide' }],
  ['hvacSvc.list.odd(one', oddity],
  ['hvacSvc.list.odd(', oddity],
  ['hvacSvc.list.(a+)+$', endless],
  ['hvacSvc.list.a*a*b.length', 6],
  // Numbers are not searched, and where nothing is found the next step goes on from the same place.
  ['$rootScope.circuits.circuit=3.ceiling', ceiling],
  ['ceiling.constructor', undefined],
  ['__proto__', undefined],
  ['$rootScope.services.build', undefined],
  ['service.getCircuit', undefined],
  ['slide.module', undefined],
])('the path %s', (path, value) => {
  expect(panel.backendSvc.getCircuit(path)).toEqual(value)
})

test('what is missing of a path can be made', () => {
  const { RootState, backendSvc, hvacSvc } = panel
  const made = backendSvc.getCircuit('entry.lamp', true)
  expect(RootState.circuits.entry).toHaveProperty('lamp', made)
  expect(backendSvc.getCircuit('hvacSvc.list.name=Rear', true)).toEqual({ name: 'Rear' })
  // The list had entries 0 to 5, and the new one is appended as 6.
  expect(hvacSvc).toHaveProperty('list.6', { name: 'Rear' })
})

test('no path makes anything in place of an operation or in a prototype', () => {
  const { RootState, backendSvc } = panel
  for (const path of ['$rootScope.apply.x', 'ceiling.__proto__.x', 'ceiling.toString.x', 'constructor.x']) {
    expect(backendSvc.getCircuit(path, true)).toBeUndefined()
  }
  expect(RootState.apply).toBeTypeOf('function')
  // A fresh object would show x if a path had reached the common prototype.
  expect({}).not.toHaveProperty('x')
})
