import { expect, test, vi } from 'vitest'
import { withLoads } from './withLoads'

/** The two messages of an output. */
const LOAD = '16392'
const LOAD_2 = '16F92'

test.each<[DGN: string, data: number[], circuit: object, after: object]>([
  [LOAD, [0, 3, 0, 128], { type: 'light' }, { state: true }],
  [LOAD, [0, 3, 0, 255], { type: 'light', state: true }, { state: false }],
  [LOAD, [0, 3, 0, 0], { type: 'light', state: true }, { state: false }],
  [LOAD, [0, 3, 0, 128], { type: 'light', isPWM: false, state: false }, { state: false }],
  [LOAD, [0, 3, 0, 128], { state: false }, { state: false }],
  [LOAD, [0, 3, 0x10], { circuitLocked: false }, { circuitLocked: true }],
  [LOAD, [0, 3, 0x30], { circuitLocked: true }, { circuitLocked: false }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 1, 0], { type: 'light', state: false }, { state: false }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 1, 0], { type: 'light', isPWM: false }, { state: true, overCurrent: false }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 0xfe, 2], { state: true }, { state: false, overCurrent: true }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 1, 3], {}, { state: true, overCurrent: false }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 1, 1], { type: 'fan' }, { state: true, overCurrent: true }],
  [LOAD_2, [0, 3, 0, 0, 0, 0, 1, 1], { type: 'fan', revPol: true, state: false }, { state: false }],
])('%s %j of an output %j', (DGN, data, circuit, after) => {
  const coach = withLoads('P8DcLoad', { 3: circuit })
  coach.receive(DGN, data)
  expect(coach.RootState.circuits.circuit3).toMatchObject(after)
})

test('an output with letters is that of the letters in a row', () => {
  const coach = withLoads('P8DcLoad', { '5a': {}, '5b': {}, '5d': {} })
  coach.receive(LOAD_2, [0, 5, 0, 0, 0, 0, 1, 0])
  const { circuit5a, circuit5b, circuit5d } = coach.RootState.circuits
  expect([circuit5a, circuit5b, circuit5d].map(({ state }) => state)).toEqual([true, true, undefined])
})

test.each<[type: string, owner: 'exteriorSvc' | 'tankSvc', operation: string]>([
  ['awning', 'exteriorSvc', 'P8AwningStatus'],
  ['slide', 'exteriorSvc', 'P8SlideStatus'],
  ['enhancedSafetySlide', 'exteriorSvc', 'P8SlideStatus'],
  ['machine', 'exteriorSvc', 'P8MachineStatus'],
  ['tankManagement', 'tankSvc', 'P8TankDumpStatus'],
])('an output that drives a %s to and fro tells its owner', (type, owner, operation) => {
  const coach = withLoads('P8DcLoad', {
    3: { refName: 'kitchenExtend', type, revPol: true },
    4: { refName: 'bathExtend', type },
  })
  const heard = vi.fn()
  Object.assign(coach[owner], { [operation]: heard })
  for (const bits of [1, 0, 2, 3]) coach.receive(LOAD, [0, 3, bits])
  coach.receive(LOAD, [0, 4, 1])
  const circuit = coach.RootState.circuits.kitchenExtend
  const motions = heard.mock.calls.map(([moved, data, up, down]) => [moved === circuit, data[2], up, down])
  expect(motions).toEqual([
    [true, 1, true, false],
    [true, 0, false, true],
    [true, 2, false, false],
    [true, 3, false, false],
  ])
})

test('an output that drives the lid of a fan switches its two circuits', () => {
  const fan = { type: 'fan', revPol: true }
  const coach = withLoads('P8DcLoad', { 3: { ...fan, refName: 'bathFanUp' }, 4: { ...fan, refName: 'bathFanDown' } })
  const { bathFanUp, bathFanDown } = coach.RootState.circuits
  const states = [1, 0, 3].map(bits => {
    coach.receive(LOAD, [0, 3, bits])
    return [bathFanUp.state, bathFanDown.state]
  })
  expect(states).toEqual([
    [true, false],
    [false, true],
    [false, false],
  ])
})

test('shades and climate indicators are read by their own services', () => {
  const coach = withLoads('P8DcLoad', { 3: { type: 'shades', shade: 'bunk' }, 4: { type: 'hvacIndicator' } })
  const shade = vi.spyOn(coach.shadeSvc, 'P8shadeModuleStatus')
  const indicator = vi.spyOn(coach.hvacSvc, 'processP8Indicators')
  const data = [0, 3, 1, 0, 0, 0, 1, 0]
  coach.receive(LOAD, data)
  coach.receive(LOAD_2, [0, 4, 1, 0, 0, 0, 1, 0])
  expect(shade.mock.calls).toEqual([['bunk', data]])
  expect(indicator.mock.calls).toEqual([[[0, 4, 1, 0, 0, 0, 1, 0], coach.RootState.circuits.circuit4]])
})

test.each(['awning', 'slide'])(
  'an output that drives a %s to and fro lights the way that it goes, and no other',
  type => {
    const ways = { awning: ['Ext', 'Ret'], slide: ['Extend', 'Retract'] }[type] ?? []
    const [out, back] = ways.map(way => ({ refName: `door${way}`, type, revPol: true }))
    const coach = withLoads('P8DcLoad', { '3a': out, '3b': back })
    coach.receive(LOAD, [0, 3, 0])
    coach.receive(LOAD_2, [0, 3, 0, 0, 0, 0, 1, 0])
    expect([out, back].map(({ refName }) => coach.RootState.circuits[refName]?.state)).toEqual([false, true])
  },
)
