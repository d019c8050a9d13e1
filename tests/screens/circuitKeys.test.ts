/*
 * Checks what the keys of the home screen send for each step of a touch, and when a warning comes
 * first. withCircuit builds a coach whose commands carry the number of their action, so the frames
 * that were sent can be read back as action names. Touch events go in through HomeCtrl, while the
 * tests set the circuit's state by hand to play its answer. The last table leaves touches aside
 * and checks how the electric key of a heater looks.
 */
import { expect, test, vi } from 'vitest'
import { type CircuitEvent, circuitTouch } from '../../app/core/gestures'
import type { Circuit } from '../../common/circuit'
import { aCoach } from '../coach'
import { touchKey } from '../finger'

const command = (byte: number) => [`can,0x19FEDB00,0x0${byte},0xFF,0xC8,0x05,0xFF,0x00,0xFF,0xFF`]
/**
 * The order gives the numbers: press is 1 and off is 6, and sent() counts back the same way.
 */
const actions = ['press', 'hold', 'holdRelease', 'pressRelease', 'on', 'off']

/** A coach with a circuit whose actions have the commands 1 to 6; `touch` tells what of them was sent. */
function withCircuit(fields: object) {
  const commands = Object.fromEntries(actions.map((action, i) => [action, command(i + 1)]))
  // The fields of a test are spread after the commands, so { on: undefined } takes a command away.
  const circuits = {
    1: { refName: 'flush', type: 'status', ...commands, ...fields },
    2: { refName: 'grayValve', type: 'status', name: 'Gray Open Valve Open' },
    3: { refName: 'blackValve', type: 'status', name: 'Black Close' },
  }
  const coach = aCoach({ circuits: { dcDim: { circuits } } })
  // splice(0) empties the list, so each call reports just what came since the last one. The second
  // part of a frame holds the number: 02 becomes index 1, which is hold.
  const sent = () => coach.sent.splice(0).map(frame => actions[Number(frame.split(' ')[1]) - 1])
  const touch = (...events: CircuitEvent[]) => {
    for (const event of events) coach.HomeCtrl.addWarning('flush', event)
    return sent()
  }
  return { coach, flush: coach.RootState.circuits.flush, touch, sent }
}

test('a key sends what its circuit has for each step of the touch', () => {
  const { coach, touch } = withCircuit({})
  const steps: CircuitEvent[] = ['press', 'hold', 'holdRelease', 'pressRelease']
  expect(touch(...steps)).toEqual(steps)
  coach.HomeCtrl.addWarning('missing', 'press')
  expect(coach.sent).toEqual([])
})

test('a key that goes by the state switches once, even if the circuit answers before the finger leaves', () => {
  const { flush, touch } = withCircuit({ onAndOff: true })
  expect(touch('press')).toEqual(['on'])
  // The circuit answers while the finger is still down. Going by the new state at the hold would
  // send off and undo the switch; the next press may do so.
  flush.state = true
  expect(touch('hold', 'holdRelease')).toEqual([])
  expect(touch('press', 'pressRelease')).toEqual(['off'])
  flush.state = false
  // Where holds are short, the first one comes before the press.
  expect(touch('hold', 'press')).toEqual(['on'])
})

// Without an on command the heater gets the plain press and release. With one, the release sends
// on or off, whichever the state calls for.
test.each([
  [{ on: undefined }, ['press', 'pressRelease', 'press', 'pressRelease']],
  [{}, ['press', 'on', 'press', 'off']],
])('the tank heater, whichever name it has', (fields, expected) => {
  const { coach, sent } = withCircuit({ refName: 'tankHeat', ...fields })
  const heater = coach.RootState.circuits.tankHeat
  for (const state of [false, true]) {
    heater.state = state
    for (const event of ['press', 'pressRelease'] as const) coach.HomeCtrl.tankHeatToggle(event)
  }
  expect(sent()).toEqual(expected)
})

test('the tank heater is left alone by a touch that was cut short', () => {
  const { coach, sent } = withCircuit({ refName: 'tankHeat' })
  const key = circuitTouch({}, event => coach.HomeCtrl.tankHeatToggle(event))
  // The two touches differ only in how they end, and together they send what a single lifted one
  // does.
  for (const end of ['cancel', 'lift'] as const) {
    const held = touchKey(coach, key)
    vi.advanceTimersByTime(300)
    held[end]()
  }
  expect(sent()).toEqual(['press', 'on'])
})

// With no condition of its own, a circuit is warned of while it is off; a warningCondition takes
// the place of that rule.
test.each([
  ['off', { state: false }, true],
  ['on', { state: true }, false],
  ['on, in a coach where that matters', { state: true, warningCondition: '$rootScope.hasGenerator == false' }, true],
  ['off, in a coach where that is harmless', { state: false, warningCondition: '$rootScope.hasGenerator' }, false],
])('the warning of a circuit that is %s', (_, fields, isWarned) => {
  const { coach, flush, touch } = withCircuit({ setWarning: true, ...fields })
  expect(touch('press')).toEqual(isWarned ? [] : ['press'])
  expect(coach.navSvc.currentScreen).toBe(isWarned ? 'warning' : 'home')
  expect(coach.backendSvc.currentWarning).toBe(isWarned ? flush : undefined)
  // The state flips between press and release, yet the release must follow what was decided at the
  // press: nothing after a warning, the normal command otherwise.
  flush.state = !flush.state
  expect(touch('pressRelease')).toEqual(isWarned ? [] : ['pressRelease'])
})

test('a confirmed command is sent once, however long the finger stays', () => {
  const { coach, sent, touch } = withCircuit({ setWarning: true })
  touch('press', 'pressRelease')
  // touch() has emptied the list, so sent() shows what the confirmations caused: one command,
  // although there were two of them.
  coach.HomeCtrl.confirmWarning()
  coach.HomeCtrl.confirmWarning()
  expect(sent()).toEqual(['holdRelease'])
  expect(coach.navSvc.currentScreen).toBe('home')
})

test('the warning names the valves that must be open', () => {
  const { flush, touch } = withCircuit({ circuitsToCheck: ['grayValve', 'missing', 'blackValve'] })
  touch('hold', 'holdRelease')
  expect(flush.conditionalMsg).toBeUndefined()
  // The message is built at the press, not by the hold steps before it. Only the first Open is cut
  // from "Gray Open Valve Open", Close is cut from "Black Close", and the unknown circuit is
  // passed over.
  touch('press')
  expect(flush.conditionalMsg).toBe(
    '<br>Make sure following tank valves are OPEN: <br><b>Gray Valve Open</b><br><b>Black</b><br>',
  )
})

const plain = { flashit: false, activeBttn: false, hvacYellow: false }

// A fault outweighs a running and a shed element, and yellow replaces the active look when one
// element runs while the other is shed.
test.each<[string, Record<string, Partial<Circuit>>, boolean, object]>([
  ['a fault', { electric: { fault: 'true' }, Low: { state: true }, High: { shed: true } }, true, { flashit: true }],
  ['nothing running', { electric: {} }, true, {}],
  ['one element running', { electric: {}, Low: { state: true } }, false, { activeBttn: true }],
  [
    'one running and one shed',
    { electricStatus: {}, Low: { state: true }, High: { shed: true } },
    false,
    { hvacYellow: true },
  ],
  ['one running, where nothing is shed', { electricStatus: {}, High: { state: true } }, true, { activeBttn: true }],
])('the electric key of a heater with %s', (_, { Low, High, ...circuits }, emsOverride, look) => {
  const { HomeCtrl, RootState, powerSvc } = aCoach()
  // Low and High stand for the two status circuits, which exist in each case, if need be without a
  // state.
  const given = { electric: {}, ...circuits, electricStatusLow: { ...Low }, electricStatusHigh: { ...High } }
  for (const [refName, fields] of Object.entries(given)) RootState.circuits[refName] = { refName, ...fields }
  powerSvc.emsOverride = emsOverride
  expect(HomeCtrl.dualAHElectric()).toEqual({ ...plain, ...look })
})
