/*
 * Sends status frames to a coach and checks what its indicators make of them. A frame carries the
 * number of an indicator and then its value; the coach turns this into the state of the
 * indicator's circuit and hands it on to other circuits, service fields, messages, coloured dots
 * or slide buttons. Most tests build the coach with withIndicators, send frames through receive
 * and read the outcome at once, so the order of the frames matters where a later one must change,
 * or must not change, what an earlier one set. The last two tests use other sources: fixed numbers
 * without a table, and status variables.
 */
import { expect, test, vi } from 'vitest'
import type { Circuit } from '../../common/circuit'
import { aCoach, type Coach } from '../coach'

/** A coach with indicators by number, told by FFB8 frames, and with other circuits. */
function withIndicators(indicators: Record<number, object>, { section = {}, others = {}, ...document } = {}) {
  // The options that are left over, such as messageCenter, go into the document beside the
  // circuits. The fields of section, such as statusPGN, apply to all the indicators together.
  return aCoach({
    ...document,
    circuits: { dummyPGN: { ...section, circuits: indicators }, dcDim: { circuits: others } },
  })
}

// The on and off lists count only where statusPGN is 0x19FFB800: 4 is then on for the list [4],
// but off in the last row, which has another statusPGN. A value in both lists is off, as 1 is in
// the row with [1, 5] and [1], and 1 in neither list is on.
test.each<[why: string, indicator: object, value: number, section: object, state: unknown]>([
  ['off', {}, 0, {}, false],
  ['on', {}, 2, {}, true],
  ['anything else', {}, 3, {}, false],
  ['quiet time at the shore sensor', { refName: 'shoreSense', watchDummy: true }, 6, {}, 6],
  ['nonsense at the shore sensor', { refName: 'shoreSense', watchDummy: true }, 9, {}, false],
  ['a jack between up and down', { refName: 'jackStatus' }, 2, {}, null],
  ['a digital input on', { on: [4], off: [5] }, 4, { statusPGN: '0x19FFB800' }, true],
  ['a digital input off', { on: [1, 5], off: [1] }, 1, { statusPGN: '0x19FFB800' }, false],
  ['a value that a digital input does not know', { on: [4], off: [5] }, 1, { statusPGN: '0x19FFB800' }, true],
  ['values of inputs in a coach without', { on: [4], off: [5] }, 4, { statusPGN: '0x19FBDA00' }, false],
])('an indicator tells %s', (_, indicator, value, section, state) => {
  // The row's fields come after the default name, so a row can rename the indicator. That is why
  // the circuit's name is then read back by number 7.
  const { RootState, dgnSvc, evalSvc, receive } = withIndicators({ 7: { refName: 'lamp', ...indicator } }, { section })
  receive('1FFB8', [7, value])
  const { refName } = dgnSvc.circuits.dmPGN[7] as Circuit
  expect(RootState.circuits[refName]?.state).toBe(state)
  // The state may be 6 or null, but the expression with the indicator's own name gives a boolean
  // in every row.
  expect(typeof evalSvc.eval(`$rootScope.${refName}`)).toBe('boolean')
})

test('an indicator hands its value on to circuits and whatever else its paths lead to', () => {
  const { RootState, receive } = withIndicators(
    {
      7: { refName: 'door', system: ['lamp', 'lamp.parts', 'absent'], targetStatus: 'isOpen' },
      8: { refName: 'pumpFault', system: 'lamp', targetFault: true, warningOn: 2, warningOff: 0 },
    },
    { others: { 3: { refName: 'lamp', parts: {} } } },
  )
  const { lamp } = RootState.circuits
  // The value 3 reaches both lamp and lamp.parts as isOpen true, and the path 'absent', which
  // leads to no circuit, does not stop the others.
  receive('1FFB8', [7, 3])
  // 1 is neither the warningOn of this indicator, 2, nor its warningOff, 0, so lamp has no fault
  // yet.
  receive('1FFB8', [8, 1])
  expect(lamp).toMatchObject({ isOpen: true, parts: { isOpen: true }, fault: false })
  // The same indicators also listen to 1FBDA frames, and here 2 matches warningOn, so the fault is
  // raised.
  receive('1FBDA', [8, 2])
  receive('1FFB8', [7, 0])
  // These say nothing.
  for (const number of [7, 8]) receive('1FFB8', [number])
  expect(lamp).toMatchObject({ isOpen: false, fault: true })
})

// These indicators end in a field that belongs to their name, and some take other values as
// active: genFaultStatus with active 2 is false at 1 and true at 2. The last two names are ones
// that plain objects inherit, so a lookup by name must neither find nor change anything through
// them.
test.each<[refName: string, fields: object, value: number, read: (coach: Coach) => unknown, expected: unknown]>([
  ['genFaultStatus', { active: 2 }, 1, ({ powerSvc }) => powerSvc.genFaultStatus, false],
  ['genFaultStatus', { active: 2 }, 2, ({ powerSvc }) => powerSvc.genFaultStatus, true],
  ['inverterFaultStatus', {}, 2, ({ powerSvc }) => powerSvc.inverterFaultStatus, true],
  ['dmAquahotStatus', {}, 1, ({ RootState }) => RootState.aquaHotPowerStatus, false],
  ['dmWaterHtrStatus', { warningOn: 0, warningOff: 1 }, 0, ({ RootState }) => RootState.waterHeaterFault, true],
  ['dmBurnerIndicator', {}, 3, ({ RootState }) => RootState.circuits.diesel?.color, 'rgba(166,16,2,1)'],
  ['awningTiltLeft', {}, 1, ({ exteriorSvc }) => exteriorSvc.awningTiltLeft, true],
  ['constructor', {}, 1, ({ RootState }) => RootState.named.constructor, undefined],
  ['__proto__', { system: 'diesel' }, 1, ({ RootState }) => RootState.circuits.diesel?.state, undefined],
])('the indicator %s %j at %i', (refName, fields, value, read, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const coach = withIndicators({ 7: { refName, ...fields } }, { others: { 3: { refName: 'diesel' } } })
  coach.receive('1FFB8', [7, value])
  expect(read(coach)).toBe(expected)
})

test('an indicator raises the message of the configuration that depends on it', () => {
  const full = { warning: { title: 'Grey tank full', show: '$rootScope.circuits.greyFull.state' } }
  const { messageCenterSvc, receive } = withIndicators({ 7: { refName: 'greyFull', processWarning: ['full'] } }, {
    messageCenter: { present: true, additionalMessages: { full } },
  } as object)
  // On first and then off, with the count read right after each frame, since the message has to go
  // as well as come.
  const counts = [1, 0].map(value => {
    receive('1FFB8', [7, value])
    return messageCenterSvc.errorCount
  })
  expect(counts).toEqual([1, 0])
})

test('an indicator also has the messages looked at that it does not list', () => {
  const messages = {
    full: { warning: { show: '$rootScope.circuits.greyFull.state' } },
    pump: { caution: { show: '$rootScope.circuits.greyFull.state' } },
  }
  const { messageCenterSvc, receive } = withIndicators({ 7: { refName: 'greyFull', processWarning: ['full'] } }, {
    messageCenter: { present: true, additionalMessages: messages },
  } as object)
  receive('1FFB8', [7, 1])
  // Both messages depend on greyFull but only full is listed, so a count of 1 would mean that pump
  // was passed over.
  expect(messageCenterSvc.errorCount).toBe(2)
})

test('the dot of a utility has the colour of the indicator that it names, or that has its name', () => {
  const utility = (refName: string, secondaryIndicator: string) => ({
    refName: `${refName}Toggle`,
    type: 'homeUtilities',
    secondaryIndicator,
  })
  // pumpToggle finds its indicator through secondaryIndicator. heaterToggle names one that does
  // not exist and finds number 8 because the names agree without "Toggle".
  const { dgnSvc, receive } = withIndicators(
    { 7: { refName: 'pumpLamp' }, 8: { refName: 'heater', type: 'homeUtilityIndicator' } },
    { others: { 3: utility('pump', 'pumpLamp'), 4: utility('heater', 'anything') } },
  )
  const [GREEN, YELLOW] = ['rgba(65,150,57,1)', 'rgba(236,255,78,1)']
  // Different values for the two indicators show that the dots do not share a colour: 1 gives
  // green and 2 gives yellow.
  receive('1FFB8', [7, 1])
  receive('1FFB8', [8, 2])
  const colors = Object.values(dgnSvc.homeScreenUtilities).map(({ secondaryIndicator }) => secondaryIndicator)
  expect(colors).toEqual([expect.objectContaining({ color: GREEN }), expect.objectContaining({ color: YELLOW })])
})

test('buttons of slides learn whether the bed is up, and an indicator without slides is a finding, once', () => {
  const slide = { refName: 'bedSlideRetract', type: 'slide', dmBedRaisedStatus: false }
  const { SocketSvc, dgnSvc, receive } = withIndicators(
    { 7: { refName: 'dmBedRaisedStatus', system: ['bedSlide'] }, 8: { refName: 'dmBedSlideExtendStatus' } },
    { others: { 3: slide } },
  )
  receive('1FFB8', [7, 1])
  expect(dgnSvc.slides[0].buttons.bedSlideRetract.dmBedRaisedStatus).toBe(true)
  // Building the coach may already have left findings, so only those after this point are
  // compared. Two frames then have to leave a single one.
  const found = SocketSvc.compiledErrors.length
  for (const value of [1, 0]) receive('1FFB8', [8, value])
  expect(SocketSvc.compiledErrors.slice(found)).toEqual([
    expect.objectContaining({ error: 'No system defined in option object', score: 30 }),
  ])
})

// The meaning of the value turns round with the version: 0 is the fault in V3, while 1 is the
// fault in V2.
test.each([
  ['V3', 0, true],
  ['V3', 1, false],
  ['V2', 1, true],
])('in a coach %s without a table of indicators %i is a fault of the water heater: %s', (ver, value, fault) => {
  const { RootState, receive } = aCoach({ coach: { ver } })
  // Nothing is configured here, so the numbers themselves decide: 252 reaches waterHeaterFault and
  // 251 reaches ignitionSwitchStatus.
  receive('1FFB8', [252, value])
  receive('1FFB8', [251, 1])
  // It is no value.
  receive('1FFB8', [251, 255])
  expect([RootState.waterHeaterFault, RootState.ignitionSwitchStatus]).toEqual([fault, true])
})

test('the circuit of a status variable stays on, its targets follow it and their keys', () => {
  const { RootState, powerSvc, receive } = aCoach({
    circuits: {
      agsStatus: { circuits: { 9: { refName: 'pumpStatus', type: 'status', system: ['pump'] } } },
      dcDim: { circuits: { 3: { refName: 'pump', on: ['can,0x19FFBE00,01'], off: ['can,0x19FFBE00,02'] } } },
    },
  })
  // The third byte is the value. After 0 the pump is off, while pumpStatus itself is still on.
  const states = [1, 0].map(value => {
    receive('15FCE', [9, 0, value])
    return [RootState.circuits.pumpStatus?.state, RootState.circuits.pump?.state]
  })
  expect(states).toEqual([
    [true, true],
    [true, false],
  ])
  // The last frame left the pump off, so the true below comes from this touch, and the 0 that
  // follows must not undo it.
  powerSvc.powerUtilityTouchEvent(RootState.circuits.pump, 'pressRelease')
  // It may have been sent before the touch.
  receive('15FCE', [9, 0, 0])
  expect(RootState.circuits.pump.state).toBe(true)
})
