/*
 * Checks what an option that is told late does to the climate page and to the boxes of the home
 * screen. `withVariables` builds a coach, option values go in through `report`, and the outcome is
 * read from `backendSvc`. The values reach one and the same coach in order, so a later one builds
 * on the state that an earlier one left.
 */
import { expect, test } from 'vitest'
import type { HomeWidget } from '../../../app/state/backendSvc'
import { withVariables } from '../withVariables'

const front = { autoRemoveZone: true }
const floorHeat = { zones: { front: {} } }
const combi = { type: 'externalDevice' }

test.each([
  ['no other', { front }, false],
  ['a heated floor', { front, floorHeat }, true],
  ['a hidden floor', { front, floorHeat: { ...floorHeat, hidden: true } }, false],
  ['a combi heater', { front, combi }, true],
])('beside a room that cannot cool any more there is %s', (_, Hvac, isShown) => {
  const { backendSvc, report } = withVariables(
    { coolOpt: { type: 'opts', system: 'coolable', room: 'front' } },
    {},
    { Hvac, hvacButtons: Object.keys(Hvac), views: { hvac: true } },
  )
  // Value 0 takes the cooling from `front`, and the page then stays if something else in `Hvac` is
  // still to be seen. Value 1 brings it back in each row, hence the fixed `true` in the
  // expectation.
  const shown = [0, 1].map(value => {
    report('coolOpt', value)
    return backendSvc.views.hvac
  })
  expect(shown).toEqual([isShown, true])
})

test('a room that is always there brings no hidden page back', () => {
  const { backendSvc, report } = withVariables(
    { coolOpt: { type: 'opts', system: 'coolable', room: 'front' } },
    {},
    { Hvac: { front: {} }, hvacButtons: ['front'], views: { hvac: false } },
  )
  report('coolOpt', 1)
  expect(backendSvc.views.hvac).toBe(false)
})

test.each<[HomeWidget, object]>([
  ['hvacDiv', { system: 'coolable', room: 'front' }],
  ['homeUtilDiv', { system: 'pumpToggle', hide: true }],
  ['tanksDiv', { type: 'optsPage', pages: 'tanks' }],
  ['seatingDiv', { type: 'optsPage', pages: 'seating', enableOnly: true }],
])('what an option shows late gets its box on the home screen: %s', (widget, option) => {
  const { backendSvc, report } = withVariables(
    { has: { type: 'opts', ...option } },
    { pumpToggle: { type: 'homeUtilities', hide: true } },
    { Hvac: { front }, hvacButtons: ['front'], views: { hvac: false, seating: false } },
  )
  // The widget counts as drawn before the option says anything, so its box has to be added
  // afterwards, by the report of 1.
  backendSvc.drawnWidgets.add(widget)
  report('has', 0)
  expect(backendSvc.contentAreaObj[widget].present).toBeUndefined()
  report('has', 1)
  expect(backendSvc.contentAreaObj[widget].present).toBe(true)
})
