/*
 * Checks what a press on a heat source sends, given the state of the source and of the circuits
 * that report for it. A press moves one step through the source's modes and sends the command
 * configured for that step, or a built-in frame where there is none. The last test goes through
 * two presses in a row while old reports still come in.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'
import { anAquaHot } from './anAquaHot'

const listFor = (step: string) => [`can,0x19FEDB00,${step}`]
const modes = { lowOn: listFor('0x11'), highOn: listFor('0x12'), autoOn: listFor('0x13'), off: listFor('0x10') }
const onOff = { on: listFor('0x01'), off: listFor('0x00') }
const stages = { lowOn: listFor('0x11'), highOn: listFor('0x12'), off: listFor('0x10') }

/** The first byte that a press sends: what its step is configured with. */
const [ON, OFF, LOW, HIGH, AUTO, NONE] = ['01', '00', '11', '12', '13', '10']

function pressed(source: { refName: string }, statuses: Record<string, object> = {}) {
  // The statuses become loads 10, 11 and so on in a section of their own, beside the source, which
  // is circuit 33.
  const others = Object.entries(statuses).map(([refName, status], i) => [i + 10, { refName, type: 'load', ...status }])
  const { hvacSvc, RootState, sent } = aCoach({
    circuits: {
      dcLoad: { circuits: { 33: { type: 'fuelSource', messagePGN: '0x19FEDB00', ...source } } },
      dcDim: { circuits: Object.fromEntries(others) },
    },
  })
  hvacSvc.activateFuelSource(source.refName)
  return { sent, circuits: RootState.circuits }
}

// A source with modes goes from off to low, high, auto and off again; with stages it skips auto.
// An electric source takes its state from the status circuits if there are any. An element that is
// shed counts as on, so the press switches it off.
test.each([
  ['gas', { canMessages: onOff }, {}, ON],
  ['gas', { canMessages: onOff, state: true }, {}, OFF],
  ['diesel', { canMessages: modes }, {}, LOW],
  ['diesel', { canMessages: modes, state: true, lowState: true }, {}, HIGH],
  ['diesel', { canMessages: modes, state: true, highState: true }, {}, AUTO],
  ['diesel', { canMessages: modes, state: true, autoState: true }, {}, NONE],
  ['electric', { canMessages: modes, state: true, lowState: true }, { electricStatus: {} }, HIGH],
  ['electric', { canMessages: onOff }, { electricStatus: {} }, ON],
  ['electric', { canMessages: onOff }, { electricStatus: { shed: true } }, OFF],
  ['electric', { canMessages: stages }, { electricStatusLow: {}, electricStatusHigh: {} }, LOW],
  ['electric', { canMessages: stages }, { electricStatusLow: { state: true }, electricStatusHigh: {} }, HIGH],
  [
    'electric',
    { canMessages: stages },
    { electricStatusLow: { state: true }, electricStatusHigh: { shed: true } },
    NONE,
  ],
  ['electric', { canMessages: onOff, state: true }, {}, OFF],
])('a press on %s %j beside %j goes one step on', (refName, source, statuses, step) => {
  // Looks only at the start of the first frame, since its first data byte already tells which step
  // was taken.
  expect(pressed({ refName, ...source }, statuses).sent[0]).toMatch(`19FEDB00 ${step}`)
})

// The built-in frame starts with the number of the circuit, 33 or 0x21. Its third byte is C8 to
// switch on and 00 to switch off, and the fourth tells the low element (90) from the high one
// (A0). The diesel source has commands, but it is on without a mode, so none of them fits.
test.each([
  // It runs in none of its modes.
  ['diesel', { canMessages: modes, state: true }, {}, '21 FF C8 05 FF 00 FF FF'],
  ['electric', {}, { electricStatus: {} }, '21 FF C8 C0 00 00 00 00'],
  ['electric', {}, { electricStatus: { shed: true } }, '21 FF 00 C0 00 00 00 00'],
  ['electric', { state: true }, {}, '21 FF 00 C0 00 00 00 00'],
  ['electric', {}, { electricStatusLow: {}, electricStatusHigh: {} }, '21 FF C8 90 00 00 00 00'],
  ['electric', {}, { electricStatusLow: { state: true }, electricStatusHigh: {} }, '21 FF C8 A0 00 00 00 00'],
])('%s %j without a command for the step, beside %j, is sent %s', (refName, source, statuses, frame) => {
  expect(pressed({ refName, ...source }, statuses).sent).toEqual([`19FEDB00 ${frame}`])
})

test('an electric element that is switched off is no longer shown as shed', () => {
  const { circuits } = pressed({ refName: 'electric' }, { electricStatus: { shed: true } })
  expect(circuits.electricStatus).toMatchObject({ state: false, shed: false })
})

test('a source with a fault is left alone, unless it can be switched all the same', () => {
  // The fault is an expression that is evaluated; this one is true whatever the coach reports.
  const faulty = { refName: 'gas', canMessages: onOff, fault: '1 === 1' }
  expect(pressed(faulty).sent).toEqual([])
  // The cast is there for the type check, which would refuse the additional property in a literal.
  expect(pressed({ ...faulty, messageWhileFault: true } as typeof faulty).sent).toHaveLength(1)
})

test.each([
  ['diesel', { diesel: { canMessages: onOff } }],
  ['electric', { electric: { canMessages: onOff } }],
  ['electric', { electric: { canMessages: onOff }, electricStatus: {} }],
  ['block heater', { blockHeaterStatus: { onMessage: onOff.on, offMessage: onOff.off } }],
])('a quick second touch on the key of %s undoes the first, whatever is still reported', (key, circuits) => {
  const { hvacPaneCtrl, hvacSvc, receive, sent } = anAquaHot(circuits)
  // Both rounds make the same press. After each come reports that know nothing of it and still say
  // off. If they overwrote the state that the first press set, the second press would send 01
  // again instead of 00.
  for (const _ of [ON, OFF]) {
    if (key === 'block heater') hvacPaneCtrl.blockHeat()
    else hvacSvc.activateFuelSource(key)
    for (const load of [1, 2]) receive('1FFBD', [load, 0xff, 0])
    receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
  }
  // Characters 9 and 10 are the first data byte, right after the eight digits of the identifier
  // and a space.
  expect(sent.map(frame => frame.slice(9, 11))).toEqual([ON, OFF])
})
