/*
 * Asks the power service questions about the state of a coach: whether a control must rest,
 * whether there is mains power, which kind of coach it is and what the electric elements do. The
 * answers are drawn from circuit states, the active source and the generator text, which the tests
 * set directly instead of sending frames. The last test goes one step further and looks at the
 * frames sent for the block heater.
 */
import { expect, test } from 'vitest'
import type { Disabled } from '../../../app/devices/power/powerQueries'
import type { Services } from '../../../app/services'
import { aCoach } from '../../coach'

/** A coach with these circuits, each by its refName. */
function aCoachWith(circuits: Record<string, object>, document = {}) {
  // Numbers the circuits from 1 in the order given. A document with circuits of its own would
  // replace these, since it is spread last.
  const section = Object.entries(circuits).map(([refName, circuit], i) => [i + 1, { refName, ...circuit }])
  return aCoach({ circuits: { acLoad: { circuits: Object.fromEntries(section) } }, ...document })
}

const front = { Hvac: { front: { refName: 'front', zone: 0 } } }
const cools = { frontAC: { state: true } }
const onShore = { active: 'shore', genText: 'Off' }
const inverting = { active: 'inverter', genText: 'Off' }

// All conditions must hold before a control rests: on shore power acOn is met but shoreOn false is
// not, so it stays usable. With defaultDisable one met condition is enough, and it rests even when
// none is met. A shed air conditioner counts as running, a second one does not count for the
// first. Values are compared strictly, so true does not equal 1.
test.each<[string, Record<string, object>, object, Disabled, boolean]>([
  ['an air conditioner runs', cools, {}, { conditions: { ac: true } }, true],
  ['it is shed', { frontAC: { shed: true } }, {}, { conditions: { ac: true } }, true],
  ['only the second one runs', { frontAC: {}, frontAC2: { state: true } }, {}, { conditions: { ac: true } }, false],
  ['the generator runs', {}, { genText: 'Running' }, { disableConditions: { generator: true } }, true],
  ['a circuit has the value', { mode: { state: 1 } }, {}, { conditions: { mode: 1 } }, true],
  ['it has another one', { mode: { state: true } }, {}, { conditions: { mode: 1 } }, false],
  ['not all values disable', cools, onShore, { conditions: { acOn: true, shoreOn: false } }, false],
  ['all of them do', cools, inverting, { conditions: { acOn: true, shoreOn: false } }, true],
  ['one is enough', cools, onShore, { conditions: { acOn: true, shoreOn: false }, defaultDisable: true }, true],
  ['no condition is met', {}, inverting, { conditions: { acOn: true }, defaultDisable: true }, true],
  ['nothing is configured', {}, inverting, {}, false],
])('when %s, it rests: %s %j %j %s', (_, circuits, acPower, record, expected) => {
  const { powerSvc } = aCoachWith(circuits, front)
  powerSvc.power = { acPower }
  expect(powerSvc.disableStatus(record)).toBe(expected)
})

// A missing acPower counts as having power. A running generator is enough even while the inverter
// is still named as the source.
test.each([
  [undefined, true],
  [inverting, false],
  [{ ...inverting, genText: 'Running' }, true],
  [onShore, true],
])('with %j the coach has power: %s', (acPower, expected) => {
  const { powerSvc } = aCoachWith({})
  powerSvc.power = { acPower }
  expect(powerSvc.powerStatus()).toBe(expected)
})

// The make is matched without regard to case and may have more words after it, but the version
// must be there. A custom coach is left out even if make and version fit.
test.each([
  [{ make: 'PELLADO XTE', ver: 'V5' }, undefined, true],
  [{ make: 'Pellado', ver: 'V6' }, undefined, false],
  [{ make: 'Pellado', ver: 'V5' }, 'CSTM: 61457', false],
  [{ make: 'Pellado' }, undefined, false],
])('%j %s is one of the older diesels: %s', (coach, customCoach, expected) => {
  const { RootState, powerSvc } = aCoachWith({})
  Object.assign(RootState, { coach, customCoach })
  expect(powerSvc.brekDiesel()).toBe(expected)
})

const [on, off, shed] = [{ state: true }, { state: false }, { state: false, shed: true }]

// High means that both elements are on. A shed element is named by its level, unless the other one
// is hidden and there is no level to tell. The override removes the shed text altogether.
test.each([
  ['Low', on, off, false],
  ['High', on, on, false],
  ['Off', off, off, false],
  ['Low-Shed', shed, off, false],
  ['High-Shed', off, shed, false],
  ['', shed, off, true],
  ['Shed', shed, { hide: true }, false],
])('the electric elements say "%s" for %j and %j', (text, electricStatusLow, electricStatusHigh, emsOverride) => {
  const { powerSvc } = aCoachWith({ electricStatusLow, electricStatusHigh })
  powerSvc.emsOverride = emsOverride
  expect(powerSvc.electricHighLowStateShed()).toBe(text)
})

/**
 * Presses the button once and hands back the coach's list of frames. The parameter hides the
 * function's own name inside.
 */
const sent = ({ hvacPaneCtrl, sent }: Services & { sent: string[] }) => {
  hvacPaneCtrl.blockHeat()
  return sent
}

// The button toggles: 0xC8 = 200 switches the heater on, 00 switches it off if it was on. While an
// air conditioner runs, nothing is sent.
test('the block heater leaves the air conditioners their power', () => {
  const blockHeaterStatus = { circuit: 7, messagePGN: '0x19FFBE00' }
  const document = { ...front, blockHeater: { enabled: true } }
  expect(sent(aCoachWith({ blockHeaterStatus }, document))).toEqual(['19FFBE00 01 FF C8 C0 00 00 00 00'])
  expect(sent(aCoachWith({ blockHeaterStatus: { ...blockHeaterStatus, ...on } }, document))).toEqual([
    '19FFBE00 01 FF 00 C0 00 00 00 00',
  ])
  expect(sent(aCoachWith({ blockHeaterStatus, ...cools }, document))).toEqual([])
})
