/*
 * Checks variables whose value is more than on or off: packed bits, a count of systems, the number
 * of a name in a list, and a screen type. Each test sends a series of values to one coach and
 * collects what it shows after each. Values outside a list are part of the series, since they have
 * to leave a sensible state behind.
 */
import { expect, test } from 'vitest'
import { withVariables } from '../withVariables'

test('the bits of a value are options of their own', () => {
  const page = (pages: string, fields = {}) => ({ refName: `${pages}Option`, type: 'optsPage', pages, ...fields })
  // The keys are the places of the lowest bits: two bits from bit 0 choose a page, and three bits
  // from bit 9 pass on as a number.
  const allocs = {
    0: { bits: 2, 0: page('none'), 1: page('shades'), 2: [page('seating', { noOff: true }), page('lifts')] },
    9: { bits: 3, passThrough: { refName: 'exact', type: 'timer' } },
  }
  const views = { none: false, shades: false, seating: false, lifts: false }
  const { RootState, backendSvc, receive, variable } = withVariables(
    { packed: { type: 'optsBitwise', allocs } },
    {},
    { views },
  )
  const after = (low: number, high: number) => {
    receive('15FCE', [Number(variable('packed').circuit), 0, low, high])
    const { none, shades, seating, lifts } = backendSvc.views
    return [none, shades, seating, lifts, RootState.circuits.exact?.timer]
  }
  // The low byte comes first. In 0b0110 the lowest two bits are 2, which shows seating and lifts;
  // 0b1010 holds bits 8 to 15, so bits 9 to 11 are 0b101, a timer of 5. Seating stays on
  // afterwards because of `noOff`, while lifts goes.
  expect([after(0b0110, 0b1010), after(0b0001, 0), after(0, 0)]).toEqual([
    [false, false, true, true, 5],
    [false, true, true, false, 0],
    [true, false, true, false, 0],
  ])
})

test('a coach has as many systems as it counts', () => {
  const { dgnSvc, RootState, report } = withVariables(
    { count: { type: 'optsCount', systems: ['frontSlide', 'lamp', 'absent', 'heater'], offSet: 1 } },
    { frontSlideExtend: { type: 'slide' }, lamp: { type: 'relay' }, heater: { type: 'relay' } },
  )
  // With an offset of 1 a count of 1 shows the first system and 2 the first two. 9 is beyond the
  // list and shows all, also `heater`, which stands behind a name that the coach does not have.
  const hidden = [0, 1, 2, 9].map(value => {
    report('count', value)
    return [dgnSvc.slides[0].hide, RootState.circuits.lamp?.hide, RootState.circuits.heater?.hide]
  })
  expect(hidden).toEqual([
    [true, true, true],
    [false, true, true],
    [false, false, true],
    [false, false, false],
  ])
})

test.each<[system: string, dimmers: Record<string, object>]>([
  ['frontSlide', { frontSlideExtend: { type: 'slide', name: 'Slide Extend' } }],
  ['porchLight', { porchLight: { type: 'light', name: 'Porch', room: 'front' } }],
  ['pump', { pump: { type: 'relay', name: 'Pump' } }],
])('%s gets a name of the list', (system, dimmers) => {
  const option = { type: 'optsName', system, nameArray: 'names', offSet: 1 }
  const { dgnSvc, RootState, lightSvc, report } = withVariables({ called: option }, dimmers, {
    nameArray: { names: ['One', 'Two', 'Three'] },
  })
  const [light] = lightSvc.getCurrentLights()
  // With an offset of 1 a 3 is the third name. 4 and 0 fall outside the list and leave "Three" in
  // place, and 2 then gives "Two".
  const names = [3, 4, 0, 2].map(value => {
    report('called', value)
    // Called for its effect, as the result is dropped: the name is read from the `light` fetched
    // before the reports.
    lightSvc.getCurrentLights()
    return light?.lightName ?? (dgnSvc.slides[0] ?? RootState.circuits[system]).name
  })
  expect(names).toEqual(['Three', 'Three', 'Three', 'Two'])
})

test('the main screen is one of two', () => {
  const { backendSvc, report } = withVariables({ mainScreenSize: { type: 'systemInfo' } })
  const screens = [4, 5, 7].map(value => {
    report('mainScreenSize', value)
    return backendSvc.systemInfo.screen
  })
  expect(screens).toEqual(['Touch LCD App', 'Touch LCD App', 'Color LCD App'])
})
