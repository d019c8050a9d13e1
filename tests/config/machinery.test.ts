/*
 * Checks how single circuits for the buttons of slides, awnings, lifts, locks and other machines
 * are gathered into one object per machine. withMachinery builds a coach from a list of refNames,
 * and the tests then read the groups in dgnSvc, the circuits and flags in RootState, and the flags
 * in exteriorSvc. The grouping rests on the refName: its ending says what the button does, and
 * what stands before it names the machine, so bunkExtend and bunkRetract both belong to bunk.
 */
import { expect, test } from 'vitest'
import { buildSettings } from '../../app/build'
import { processCircuitStatus } from '../../app/screens/circuitNames'
import type { Circuit, ConfigRecord } from '../../common/circuit'
import { aCoach, type ConfigPart } from '../coach'

/** A coach with one circuit for each refName, or record, all of one type. */
function withMachinery(
  type: string,
  buttons: (string | (Partial<Circuit> & ConfigRecord))[],
  more: ConfigPart = {},
  moduleType = 'vardane',
) {
  // Circuit numbers start at 1. The default name takes the last capitalised word of the refName,
  // so bunkExtend is called "Front Extend". The record is spread last, so that its own type and
  // name win, even a name that is undefined.
  const circuits = buttons.map((button, index) => {
    const circuit = typeof button === 'string' ? { refName: button } : button
    return [index + 1, { type, name: `Front ${circuit.refName?.match(/[A-Z][a-z]+$/)?.[0]}`, ...circuit }]
  })
  const document = {
    circuits: { acLoad: { circuits: {} }, dcDim: { circuits: Object.fromEntries(circuits) } },
    ...more,
  }
  return aCoach(document, { build: { ...buildSettings, moduleType } })
}

// The group is the circuit of the first button, extended by the others, and its name loses the
// button's word but keeps the blank: "Front Extend" becomes "Front ". bedLift is taken over from
// the second button, whereas dmBedRaisedStatus starts as false although the record says true. The
// horn has no such ending and stays a plain circuit.
test('a machine has the refNames of its buttons, and what any of them brings', () => {
  const { RootState, dgnSvc } = withMachinery('machine', [
    'bunkExtend',
    { refName: 'bunkRetract', bedLift: { isBedLift: true }, dmBedRaisedStatus: true },
    'gateStop',
    'horn',
  ])
  expect(RootState.hasMachine).toBe(true)
  expect(dgnSvc.machines).toEqual({
    bunk: expect.objectContaining({
      name: 'Front ',
      ext: 'bunkExtend',
      ret: 'bunkRetract',
      bedLift: { isBedLift: true },
      dmBedRaisedStatus: false,
    }),
    gate: expect.objectContaining({ stop: 'gateStop' }),
  })
  expect(dgnSvc.machines.bunk).toBe(RootState.circuits.bunkExtend)
  expect(RootState.circuits.horn).toBeDefined()
})

test('a lock has the refNames of its buttons, and a door may have a single one', () => {
  const slides = withMachinery('slideLock', ['slideLock', 'slideUnlock'])
  expect(slides.dgnSvc.slideLocks.slide).toMatchObject({ name: 'Front ', lock: 'slideLock', unlock: 'slideUnlock' })
  // Diagnostics tell the output of one button from that of the other.
  expect(processCircuitStatus(slides.RootState.circuits.slideLock)).toBe('Front Lock')
  // The delay of 500 in the record does not survive: a door starts with 0. The keypad has neither
  // ending, so it becomes a door under its whole refName.
  const doors = withMachinery('doorLock', [{ refName: 'entryLock', delay: 500 }, 'entryUnlock', 'keypad'])
  expect(doors.RootState.doorLocks).toBe(true)
  expect(doors.dgnSvc.doorLocks).toEqual({
    entry: expect.objectContaining({ lockRef: 'entryLock', unlockRef: 'entryUnlock', delay: 0 }),
    keypad: expect.objectContaining({ refName: 'keypad', delay: 0 }),
  })
})

// The third button has the type x and still becomes a lift, by its refName alone. The type bedlift
// is turned into lift.
test('a lift has its directions, whichever kind of lift it is', () => {
  const { RootState, dgnSvc, exteriorSvc } = withMachinery('bedlift', [
    'bedUp',
    'bedDown',
    { refName: 'frontTvLiftUp', type: 'x' },
  ])
  expect(exteriorSvc.hasLifts).toBe(true)
  expect(dgnSvc.lifts.bed).toMatchObject({ name: 'Front ', directions: { Up: 'bedUp', Down: 'bedDown' } })
  expect(dgnSvc.lifts.frontTvLift.directions).toEqual({ Up: 'frontTvLiftUp' })
  expect(RootState.circuits.bedUp.type).toBe('lift')
})

// With the module type jurn, lifts stays empty: bed lifts go to bedLift and TV lifts to tvList.
// The last button has no name, because its undefined replaces the default; it makes no entry in
// tvList, and one error is compiled.
test('other editions keep bed lifts and TV lifts apart from them', () => {
  const tvLift = { refName: 'tvLiftUp', name: 'TV Up', type: 'action', press: ['up'] }
  const buttons = ['bedUp', 'bedDown', tvLift, { ...tvLift, refName: 'tvLiftDown', press: ['down'] }]
  const { SocketSvc, backendSvc, dgnSvc } = withMachinery(
    'bedlift',
    [...buttons, { ...tvLift, refName: 'rearTvliftUp', name: undefined }],
    {},
    'jurn',
  )
  expect(dgnSvc.lifts).toEqual({})
  expect(dgnSvc.bedLift.bed).toMatchObject({ up: 'bedUp', down: 'bedDown' })
  expect(backendSvc.tvList).toEqual({
    tvLift: expect.objectContaining({ refName: 'tvLift', up: { press: ['up'] }, down: { press: ['down'] } }),
  })
  expect(dgnSvc.systems.hasTvLift).toBe(true)
  expect(SocketSvc.compiledErrors).toEqual([expect.objectContaining({ score: 10, severity: 'rgba(255,4,0,0.1)' })])
})

test.each([
  ['slide', 'slides', ['frontExtend', 'frontRetract', 'rearOut'], ['front', 'rear']],
  ['enhancedSafetySlide', 'slides', ['frontExtend', 'frontStop'], ['front']],
  ['awning', 'awnings', ['InteriorAwningExt', 'InteriorAwningRet', 'doorToggle'], ['InteriorAwning', 'door']],
] as const)('the buttons of each %s are grouped', (type, list, refNames, groups) => {
  const { dgnSvc, exteriorSvc } = withMachinery(type, [...refNames])
  expect(dgnSvc[list].map(({ refName }) => refName)).toEqual(groups)
  expect(Object.keys(dgnSvc[list][0].buttons)).toEqual(refNames.slice(0, 2))
  expect(exteriorSvc).toMatchObject({ hasSlides: list === 'slides', hasAwnings: list === 'awnings' })
})

// The group is found by refName or by index. One refName is the tail of the other,
// smallbedSlideRetract, and comes second, so a search for a mere ending would return the wrong
// button.
test('a configuration reaches the button of a slide or awning by its path', () => {
  const slide = (refName: string) => ({ refName, type: 'slide' })
  const { RootState, backendSvc, evalSvc } = withMachinery('awning', [
    { refName: 'mainAwningExt', lockOut: true },
    slide('smallbedSlideRetract'),
    slide('bedSlideRetract'),
  ])
  const { bedSlideRetract } = RootState.circuits
  expect(backendSvc.getCircuit('dgnSvc.slides.bedSlide.bedSlideRetract')).toBe(bedSlideRetract)
  expect(evalSvc.eval('dgnSvc.awnings[0].mainAwningExt.lockOut')).toBe(true)
})

// Keys that begin with the floor plan's name in lower case, here j, go before the plain ones. Only
// the first button counts, so "Other" is not used. jhide is false, but hide stays true.
test('a floor plan says what the first button of a slide is called, and may hide it but not show it', () => {
  const first = { refName: 'frontExtend', jname: 'Sofa Extend', jpriority: 4, jhide: false, hide: true }
  const { dgnSvc } = withMachinery('slide', [first, { refName: 'frontRetract', jname: 'Other' }], { floorPlan: 'J' })
  expect(dgnSvc.slides[0]).toMatchObject({ name: 'Sofa ', priority: 4, hide: true })
})

// These circuits bring their buttons along, and the buttons are entered as circuits too. An awning
// without ret is left out with one error, and a missing priority becomes 0.
test('every awning with a position is one circuit with all its buttons', () => {
  const buttons = { ext: { refName: 'mainExt' }, ret: { refName: 'mainRet' } }
  const { RootState, SocketSvc, dgnSvc } = withMachinery('careFreeAwning', [
    { refName: 'main', ...buttons },
    { refName: 'second', ...buttons, stop: { refName: 'mainStop' }, priority: 7 },
    { refName: 'broken', ext: { refName: 'brokenExt' } },
  ])
  expect(dgnSvc.awnings.map(({ priority, buttons }) => [priority, Object.keys(buttons)])).toEqual([
    [0, ['mainExt', 'mainRet']],
    [7, ['mainExt', 'mainRet', 'mainStop']],
  ])
  expect(RootState.circuits.mainStop).toMatchObject({ refName: 'mainStop' })
  expect(SocketSvc.compiledErrors).toHaveLength(1)
})

test('slide rooms with seals are slides, unless they are hidden', () => {
  const slides = [{ name: 'Galley' }]
  const { exteriorSvc } = withMachinery('slide', [], { validSlides: { slides } })
  expect(exteriorSvc).toMatchObject({ hasSlides: true, validSystem: { slides, hide: false } })
  expect(withMachinery('slide', [], { validSlides: { slides, hide: true } }).exteriorSvc.hasSlides).toBe(false)
})
