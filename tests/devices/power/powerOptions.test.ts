/*
 * Follows a configured variable from its frame to the things it controls: makes of devices,
 * batteries, views, circuits and loads. Each test names the systems the variable serves, reports
 * values and reads the services afterwards. The value often works as an index into a list in the
 * configuration, and 255 stands for a variable that the coach has forgotten. Some systems act on
 * every report, others only when the value or the make differs from before.
 */
import { expect, test, vi } from 'vitest'
import type { Circuit } from '../../../common/circuit'
import { aCoach, type ConfigPart } from '../../coach'

/** A coach whose variable 100 is of type "power". */
function aVariable(fields: object, { circuits, ...document }: ConfigPart = {}) {
  // The caller's circuits are taken out of the document and merged with agsStatus; spreading the
  // document alone would lose one or the other. The variable can be reached later as
  // RootState.circuits.variable.
  const variable = { refName: 'variable', type: 'power', ...fields }
  const coach = aCoach({ ...document, circuits: { ...circuits, agsStatus: { circuits: { 100: variable } } } })
  return Object.assign(coach, { report: (value: number) => coach.receive('15FCE', [100, 0, value]) })
}

const circuit = (number: number, fields: Partial<Circuit>) => ({ dcLoad: { circuits: { [number]: fields } } })

test('a variable chooses the makes; the same one again leaves the device with its readings', () => {
  const { powerSvc, report } = aVariable({
    systems: ['transferSwitch', 'Inverter'],
    devices: ['40350', '40450'],
    inverterType: 'xantrex',
  })
  report(1)
  // Keeps the device objects after the first report. The second report must leave these same
  // objects in place, because new ones would start without readings.
  const { inverter, transferSwitch } = powerSvc
  report(1)
  expect([powerSvc.currentTransferSwitch, powerSvc.transferSwitch === transferSwitch]).toEqual(['40450', true])
  expect([powerSvc.currentInverter, powerSvc.inverter === inverter]).toEqual(['xantrex', true])
})

test('a variable that the coach has forgotten changes none of its devices', () => {
  const { powerSvc, report } = aVariable(
    {
      systems: ['batterySystem', 'batteryInstance', 'solar'],
      devices: ['none', 'relion'],
      device: 'relion',
      processMethod: 'index',
      index: 'can',
      solarInstances: ['', 'jaboni'],
    },
    { power: { dcPower: {} } },
  )
  // Value 1 picks relion from the list. 255 has no entry there, so the second row must equal the
  // first.
  const told = [1, 255].map(value => {
    report(value)
    return [powerSvc.batterySystem(), powerSvc.batteryCounts.relion.batteryCount, powerSvc.solarChargers.length]
  })
  expect(told).toEqual([
    [powerSvc.relion.house, 1, 2],
    [powerSvc.relion.house, 1, 2],
  ])
})

// Both starting states are needed: with one alone, a brake reset to a fixed value could pass
// unnoticed.
test.each([false, true])('a forgotten variable leaves the park brake as it was: %s', isSet => {
  const { RootState, report } = aVariable({ systems: ['parkBrake'] })
  report(Number(isSet))
  report(255)
  expect(RootState.parkBrakeStatus).toBe(isSet)
})

test('an inverter that only one value names comes with that and stays', () => {
  const { powerSvc, report } = aVariable({ systems: ['inverter'], inverterType: 'xantrex' })
  // Value 0 does not select the single configured name, so the default magnum is still there. Once
  // 1 has brought xantrex, a later 0 does not take it away again, and the object stays the same.
  report(0)
  const makes = [powerSvc.currentInverter]
  report(1)
  const { inverter } = powerSvc
  report(1)
  report(0)
  expect([...makes, powerSvc.currentInverter, powerSvc.inverter === inverter]).toEqual(['magnum', 'xantrex', true])
})

test('a variable shows and hides what hangs on a Victron Cerbo', () => {
  const devices = { bms: {}, bms2: {}, solar: {} }
  const { powerSvc, report } = aVariable(
    { systems: ['cerbo'], device: ['bms', 'bms2'] },
    { power: { cerbo: { devices } } },
  )
  // Value 2 hides the two devices that the variable names, and 1 shows them again. Solar is not
  // named and stays on view throughout.
  report(2)
  expect(powerSvc.cerboDevices).toEqual(['solar'])
  report(1)
  expect(powerSvc.cerboDevices).toEqual(['bms', 'bms2', 'solar'])
})

test('the page of the DC side comes and goes with the value, and stays as another variable left it meanwhile', () => {
  const { backendSvc, report } = aVariable({ systems: ['inverter'], showDcSettings: [false, true, true] })
  const shown = [1, 0, 2].map(value => {
    report(value)
    return backendSvc.views.dcSettings
  })
  // Stands for another variable closing the page. A repeated 2 is no change of value, so it must
  // not open the page again.
  backendSvc.views.dcSettings = false
  report(2)
  expect([...shown, backendSvc.views.dcSettings]).toEqual([true, false, true, false])
})

// By default each value but 0 counts as true. A dummyStatus list is indexed by the value, and
// dummyNum is true for that one number only.
test.each<[fields: object, told: boolean[]]>([
  [{}, [false, true, true]],
  [{ dummyStatus: [true, false, true] }, [true, false, true]],
  [{ dummyNum: 2 }, [false, false, true]],
])('the status %j of a circuit follows the values 0, 1 and 2 as %j', (fields, told) => {
  const named = { systemName: 'step', targetRefName: 'lamp', key: 'blinks' }
  const { RootState, report } = aVariable(
    { systems: ['dummy'], ...named, ...fields },
    { circuits: { dcLoad: { circuits: { 1: { refName: 'step' }, 2: { refName: 'lamp' } } } } },
  )
  const { lamp, step } = RootState.circuits
  const states = [0, 1, 2].map(value => {
    report(value)
    // One report writes both the state of the first circuit and the chosen field of the second.
    // The cast is there for the type checker alone.
    return [step.state, lamp['blinks' as keyof Circuit]]
  })
  expect(states).toEqual(told.map(state => [state, state]))
})

// Both circuits have the same refName, so it is the name that decides whether the fault is shown.
test.each([
  ['Electric Water Heater', undefined],
  ['Aqua-Hot Electric', true],
])('a fault of the water heater shows on %s as %s', (name, fault) => {
  const { RootState, report } = aVariable(
    { systems: ['heaterFault'] },
    { circuits: circuit(1, { refName: 'electric', name }) },
  )
  report(1)
  expect(RootState.circuits.electric.fault).toBe(fault)
})

test('a variable sets a field of loads again and again, or what its condition says', () => {
  const loads = { 4: { refName: 'washer', name: 'Washer' }, 5: { refName: 'dryer', name: 'Dryer' } }
  const fields = { systems: ['emsLoads'], loads: ['washer'], target: 'hide' }
  const { RootState, powerSvc, report } = aVariable(
    { ...fields, opposite: true },
    { circuits: { acLoad: { circuits: loads } } },
  )
  // With opposite set, 1 means not hidden and 0 means hidden. The dryer is not listed under loads
  // and never changes.
  const hidden = [1, 0, 1].map(value => {
    report(value)
    return powerSvc.emsLoads.map(({ hide }) => hide)
  })
  expect(hidden).toEqual([
    [false, false],
    [true, false],
    [false, false],
  ])
  // The result of the condition replaces the value: 1 gave false above and gives true now.
  Object.assign(RootState.circuits.variable, { targetCondition: '!$rootScope.appState' })
  report(1)
  expect(powerSvc.emsLoads[0].hide).toBe(true)
})

test('what a variable says of the ignition counts for the machinery as well', () => {
  const { RootState, powerSvc, report } = aVariable({ systems: ['ignition', 'parkBrake', 'agsIgnition'] })
  // One variable feeds three flags, which must go on and off together.
  const told = () => [RootState.ignitionSwitchStatus, RootState.parkBrakeStatus, powerSvc.power.agsIgnition]
  report(1)
  expect(told()).toEqual([true, true, true])
  report(0)
  expect(told()).toEqual([false, false, false])
})

test('what a configuration gets wrong changes nothing', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // 'constructor' and 'toString' are inherited by plain objects, so a lookup that accepts
  // inherited names would find functions here. The empty list has no entry for value 1 either, and
  // the default switch stays.
  const { powerSvc, report } = aVariable({
    systems: ['constructor', 'agsButtons', 'transferSwitch', 'cerbo', 'batteryInstance'],
    ...{ devices: [], device: 'toString', button: 'constructor', target: 'name' },
  })
  report(1)
  expect(powerSvc.currentTransferSwitch).toBe('40350')
})
