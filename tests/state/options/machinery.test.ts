/*
 * Checks how option values drive lifts, machines, the bed lift, the lid of a vent fan and the
 * zones that rest on the generator. `withVariables` takes the variables, the circuits and further
 * parts of the coach; `report` gives a variable its value, and the result is read from the
 * services. Some outcomes also depend on what else the coach has, so those tests compare two
 * coaches or repeat a report after changing the surroundings.
 */
import { expect, test } from 'vitest'
import { withVariables } from '../withVariables'

const lifts = { bunkLiftUp: { type: 'lift', name: 'Bunk Up' }, bunkLiftDown: { type: 'lift' } }

test('lifts are on the exterior screen; without one they have a screen of their own', () => {
  const has = { type: 'opts', hide: false, system: 'bunkLiftUp' }
  const found = [true, false].map(exterior => {
    // Each value of `exterior` gets a coach of its own, so that `views.lifts` starts undefined
    // both times. It becomes false beside an exterior screen and true without one.
    const { backendSvc, exteriorSvc, report } = withVariables({ has }, lifts, { views: { exterior } })
    return [0, 1].map(value => {
      report('has', value)
      return [exteriorSvc.hasLifts, backendSvc.views.lifts]
    })
  })
  expect(found).toEqual([
    [
      [false, undefined],
      [true, false],
    ],
    [
      [false, undefined],
      [true, true],
    ],
  ])
})

test('what disables a lift counts before its option, and other circuits that can be disabled do not matter', () => {
  const disabled = {
    lamp: { disable: '$rootScope.appState' },
    topLiftUp: { type: 'lift', disable: '!$rootScope.appState' },
  }
  const option = (system: string) => ({ type: 'opts', hide: false, system })
  const options = { bunk: option('bunkLiftUp'), top: option('topLiftUp') }
  const { dgnSvc, report } = withVariables(options, { ...lifts, ...disabled })
  // Both options say 1, yet just `bunkLift` appears: the `disable` rule of `topLiftUp` keeps its
  // lift hidden.
  for (const refName of ['bunk', 'top']) report(refName, 1)
  expect([dgnSvc.lifts.bunkLift.hide, dgnSvc.lifts.topLift.hide]).toEqual([false, true])
  // Going back to 0 shows that a lift without a rule still follows its option in both directions.
  report('bunk', 0)
  expect(dgnSvc.lifts.bunkLift.hide).toBe(true)
})

test('a machine is shown or hidden, and with the last one their page', () => {
  const has = { type: 'opts', hide: false, system: 'stepMachineExtend' }
  const { RootState, report } = withVariables({ has }, { stepMachineExtend: { type: 'machine', name: 'Step' } })
  const found = [0, 1].map(value => {
    report('has', value)
    return RootState.hasMachine
  })
  expect(found).toEqual([false, true])
})

test('the key of the bed lift stands with the slide under it', () => {
  const slide = { type: 'slide', bedLift: { isBedLift: true } }
  const statuses = [slide, { type: 'slide' }].map(bedSlideRetract => {
    const { backendSvc, report } = withVariables({ lift: { type: 'bedLift' } }, { bedSlideRetract })
    // With the flagged slide, 1 and 3 have a status of their own and 7 falls back to `showButton`.
    // A plain slide gives `showButton` for all three.
    return [1, 3, 7].map(value => {
      report('lift', value)
      return backendSvc.bedLiftStatus
    })
  })
  expect(statuses).toEqual([
    ['bedMoving', 'resetLift', 'showButton'],
    ['showButton', 'showButton', 'showButton'],
  ])
})

test('a vent fan tells whether its lid is open, or that it cannot tell', () => {
  const fan = { roofFanUp: { type: 'fan' }, roofFanDown: { type: 'fan' } }
  const { RootState, report, variable } = withVariables(
    { roofFanLidStatus: { type: 'fanStatus', attribute: 'Lid' } },
    fan,
  )
  // 1 and 0 switch the two circuits against each other. 255 turns both off, while the variable
  // itself keeps the 255.
  const states = [1, 0, 255].map(value => {
    report('roofFanLidStatus', value)
    return [
      variable('roofFanLidStatus').state,
      RootState.circuits.roofFanUp?.state,
      RootState.circuits.roofFanDown?.state,
    ]
  })
  expect(states).toEqual([
    [1, true, false],
    [0, false, true],
    [255, false, false],
  ])
})

test('a zone rests while the generator runs, unless its condition says otherwise', () => {
  const { hvacSvc, powerSvc, report } = withVariables({ limit: { type: 'genHvac', maxRoomsOnGen: 1 } })
  // A condition picks the key `yes` or `no`, and `genOvrdeCondition` has an entry just for `yes`.
  // `mid` and `rear` name the keys in opposite order, so they come out differently, and the
  // condition of `front` cannot be read at all.
  const conditions = { front: 'nonsense(', mid: '$rootScope.appState::no::yes', rear: '$rootScope.appState::yes::no' }
  for (const [room, conditional] of Object.entries(conditions)) {
    Object.assign(hvacSvc.climateZones, { [room]: { genOvrdeZone: 2, genOvrdeCondition: { conditional, yes: true } } })
  }
  report('limit', 2)
  // The limit is the 1 of `maxRoomsOnGen`, although the report says 2. No zone rests yet, because
  // the generator is not running.
  expect([hvacSvc.roomLimitOnGen, hvacSvc.activeDisabled]).toEqual([1, ''])
  powerSvc.power.acPower = { genRun: true }
  // The value is the same 2 as before, so `Rear` can come from nothing but the running generator.
  report('limit', 2)
  expect(hvacSvc.activeDisabled).toBe('Rear')
})
