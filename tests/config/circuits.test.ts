/*
 * Builds coaches from small hand-written configurations and compares the records that the services
 * hold once loading is done. withOutputs puts circuits into a dcDim section beside an acLoad one
 * and hands them to aCoach, which returns the services to look into. The same circuit is looked up
 * by refName in RootState.circuits, by number in dgnSvc.circuits and in the service for its type,
 * so that places which disagree show up. Faults in a configuration are expected as entries of
 * SocketSvc.compiledErrors instead of exceptions.
 */
import { describe, expect, test } from 'vitest'
import type { CoachConfig } from '../../app/config/CoachConfig'
import defaultConfig from '../../app/json/config.json'
import type { Circuit } from '../../common/circuit'
import { aCoach, type ConfigPart } from '../coach'

/**
 * The tests spread this record and override single fields. It has no number of its own, because a
 * circuit takes that from its key in the section.
 */
const light = { refName: 'ceiling', name: 'Ceiling', type: 'light', room: 'front', location: 'interior' }

/** A coach with these circuits on its dimmer outputs. */
const withOutputs = (circuits: object, more: ConfigPart['circuits'] = {}) =>
  aCoach({ circuits: { acLoad: { circuits: {} }, dcDim: { circuits }, ...more } })

// toBe compares identity, so an equal copy would fail: a change made through one service has to be
// seen by the others.
test('the registry, the tables by number and the sections share one record of each circuit', () => {
  const { RootState, backendSvc, dgnSvc, lightSvc } = withOutputs({ 3: light })
  const circuit = RootState.circuits.ceiling
  // Key 3 became the number 3. The fields lightName, overCurrent and value are not in the
  // configuration, so loading has to add them, lightName from name.
  expect(circuit).toMatchObject({ circuit: 3, overCurrent: false, lightName: 'Ceiling', value: 100 })
  expect(dgnSvc.circuits.dcDim[3]).toBe(circuit)
  expect(backendSvc.circuits.dcDim.circuits[3]).toBe(circuit)
  expect(lightSvc.lights.ceiling).toBe(circuit)
  expect(lightSvc.lightCircuits).toEqual([3])
})

// Keys 12 and '12a' mean the same output. The table leads to the sconce under both keys, while the
// ceiling light stays in the registry under its refName and still knows its number 12.
test('a letter circuit stands for its output, and the plain one keeps its name', () => {
  const { RootState, dgnSvc } = withOutputs({ 12: light, '12a': { ...light, refName: 'sconce' } })
  expect(dgnSvc.circuits.dcDim[12]).toBe(RootState.circuits.sconce)
  expect(dgnSvc.circuits.dcDim['12a']).toBe(RootState.circuits.sconce)
  expect(RootState.circuits.ceiling.circuit).toBe(12)
})

// A list of types is kept as a list, and both services hold the same record, so switching it as a
// light also shows on the fan.
test('a circuit under two types is one of each', () => {
  const { RootState, lightSvc, ventFanSvc } = withOutputs({ 3: { ...light, type: ['light', 'fan'] } })
  expect(RootState.circuits.ceiling.type).toEqual(['light', 'fan'])
  expect(lightSvc.lights.ceiling).toBe(ventFanSvc.fans.ceiling)
})

describe('what a coach does not have', () => {
  // The floor plan is 'J', so the comparison with 'J' keeps the circuit and the one with 'L' drops
  // it. A condition that is no valid expression drops it too and must not throw.
  test.each<[unknown, boolean]>([
    [undefined, true],
    ['', true],
    [false, false],
    ["$rootScope.selectedFloorPlan === 'J'", true],
    ["$rootScope.selectedFloorPlan === 'L'", false],
    ['nonsense(', false],
  ])('a circuit with the condition %s', (conditional, exists) => {
    // Circuit 4 has no condition. It shows that dropping circuit 3 leaves its neighbour alone.
    const circuits = { dcDim: { circuits: { 3: { ...light, conditional }, 4: { ...light, refName: 'entry' } } } }
    const { RootState, dgnSvc } = aCoach({ floorPlan: 'J', circuits })
    expect(RootState.circuits.ceiling !== undefined).toBe(exists)
    expect(dgnSvc.circuits.dcDim[3] !== undefined).toBe(exists)
    expect(RootState.circuits.entry).toBeDefined()
  })

  test('a circuit that cannot be read costs the others nothing', () => {
    // Entry 2 has no refName, 5 has a number for one and 7 is no record. As keys, '__proto__' and
    // 'constructor' would reach what a plain object inherits, so they may not enter the registry.
    // Entry 9 merely has a number as its name, which becomes the text '9'.
    const circuits = {
      2: { name: 'Nameless' },
      3: { ...light, refName: '__proto__' },
      4: { ...light, refName: 'constructor' },
      5: { ...light, refName: 7 },
      6: { refName: 'tub', type: 'dcDimEMS' },
      7: 'a text',
      9: { ...light, name: 9 },
    }
    const { RootState, SocketSvc, dgnSvc } = withOutputs(circuits)
    // Integer keys of an object are walked in ascending order, hence tub (6) before ceiling (9).
    expect(Object.keys(RootState.circuits)).toEqual(['tub', 'ceiling'])
    expect(RootState.circuits.ceiling?.name).toBe('9')
    expect(Object.keys(dgnSvc.circuits.dcDim)).toEqual(['6', '9'])
    // Number() makes it irrelevant whether the reported circuit is held as a number or as text.
    const found = SocketSvc.compiledErrors.map(({ object, error }) => [Number((object as Circuit).circuit), error])
    // The order counts: the entry that is no record comes first, then the others without a usable
    // refName, and last circuit 6. That one is a dcDimEMS without emsLoads; it is reported, yet
    // stays in the registry and in the table.
    expect(found).toEqual([
      ...[7, 2, 3, 4, 5].map(number => [number, 'refName not defined']),
      [6, expect.stringContaining('The circuit cannot be read')],
    ])
  })
})

// Groups cover four numbers apiece from 129 on: 4 falls into 129, 5 into 130 and 9 into 131. A
// light with messagePGN 0x19FFBC00 goes to dcLoad instead, the one with 0x19FEDF00 into no group,
// and neither does the one without a room, although it has a location.
test('lights are grouped by four, in their room and at their location', () => {
  const { lightSvc } = withOutputs({
    4: { ...light, refName: 'four' },
    5: { ...light, refName: 'five', notInRoomMaster: true },
    9: { ...light, refName: 'nine', location: 'exterior' },
    10: { ...light, refName: 'load', messagePGN: '0x19FFBC00', notInRoomMaster: true },
    11: { ...light, refName: 'other', messagePGN: '0x19FEDF00' },
    12: { ...light, refName: 'roomless', room: undefined },
  })
  // notInRoomMaster keeps five out of its room but not out of its location, and it does not keep
  // load out of the room's dcLoad. An empty list is a group that exists without a light in it.
  expect(lightSvc.lightMasterGroups).toEqual({
    room: { front: { 129: ['four'], 130: [], 131: ['nine'], dcLoad: ['load'] } },
    location: { interior: { 129: ['four'], 130: ['five'], 131: [], dcLoad: ['load'] }, exterior: { 131: ['nine'] } },
    other: {},
  })
})

// Both byte2 and its part low become options that remember byte 2 and frame 7. byte3 repeats the
// name slideOpt and is ignored, so the byte stays 2, and the null of byte4 is passed over.
test('the bytes and bits of an option frame are options, the first of a name counting', () => {
  const circuits = {
    7: {
      refName: 'coachOptions',
      type: 'options',
      conditional: false,
      disable: 'true',
      byte2: { refName: 'slideOpt', cv: { type: 'opts' }, low: { refName: 'lowOpt', bitmask: '0x03' } },
      byte3: { refName: 'slideOpt', note: 'second' },
      byte4: null,
    },
    8: { refName: 'tankOptions', type: 'options' },
  }
  const { RootState, dgnSvc } = withOutputs({}, { E210: { circuits } })
  expect(RootState.options).toEqual({
    slideOpt: expect.objectContaining({ byte: 2, circuits: 7, cv: { type: 'opts' } }),
    lowOpt: { refName: 'lowOpt', byte: 2, circuits: 7, bitmask: '0x03' },
  })
  // The condition false removes frame 7 from the table by number, but its options and its disable
  // entry remain. This table holds the refName of a frame, not its record.
  expect(dgnSvc.circuits.E210).toEqual({ 8: 'tankOptions' })
  expect(dgnSvc.disableOptions).toEqual({ coachOptions: { refName: 'coachOptions', disable: 'true', state: false } })
})

// Four reasons to be left out or altered are mixed here: frontACStatus is a climate indicator,
// spare is named Inactive, gone fails its condition, and washer has the priority 0, which becomes
// 100.
test('loads that can be shed are listed, unless they are inactive or have a place of their own', () => {
  const acLoad = {
    1: { refName: 'frontACStatus', name: 'Front' },
    2: { refName: 'washer', name: 'Washer (AC LOAD)', priority: 0 },
    3: { refName: 'spare', name: 'Inactive' },
    4: { refName: 'gone', name: 'Gone', conditional: false },
  }
  const dimmed = { refName: 'loads', type: 'dcDimEMS', emsLoads: { a: { refName: 'tub' }, b: { conditional: false } } }
  const { RootState, SocketSvc, dgnSvc, powerSvc } = withOutputs({ 30: dimmed }, { acLoad: { circuits: acLoad } })
  // The load behind the dimmer output comes first, although withOutputs writes acLoad before
  // dcDim. The suffix (AC LOAD) is cut from the name.
  expect(powerSvc.emsLoads).toEqual([
    expect.objectContaining({ refName: 'tub', type: 'error', priority: 100 }),
    expect.objectContaining({ refName: 'washer', name: 'Washer', priority: 100, circuit: 2 }),
  ])
  // The nested load b fails its condition and disappears from its parent as well.
  expect(RootState.circuits.loads.emsLoads).toEqual({ a: powerSvc.emsLoads[0] })
  expect(RootState.circuits.washer).toBe(powerSvc.emsLoads[1])
  // Loads that are not listed for shedding still keep their number here, since frames have to find
  // them. Only gone, which the coach lacks, is missing.
  expect(dgnSvc.circuits.acLoad).toEqual({ 1: 'frontACStatus', 2: 'washer', 3: 'spare' })
  expect(SocketSvc.compiledErrors).toEqual([
    expect.objectContaining({ error: 'There are inactive circuits', score: 2, severity: 'rgba(65,150,57,0.3)' }),
  ])
})

// byte5 becomes a circuit of its own in the registry and takes the number 3 of its frame. The text
// 'false' drops byte6 just as the value false would. Section and table differ in name:
// tovrikOptions fills cvCircuitsTovrik.
test('options of several in a frame are circuits by their byte', () => {
  const circuits = {
    3: { name: 'Heaters', byte5: { refName: 'heaterOpt', type: 'opts' }, byte6: { conditional: 'false' } },
  }
  const { RootState, dgnSvc } = withOutputs({}, { tovrikOptions: { circuits } })
  expect(dgnSvc.circuits.cvCircuitsTovrik).toEqual({ 3: { name: 'Heaters', byte5: RootState.circuits.heaterOpt } })
  expect(RootState.circuits.heaterOpt.circuit).toBe(3)
})

// Both sections end up in the one table cvCircuits, so a number used in both would meet there.
test.each(['agsStatus', 'cvCircuits'])('configuration variables may stand in the section %s', section => {
  const { dgnSvc } = withOutputs(
    {},
    { [section]: { circuits: { 60: { refName: 'parkBrakeStatus', type: 'status' } } } },
  )
  expect(dgnSvc.circuits.cvCircuits[60]).toMatchObject({ refName: 'parkBrakeStatus', circuit: 60 })
})

// The condition false keeps the indicator out of the registry, but its fault text is still
// registered, once per name in the list of targets.
test('an indicator tells of the faults that it names, even where the coach does not have it', () => {
  const fault = { refName: 'dmSlide', type: 'status', conditional: false, exteriorPageSlideFault: 'Stuck' }
  const circuits = { 1: { ...fault, slideFaultTarget: ['frontSlide', 'rearSlide'] } }
  const { RootState, exteriorSvc } = withOutputs({}, { dummyPGN: { circuits } })
  expect(RootState.circuits.dmSlide).toBeUndefined()
  expect(Object.keys(exteriorSvc.exteriorSlideFaults)).toEqual(['frontSlide', 'rearSlide'])
})

// System, room and speed are read from the refName alone, as the circuit has no other field.
// rearFanHighStatus splits into rear, Fan and High; midHP shows that the ending Status may be
// absent.
test.each([
  ['frontACStatus', { system: 'AC', room: 'front' }],
  ['rearFanHighStatus', { system: 'Fan', speed: 'High', room: 'rear' }],
  ['midHP', { system: 'HP', room: 'mid' }],
])('the climate indicator %s', (refName, indicator) => {
  expect(withOutputs({ 40: { refName } }).hvacSvc.indicators[refName]).toMatchObject(indicator)
})

// The refName is cut into the thing and its direction: captainReclineUp gives captain, Recline and
// Up, and ventOpen gives vent and Open. The direction is also cut from the name, which leaves the
// space in 'Captain ' and 'Vent '.
test('what has several buttons is one record with all of them', () => {
  const seat = { type: 'seating', function: 'control', control: 'Recline', name: 'Captain Up' }
  const utility = { type: 'homeUtilities', name: 'Vent Open', buttonName: 'OPN' }
  const { SocketSvc, dgnSvc, seatingSvc } = withOutputs({
    1: { ...seat, refName: 'captainReclineUp' },
    2: { ...seat, refName: 'captainReclineDown' },
    3: { ...utility, refName: 'ventOpen' },
    4: { ...utility, refName: 'ventClose', secondaryIndicator: 'dmVent' },
    5: { ...utility, refName: 'nothing' },
    6: { refName: 'quietModeToggle', type: 'hvacUtilities' },
  })
  expect(seatingSvc.seatingControls.captain).toMatchObject({
    name: 'Captain ',
    systems: { Recline: { Up: 'captainReclineUp', Down: 'captainReclineDown' } },
  })
  // The indicator stands in the configuration of ventClose alone, but the shared record carries it
  // too. toMatchObject compares the length of a list, so exactly two directions are required.
  expect(dgnSvc.homeScreenUtilities.vent).toMatchObject({
    name: 'Vent ',
    directions: [
      { refName: 'ventOpen', direction: 'Open', displayName: 'OPN' },
      { refName: 'ventClose', direction: 'Close', indicator: 'dmVent' },
    ],
    secondaryIndicator: { refName: 'dmVent', color: 'rgba(0,0,0,1.0)' },
  })
  expect(dgnSvc.hvacUtilities.quietMode).toMatchObject({ refName: 'quietMode', enabled: true })
  expect(dgnSvc.systems).toMatchObject({ homeScreenUtilities: true, hvacUtilities: true })
  // Circuit 5 is the only home utility whose refName ends in neither Open nor Close.
  expect(SocketSvc.compiledErrors.map(({ error }) => error)).toEqual([
    'No direction found',
    'direction not defined in homeUtilities',
  ])
})

// bathFanUp and bathFanDown give bathFan its lid, while high and low give it the speed selection
// 2. The empty list in power is enough for a power button. downName falls back to 'Down', since
// only upName is configured.
test('a vent fan has what its circuits allow', () => {
  const { dgnSvc, ventFanSvc } = withOutputs({
    1: { refName: 'bathFanUp', name: 'Bath Up', type: 'fan', state: false },
    2: { refName: 'bathFanDown', name: 'Bath Down', type: 'fan', state: false },
    3: { refName: 'bathFan', name: 'Bath', type: 'fan', state: false, power: [], high: 1, low: 1, upName: 'Open' },
  })
  expect(dgnSvc.hasFans).toBe(true)
  expect(ventFanSvc.fans.bathFan).toMatchObject({
    upName: 'Open',
    downName: 'Down',
    attribute: { hasLid: true, hasSpeedSelection: 2, hasToggleablePower: true, hasTimer: false, isValidFan: true },
  })
  // The lid buttons are of type fan themselves and so have records, but must not count as fans.
  expect(ventFanSvc.fans.bathFanUp.attribute).toMatchObject({ isValidFan: false })
  expect(ventFanSvc.overView).toEqual({ hasTimer: false, hasIntakeAndExaust: false, hasLids: true, hasFanModes: false })
})

// Raise and Lower are cut off, so both circuits lead to the one entry bedLift. The condition met
// first stays, and 'second' is dropped.
test('the buttons of one thing are disabled together', () => {
  const { dgnSvc } = withOutputs({
    1: { refName: 'bedLiftRaise', type: 'action', disable: 'first' },
    2: { refName: 'bedLiftLower', type: 'action', disable: 'second' },
  })
  expect(dgnSvc.disableOptions).toEqual({ bedLift: { refName: 'bedLift', disable: 'first', state: false } })
})

// The second document differs from the first in its circuits alone, so whatever remains of them
// must be a leftover.
test('a new configuration leaves nothing of the one before', () => {
  const coach = aCoach(defaultConfig as unknown as ConfigPart)
  const { RootState, SocketSvc, configLoaderSvc, dgnSvc, lightSvc, powerSvc } = coach
  // Without a light to begin with, the empty list further down would prove nothing.
  expect(lightSvc.lightCircuits).toContain(19)
  configLoaderSvc.populateData({ data: { ...defaultConfig, circuits: {} } as unknown as CoachConfig })
  expect(console.warn).toHaveBeenCalledWith('Coach has no lights.')
  expect([RootState.circuits, dgnSvc.circuits, lightSvc.lights, powerSvc.emsLoads]).toEqual([{}, {}, {}, []])
  expect(lightSvc.lightCircuits).toEqual([])
  // A missing acLoad section is a finding of its own, which is why withOutputs supplies an empty
  // one.
  expect(SocketSvc.compiledErrors).toEqual([expect.objectContaining({ object: 'acLoad' })])
})

// Guards config.json itself: a circuit added there with a fault, or lights in another set or order
// of rooms, makes this fail.
test('the default coach is without fault', () => {
  const { RootState, SocketSvc, lightSvc } = aCoach(defaultConfig as unknown as ConfigPart)
  expect(SocketSvc.compiledErrors).toEqual([])
  expect(Object.keys(lightSvc.lightMasterGroups.room)).toEqual(['exterior', 'front', 'rear'])
  expect(RootState.circuits.genStart).toBeDefined()
})

// No name links the load to the climate; the frame finds it by its first byte, 7, which is the
// circuit's key. The state has to reach the shared record quietMode, not just the circuit.
test('a utility of the climate is lit by its load, whatever it is called', () => {
  const circuits = { 7: { refName: 'quietModeToggle', type: 'hvacUtilities' } }
  const { dgnSvc, receive } = aCoach({ circuits: { dcLoad: { circuits } } })
  receive('1FFBD', [7, 0, 200])
  expect(dgnSvc.hvacUtilities.quietMode.state).toBe(true)
})
