import { describe, expect, test, vi } from 'vitest'
import type { Circuit, ConfigRecord, CvCircuit } from '../../common/circuit'
import { aCoach } from '../coach'
import { listen, type OperationName } from './listen'

const report = (number: number, value: number, bank = 0) => [number, bank, value, 0, 0, 0, 0, 0]

/** A coach with one variable. Its number, 100, belongs to no system of its own. */
function aVariable(fields: Partial<CvCircuit>) {
  const refName = fields.refName ?? 'variable'
  const coach = aCoach({ circuits: { agsStatus: { circuits: { 100: { refName, type: 'locked' } } } } })
  const variable = Object.assign(coach.RootState.circuits[refName], fields)
  return { coach, variable, receive: (value: number, bank = 0) => coach.receive('15FCE', report(100, value, bank)) }
}

test.each<[type: string, operation: OperationName, args: (variable: Circuit, data: number[]) => unknown[]]>([
  ['hvacFanSpeed', 'hvacSvc.processCV', (variable, data) => [variable, data]],
  ['powerSolar', 'powerSvc.processCV', (variable, data) => [variable, data]],
  ['optsPage', 'backendSvc.processCV', (variable, data) => [variable, data]],
  ['timer', 'backendSvc.processCV', (variable, data) => [variable, data]],
  ['status', 'backendSvc.processCV', (variable, data) => [variable, data]],
  ['systemInfo', 'backendSvc.processSystemInfo', (variable, data) => [variable, data]],
  ['genHvac', 'backendSvc.processGenHvac', (variable, data) => [variable, data]],
  ['bedLift', 'backendSvc.processBedLiftStatus', (_, data) => [data]],
  ['fanStatus', 'backendSvc.fanStatusCV', (_, data) => ['variable', data]],
  ['P8RGBV1', 'lightSvc.processP8RGB', (variable, data) => [variable, data, 'rgbLights']],
  ['P8RGBV2', 'lightSvc.processP8RGB', (variable, data) => [variable, data, 'rgbLightsV2']],
  ['messageStatus', 'messageCenterSvc.processWarning', () => [['slideOut']]],
])('a variable of type %s goes to %s', (type, operation, args) => {
  const { coach, variable, receive } = aVariable({ type, processWarning: ['slideOut'] })
  const heard = listen(coach, operation)
  receive(3)
  expect(heard).toEqual([[operation, ...args(variable, report(100, 3))]])
})

test('a status of messages can be read by expressions', () => {
  const { coach, receive } = aVariable({ type: 'messageStatus', refName: 'slideMessage' })
  receive(3)
  expect(coach.evalSvc.eval('$rootScope.slideMessage === 3')).toBe(true)
})

test('any other variable is on or off', () => {
  const { coach, variable, receive } = aVariable({ type: 'Power', refName: 'parkBrakeStatus' })
  receive(1)
  expect([variable.state, coach.RootState.parkBrakeStatus]).toEqual([true, true])
  receive(0)
  expect([variable.state, coach.RootState.parkBrakeStatus]).toEqual([false, false])
})

test.each<[why: string, fields: Partial<CvCircuit>, value: number, counts: boolean]>([
  ['is on', { noOff: true }, 1, true],
  ['is off', { noOff: true }, 0, false],
  ['is off, which is its on', { noOff: true, opposite: true }, 0, true],
  ['is on, which is its off', { noOff: true, opposite: true }, 1, false],
  ['is off, which is its on for now', { noOff: true, oppositeCondition: '$rootScope.appState' }, 0, true],
  ['has a condition that holds', { conditional: '$rootScope.appState' }, 0, true],
  ['has a condition that does not hold', { conditional: '!$rootScope.appState' }, 1, false],
  ['comes from its bank', { cvBank: '0' }, 1, true],
])('a variable that %s', (_, fields, value, counts) => {
  const { coach, variable, receive } = aVariable({ type: 'status', ...fields })
  const heard = listen(coach, 'backendSvc.processCV')
  receive(value)
  expect(heard).toHaveLength(counts ? 1 : 0)
  expect(variable.currentCan).toEqual(report(100, value))
})

test('a report from another bank is another variable', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const { coach, variable, receive } = aVariable({ cvBank: '0' })
  const heard = listen(coach, 'configLoaderSvc.setFloorPlan')
  receive(1, 2)
  expect(variable.currentCan).toBeUndefined()
  expect(heard).toEqual([])
  expect(error).toHaveBeenCalledOnce()
})

test('a variable can stand for several, and is waited for until it has come', () => {
  const front = { refName: 'front', type: 'hvacButtons' }
  const rear = { refName: 'rear', type: 'locked' }
  const several = { type: 'multipleControls', front, rear, note: 'Zones', waitForInitCvStatus: true }
  const { coach, variable, receive } = aVariable(several)
  const heard = listen(coach, 'hvacSvc.processCV')
  coach.configLoaderSvc.cvCircuitsToWaitFor = { 100: variable }
  receive(1)
  expect(heard).toEqual([['hvacSvc.processCV', front, report(100, 1)]])
  expect(coach.RootState.circuits.rear).toMatchObject({ state: true })
  expect(coach.configLoaderSvc.cvCircuitsToWaitFor).toEqual({})
})

test.each([
  ['the generator start', [49, 0, 1, 0, 0, 0, 0, 0], 'powerSvc.ADVANCE_AGS_STATUS'],
  ['the size of the shore breaker', [0x65, 0, 1, 0, 0, 0, 0, 0], 'powerSvc.ADVANCE_AGS_STATUS'],
  ['a further flag of the generator start', [0x66, 0, 1, 0, 0, 0, 0, 0], 'powerSvc.ADVANCE_AGS_STATUS'],
  ['the coach', [73, 68, 2, 1, 1, 3, 255, 0], 'configLoaderSvc.setFloorPlan'],
])('a number by itself can tell of %s', (_, data, operation) => {
  const circuits = { 102: { refName: 'prevAgEnable2', type: 'locked' } }
  const coach = aCoach({ circuits: { agsStatus: { circuits } } })
  const heard = listen(coach, 'powerSvc.ADVANCE_AGS_STATUS', 'configLoaderSvc.setFloorPlan')
  coach.powerSvc.power = { acPower: { shoreBreakerSizeCircuit: '65' } }
  coach.receive('15FCE', data)
  expect(heard).toEqual([[operation, data]])
})

test('the climate widget comes to the home screen with the first climate variable', () => {
  const { coach, receive } = aVariable({ type: 'hvacButtons' })
  const heard = listen(coach, 'backendSvc.populateHome')
  coach.backendSvc.views.hvac = true
  coach.backendSvc.contentAreaObj.hvacDiv = {}
  receive(1)
  coach.backendSvc.contentAreaObj.hvacDiv = { refName: 'hvacDiv' }
  receive(1)
  expect(heard).toEqual([['backendSvc.populateHome', 'hvacDiv']])
})

describe('an option frame', () => {
  const anOption = (fields: Partial<CvCircuit> & ConfigRecord, instance = 7) => {
    const option = { refName: 'option', type: 'locked', ...fields }
    const coach = aCoach({
      DGN: { status: { TOVRIK_OPTIONS: 'FFEF' } },
      circuits: { tovrikOptions: { circuits: { [instance]: { byte5: option } } } },
    })
    return {
      coach,
      option: coach.RootState.circuits[option.refName],
      receive: (value: number) => coach.receive('1FFEF', [instance, 0, 0, 0, 0, value, 0, 0]),
    }
  }

  test.each([
    ['agsPower', { ags: true }],
    ['lowBattery', { voltBasedStart: true }],
    ['hvacLoad', { climateStart: true }],
    ['insfShore', { insufShoreStart: true }],
  ])('of type %s switches the generator start', (type, flags) => {
    const { coach, receive } = anOption({ type })
    receive(1)
    expect(coach.powerSvc.power).toMatchObject(flags)
  })

  test('brings variables, and other values for their fields', () => {
    const heater = { refName: 'heater', type: 'locked', replace: 'name', altOpt2: 'Diesel', altOpt3: 'Gas' }
    const { coach, receive } = anOption({ type: 'multipleControls', heater })
    receive(1)
    const { circuits } = coach.RootState
    expect(circuits.heater).toMatchObject({ state: true, currentCan: [7, 0, 1, 0, 0, 0, 0, 0] })
    expect(circuits.heater).not.toHaveProperty('name')
    receive(3)
    expect(circuits.heater).toMatchObject({ name: 'Gas', state: false })
  })

  test('cannot reach behind the fields', () => {
    const { option, receive } = anOption({ replace: '__proto__', altOpt2: { hide: true } })
    receive(2)
    expect(option.hide).toBeUndefined()
  })

  test.each([
    [0, 2, 'Electric Water Heater', 'Gas Water Heater', false],
    [1, 1, 'Aqua-Hot Electric', 'Aqua-Hot Gas', true],
    [2, 0, 'Electric', 'Diesel', false],
  ])('counts water heater %i as %i', (value, kind, electric, diesel, disable) => {
    const { coach, option, receive } = anOption({ refName: 'twistedTrumaOpt' }, 3)
    const { circuits } = coach.RootState
    Object.assign(circuits, { electric: { name: 'Electric' }, diesel: { name: 'Diesel' } })
    coach.tankSvc.processTanks({ lpg: {} })
    receive(value)
    expect(option.currentCan).toEqual([3, 0, kind, 0, 0, 0, 0, 0])
    expect([circuits.electric.name, circuits.diesel.name]).toEqual([electric, diesel])
    expect(coach.tankSvc.tanks.lpg.disable).toBe(disable)
  })
})

test('a digital input changes how an option is read, unless it is disabled', () => {
  const processOptions = {
    option: { refName: 'override', type: 'locked', disabledBy: { ignition: { disableValues: [2] } } },
    silent: { refName: 'silentOverride', type: 'locked' },
  }
  const coach = aCoach({
    circuits: {
      agsStatus: {
        circuits: {
          100: { refName: 'option', type: 'status' },
          101: { refName: 'silent', type: 'status' },
          102: { refName: 'ignition', type: 'status' },
        },
      },
      dummyPGN: { circuits: { 9: { refName: 'input', type: 'status', processOptions } } },
    },
  })
  const heard = listen(coach, 'backendSvc.dummyPGN', 'backendSvc.processCV')
  const { input, option } = coach.RootState.circuits
  const on = [9, 1, 0, 0, 0, 0, 0, 0]
  const disabled = [9, 2, 0, 0, 0, 0, 0, 0]
  coach.receive('15FCE', report(100, 1))
  coach.receive('1FFB8', on)
  coach.receive('1FFB8', disabled)
  expect(heard).toEqual([
    ['backendSvc.processCV', option, report(100, 1)],
    ['backendSvc.dummyPGN', on],
    ['backendSvc.dummyPGN', disabled],
    ['backendSvc.processCV', option, report(100, 1)],
  ])
  expect(input.processOptions).toMatchObject({ option: { state: true } })
  expect(input.processOptions).not.toMatchObject({ silent: { state: expect.anything() } })
})

test('a digital input that sends no data leaves every option as its last value has it', () => {
  const option = { type: 'optsPage', pages: 'shades' }
  const hidden = { ...option, refName: 'hidden', opposite: true, disabledBy: { option: { disableValues: [0] } } }
  const { backendSvc, receive, socketCanSvc } = aCoach({
    views: { shades: false },
    circuits: {
      agsStatus: { circuits: { 100: { ...option, refName: 'option' } } },
      dummyPGN: { circuits: { 9: { refName: 'input', type: 'status', processOptions: { option: hidden } } } },
    },
  })
  const isShownAfter = (value: number) => {
    receive('1FFB8', [9, value])
    const atOnce = backendSvc.views.shades
    socketCanSvc.readAgain()
    vi.advanceTimersByTime(200)
    return [atOnce, backendSvc.views.shades]
  }
  receive('15FCE', report(100, 1))
  expect([255, 0, 255, 1, 255].map(isShownAfter)).toEqual([
    ...Array(3).fill([true, true]),
    ...Array(2).fill([false, false]),
  ])
})
