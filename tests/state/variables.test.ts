import { expect, test, vi } from 'vitest'
import type { HvacZone } from '../../classes/Hvac/HvacZone'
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

test.each<[type: string, owner: 'powerSvc' | 'hvacSvc', operation: string, arg: unknown]>([
  ['optsPower', 'powerSvc', 'processCV', data],
  ['power', 'powerSvc', 'processCV', data],
  ['optsAltAgs', 'powerSvc', 'processAltAgs', true],
  ['hvacButtons', 'hvacSvc', 'processCV', data],
])('a variable of type %s goes to %s.%s', (type, owner, operation, arg) => {
  const coach = withVariables({ variable: { type } })
  const heard = vi.fn()
  Object.assign(coach[owner], { [operation]: heard })
  coach.backendSvc.processCV(coach.variable('variable'), data)
  expect(heard.mock.calls).toEqual([[coach.variable('variable'), arg]])
})

const page = { type: 'optsPage', pages: 'shades' }

test('a rule changes the state of a variable, but not that it was reported on', () => {
  const condition = { conditional: '$rootScope.appState::off', off: false, _key: 'currentState' }
  const system = ['ceiling', 'hvacTriggers']
  const { RootState, powerSvc, report } = withVariables(
    { luxury: { type: 'opts', condition, hide: false, system } },
    { ceiling: { type: 'relay' } },
  )
  report('luxury', 1)
  // What it hides follows the report, what it switches follows the rule.
  expect([RootState.circuits.ceiling?.hide, powerSvc.power.hasHvacTriggers]).toEqual([false, false])
})

test('a rule that cannot be read is logged, and the variable counts all the same', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const condition = { conditional: 'nonsense(', _key: 'currentState' }
  const { backendSvc, report } = withVariables({ page: { ...page, condition } }, {}, { views: { shades: false } })
  report('page', 1)
  expect(backendSvc.views.shades).toBe(true)
  expect(logged).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^page: /))
})

test('a locked variable is off and hears nothing until it is released', () => {
  const locks = { lock: { type: 'optsOnly', lockCV: 'page' }, stray: { type: 'optsOnly', lockCV: 'absent' }, page }
  const { backendSvc, report } = withVariables(locks, {}, { views: { shades: false } })
  const reports: [refName: string, value: number, shown: boolean][] = [
    ['page', 1, true],
    ['lock', 1, false],
    ['lock', 1, false],
    ['page', 1, false],
    ['lock', 0, false],
    ['page', 1, true],
    ['stray', 1, true],
  ]
  for (const [refName, value, shown] of reports) {
    report(refName, value)
    expect(backendSvc.views.shades).toBe(shown)
  }
})

test.each([
  ['parkBrakeCV', { parkBrakeStatus: { 0: 0, 1: 1 } }],
  ['relay', {}],
])('a park brake of type %s that is locked or unknown is not released', (type, fields) => {
  const lock = { type: 'optsOnly', lockCV: 'parkBrakeStatus' }
  const { RootState, backendSvc, report, variable } = withVariables({ parkBrakeStatus: { type, ...fields }, lock })
  const isReleased = (value: number) => {
    if (type === 'relay') report('parkBrakeStatus', value)
    else backendSvc.processCV(variable('parkBrakeStatus'), [0, 0, value, 0, 0, 0, 0, 0])
    return RootState.parkBrakeStatus === false || RootState.parkBrakeStatus === 0
  }
  const inTurn = [isReleased(1), isReleased(255)]
  report('lock', 1)
  inTurn.push(isReleased(0))
  report('lock', 0)
  expect([...inTurn, isReleased(0)]).toEqual([false, false, false, true])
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
  hvacSvc.climateZones.front = {} as HvacZone
  report('speeds', 2)
  report('others', 2)
  expect(hvacSvc.climateZones).toEqual({ front: { compressorFanSpeeds: { low: 50 } } })
})
