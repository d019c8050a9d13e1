/*
 * Checks how processCircuitStatus makes a short label from a circuit's type, refName and name, one
 * row for each form a name can take.
 */
import { expect, test } from 'vitest'
import { processCircuitStatus } from '../../app/screens/circuitNames'

// A word for the kind is shortened where the name has it and added where it lacks it: "Bath"
// becomes "Bath Fan". The direction can come from refName, added without a space, as in
// "PatioEXT". Without a name, refName itself is the label.
test.each([
  ['light', 'galley', 'Galley<br>Lights', 'Galley Lts'],
  ['light', 'galley', 'Galley<br>Light', 'Galley Lt'],
  ['light', 'reading', 'Reading<br>Light Left', 'Reading Lt Left'],
  ['light', 'vanity', 'Vanity', 'Vanity Lt'],
  ['light', 'reading', 'Reading<br>Left', 'Reading Left Lt'],
  ['lightUtility', 'porch', 'Porch Light', 'Porch Lt'],
  ['light', 'galley', 'Light<br>Galley', 'Light<br>Galley'],
  ['fan', 'bath', 'Bath', 'Bath Fan'],
  ['fan', 'bath', 'Bath<br>Fan', 'Bath Fan'],
  ['fan', 'bath', 'Rear<br>Bath', 'Rear Bath Fan'],
  ['lift', 'bedUp', 'Bed Up', 'Bed UP'],
  ['tvLift', 'tvDown', 'TV Down', 'TV DN'],
  ['lift', 'bedDown', 'Bed DN', 'Bed DN'],
  ['slide', 'frontExtend', 'Front Extend', 'Front EXT'],
  ['awning', 'patioExtend', 'Patio', 'PatioEXT'],
  ['machine', 'stepRetract', 'Step', 'StepRET'],
  ['awning', 'patioStop', 'Patio Stop', 'Patio Stop'],
  ['status', 'pump', 'Water<br>Pump', 'Water<br>Pump'],
  ['doorLock', 'cargoLock', undefined, 'cargoLock'],
])('a %s %s called %s', (type, refName, name, short) => {
  expect(processCircuitStatus({ type, refName, name })).toBe(short)
})

test('a name for the diagnostics goes before all others', () => {
  // A light would get Lt at the end, but diagName is taken without it; just its break becomes a
  // space.
  const circuit = { type: 'light', refName: 'bath', name: 'Bath', diagName: 'Rear<br>Bath' }
  expect(processCircuitStatus(circuit)).toBe('Rear Bath')
})
