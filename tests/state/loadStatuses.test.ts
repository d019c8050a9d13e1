/*
 * Sends load status frames for the circuits of one configuration section and checks the states,
 * rule results and colours that follow. withLoads puts the circuits into the section by number;
 * the first data byte of a frame picks the circuit and the third carries its level or command.
 */
import { expect, test } from 'vitest'
import { withLoads } from './withLoads'

// Circuits 3a and 3c both follow number 3, while 33a and 4 do not. In dcLoad 200 is on and 199 is
// off. In dcLoad2 an hvacIndicator goes on at 1 and off at 3 and keeps its state at 2; a circuit
// without that type ignores 1.
test.each<[section: string, DGN: string, data: number[], circuits: Record<string, object>, states: unknown[]]>([
  ['dcDim', '1FEDA', [3, 0, 1], { 3: {}, 4: { state: true } }, [true, true]],
  ['dcDim', '1FEDA', [3, 0, 0], { 3: { state: true } }, [false]],
  ['dcDim', '1FEDA', [3, 0, 200], { '3a': {}, '3c': {}, '33a': {} }, [true, true, undefined]],
  ['dcDim1', '1FEBB', [3, 0, 200], { '3a': {}, '3b': {} }, [true, true]],
  ['dcDim1', '1FEBB', [3, 0, 0], { 3: { invertState: true } }, [true]],
  ['dcLoad', '1FFBD', [3, 0, 200], { 3: {} }, [true]],
  ['dcLoad', '1FFBD', [3, 0, 199], { 3: { state: true } }, [false]],
  ['dcLoad2', '1FFB9', [3, 0, 1], { 3: { type: 'hvacIndicator' } }, [true]],
  ['dcLoad2', '1FFB9', [3, 0, 2], { 3: { type: 'hvacIndicator', state: 'as before' } }, ['as before']],
  ['dcLoad2', '1FFB9', [3, 0, 3], { 3: { type: 'hvacIndicator', state: true } }, [false]],
  ['dcLoad2', '1FFB9', [3, 0, 1], { 3: {} }, [undefined]],
])('%s: %s %j', (section, DGN, data, circuits, states) => {
  const coach = withLoads(section, circuits)
  coach.receive(DGN, data)
  expect(Object.keys(circuits).map(key => coach.RootState.circuits[`circuit${key}`].state)).toEqual(states)
})

test('a dimmer applies its rule, and a rule that cannot be read leaves it its state', () => {
  // _key names the field that the rule writes, so circuit1 gets hide false. The rule in a list and
  // the one with a broken expression write nothing, yet all three circuits still switch on at 200.
  const rule = { conditional: '$rootScope.appState::shown', shown: false, _key: 'hide' }
  const coach = withLoads('dcDim', {
    1: { condition: rule },
    2: { condition: [rule] },
    3: { condition: { ...rule, conditional: 'nonsense(' } },
  })
  for (const number of [1, 2, 3]) coach.receive('1FEDA', [number, 0, 200])
  const { circuit1, circuit2, circuit3 } = coach.RootState.circuits
  expect([circuit1, circuit2, circuit3].map(({ hide, state }) => [hide, state])).toEqual([
    [false, true],
    [undefined, true],
    [undefined, true],
  ])
})

// An indicator may colour itself or the circuit it is named after: dieselIndicator colours diesel.
// diesel no longer colours itself once dmBurnerIndicator is there, and electricIndicator without
// its circuit colours nothing.
test.each<[refName: string, others: string[], coloured: string | undefined]>([
  ['burner', [], 'burner'],
  ['diesel', [], 'diesel'],
  ['diesel', ['dmBurnerIndicator'], undefined],
  ['dieselIndicator', ['diesel', 'electric'], 'diesel'],
  ['electricIndicator', ['diesel', 'electric'], 'electric'],
  ['electricIndicator', [], undefined],
])('the heat indicator %s beside %j colours %s', (refName, others, coloured) => {
  const indicator = { refName, type: 'AHActiveIndicator', AHActive: false }
  const coach = withLoads('dcDim', {
    1: indicator,
    ...Object.fromEntries(others.map((refName, i) => [i + 2, { refName }])),
  })
  for (const [level, color] of [
    [200, 'rgba(0,255,0,1)'],
    [0, 'rgba(0,0,0,1)'],
  ]) {
    coach.receive('1FEDA', [1, 0, Number(level)])
    // Every coloured circuit is collected, so a colour on the wrong one fails too.
    const colours = Object.values(coach.RootState.circuits).filter(circuit => circuit.color)
    expect(colours.map(circuit => [circuit.refName, circuit.color])).toEqual(coloured ? [[coloured, color]] : [])
  }
})

test('a heat indicator that is never active stays dark', () => {
  // Without an AHActive field, even level 200 gives the black that others have at 0.
  const coach = withLoads('dcDim', { 1: { refName: 'burner', type: 'AHActiveIndicator' } })
  for (const level of [200, 200]) coach.receive('1FEDA', [1, 0, level])
  expect(coach.RootState.circuits.burner.color).toBe('rgba(0,0,0,1)')
})
