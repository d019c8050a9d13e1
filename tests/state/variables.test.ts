import { expect, test, vi } from 'vitest'
import type { CvCircuit } from '../../common/circuit'
import { withVariables } from './withVariables'

test.each<[why: string, fields: object, value: number, on: boolean]>([
  ['0', {}, 0, false],
  ['any other value', {}, 255, true],
  ['0 the other way round', { opposite: true }, 0, true],
  ['1 the other way round', { opposite: true }, 1, false],
  ['1 the other way round for now', { oppositeCondition: '$rootScope.appState' }, 1, false],
  ['0 twice the other way round', { opposite: true, oppositeCondition: '$rootScope.appState' }, 0, false],
  ['1 with a condition that cannot be read', { oppositeCondition: 'nonsense(' }, 1, true],
])('%s is on or off', (_, fields, value, on) => {
  const { RootState, report, variable } = withVariables({ page: { type: 'optsPage', ...fields } })
  report('page', value)
  expect(variable('page').currentState).toBe(on)
  expect(RootState.backendOptions.page).toBe(value)
})

const data = [9, 0, 3, 255, 255, 255, 255, 255]

test.each<[type: string, owner: 'backendSvc' | 'powerSvc' | 'hvacSvc', operation: string, args: unknown[]]>([
  ['opts', 'backendSvc', 'processOpts', [true, data, false]],
  ['optsBitwise', 'backendSvc', 'processBitwiseOpt', [data]],
  ['optsName', 'backendSvc', 'proccessName', [data]],
  ['optsCount', 'backendSvc', 'processCount', [data]],
  ['optsPage', 'backendSvc', 'processPageOpts', [true]],
  ['optsPower', 'powerSvc', 'processCV', [data]],
  ['power', 'powerSvc', 'processCV', [data]],
  ['optsAltAgs', 'powerSvc', 'processAltAgs', [true]],
  ['status', 'backendSvc', 'secondaryStateSet', [data]],
  ['hvacButtons', 'hvacSvc', 'processCV', [data]],
])('a variable of type %s goes to %s.%s', (type, owner, operation, args) => {
  const coach = withVariables({ variable: { type } })
  const heard = vi.fn()
  Object.assign(coach[owner], { [operation]: heard })
  coach.backendSvc.processCV(coach.variable('variable'), data)
  expect(heard.mock.calls).toEqual([[coach.variable('variable'), ...args]])
})

test('a rule changes the state of a variable, but not that it was reported on', () => {
  const condition = { conditional: '$rootScope.appState::off', off: false, _key: 'currentState' }
  const { backendSvc, report } = withVariables({ slide: { type: 'opts', condition } })
  const heard = vi.spyOn(backendSvc, 'processOpts')
  report('slide', 1)
  expect(heard).toHaveBeenCalledWith(expect.anything(), false, expect.anything(), false)
})

test('a rule that cannot be read is logged, and the variable counts all the same', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const condition = { conditional: 'nonsense(', _key: 'currentState' }
  const { backendSvc, report } = withVariables({ page: { type: 'optsPage', condition } })
  const heard = vi.spyOn(backendSvc, 'processPageOpts')
  report('page', 1)
  expect(heard).toHaveBeenCalledWith(expect.anything(), true)
  expect(logged).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^page: /))
})

test('a locked variable is off and hears nothing until it is released', () => {
  const { backendSvc, report, variable } = withVariables({
    lock: { type: 'optsPage', lockCV: 'page' },
    page: { type: 'optsPage' },
    stray: { type: 'optsPage', lockCV: 'absent' },
  })
  const heard: unknown[] = []
  vi.spyOn(backendSvc, 'processPageOpts').mockImplementation(({ refName }: CvCircuit, state) => {
    heard.push([refName, state])
  })
  const hear = (refName: string, value: number) => {
    report(refName, value)
    return heard.splice(0)
  }
  expect(hear('page', 1)).toEqual([['page', true]])
  expect(hear('lock', 1)).toEqual([
    ['page', false],
    ['lock', true],
  ])
  expect(variable('page').type).toBe('locked')
  expect(hear('lock', 1)).toEqual([['lock', true]])
  expect(hear('page', 1)).toEqual([])
  expect(hear('lock', 0)).toEqual([['lock', false]])
  expect(hear('page', 1)).toEqual([['page', true]])
  expect(hear('stray', 1)).toEqual([['stray', true]])
})

test('the park brake can have more values than set and released', () => {
  const parkBrakeStatus = { 5: 1, 6: 2 }
  const { RootState, backendSvc, variable } = withVariables({ brake: { type: 'parkBrakeCV', parkBrakeStatus } })
  const after = (value: number) => {
    backendSvc.processCV(variable('brake'), [0, 0, value, 0, 0, 0, 0, 0])
    return [backendSvc.parkBrakeStatus, RootState.parkBrakeStatus]
  }
  expect([after(5), after(6)]).toEqual([
    [true, 1],
    [true, 2],
  ])
})

test('a timer is that of the circuit of its name', () => {
  const timers = { galleyFanTimer: { type: 'timer' }, bathFan: { type: 'timer' } }
  const { report, variable } = withVariables(timers, { galleyFan: { type: 'relay' } })
  report('galleyFanTimer', 30)
  report('bathFan', 20)
  expect(['galleyFanTimer', 'galleyFan', 'bathFan'].map(refName => variable(refName).timer)).toEqual([30, 30, 20])
})

test('the fan speeds of a room are those of the value', () => {
  const speeds = { type: 'optsAcFans', room: 'front', options: { 2: { low: 50 } } }
  const { hvacSvc, report } = withVariables({ speeds, others: { ...speeds, room: 'absent' } })
  hvacSvc.Hvac.front = {}
  report('speeds', 2)
  report('others', 2)
  expect(hvacSvc.Hvac).toEqual({ front: { compressorFanSpeeds: { low: 50 } } })
})
