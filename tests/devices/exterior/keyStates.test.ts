import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../../app/build'
import type { KeyState } from '../../../app/devices/exterior/keyStates'
import { aCoach, type Coach } from '../../coach'
import { touchKey } from '../../finger'

const entry = (type: string) => ({ type, message: 'locked', condition: { ignitionSwitchStatus: false } })

/** A coach whose machinery of a type has these buttons. All of it waits for the ignition to be off, as it is. */
function withButtons(type: string, buttons: Record<string, object>, moduleType = 'vardane') {
  const circuits = Object.entries(buttons).map(([refName, fields], i) => [i + 1, { refName, type, ...fields }])
  const coach = aCoach(
    {
      circuits: {
        dcDim: { circuits: Object.fromEntries(circuits) },
        dummyPGN: { circuits: { 7: { refName: 'dmBedRaisedStatus', system: ['bed'] } } },
      },
      warningMessages: {
        slide: entry('slide'),
        awning: entry('awning'),
        machine: entry('machine'),
        lift: entry('lift'),
      },
    },
    { build: { ...buildSettings, moduleType } },
  )
  coach.exteriorSvc.exteriorPage = type === 'awning' ? 'awning' : 'slide'
  ignition(0)(coach)
  return coach
}

type Change = (coach: Coach) => void

const ignition =
  (on: number): Change =>
  ({ receive }) =>
    receive('1FFF4', [0, 255, 255, 255, 255, 0xfc | on])
const lockOutput: Change = ({ receive }) => receive('1FEDA', [1, 0, 0, 253])

const changes = {
  'at first': () => {},
  'with the ignition on': ignition(1),
  'with its output locked': lockOutput,
  'with both': coach => {
    ignition(1)(coach)
    lockOutput(coach)
  },
  'with its lock closed': ({ receive }) => receive('1FEDA', [5, 0, 200]),
  'with the bed up': ({ receive }) => receive('1FFB8', [7, 1]),
  'with the bed down': ({ receive }) => receive('1FFB8', [7, 0]),
  'with the bed over the slide up': ({ backendSvc }) => Object.assign(backendSvc, { bedLiftStatus: 'hideButton' }),
} satisfies Record<string, Change>

const slideLock = (fields: object) => ({
  sofaExtend: fields,
  sofaRetract: fields,
  frontLock: { type: 'slideLock' },
  frontLockStatus: { type: 'status' },
  frontLockIndicator: { type: 'status', lock: true, target: 'sofaExtend' },
})
/** The same, where the configuration has written a number. */
const frontLockIndicator = { type: 'status', lock: 1, target: 'sofaExtend' }
const fourButtons = (fields = {}) => ({ doorExt: fields, doorRet: {}, doorTiltFront: {}, doorTiltRear: {} })

test.each<[type: string, buttons: Record<string, object>, keyof typeof changes, refName: string, KeyState]>([
  ['slide', { sofaExtend: { lockOut: true } }, 'at first', 'sofaExtend', 'free'],
  ['slide', { sofaExtend: { lockOut: true } }, 'with the ignition on', 'sofaExtend', 'locked'],
  ['slide', { sofaExtend: { lockOut: 'true' } }, 'with the ignition on', 'sofaExtend', 'locked'],
  ['slide', { sofaExtend: { lockOut: 1 } }, 'with the ignition on', 'sofaExtend', 'locked'],
  ['slide', { sofaExtend: { parkBrakeDependant: true } }, 'with the ignition on', 'sofaExtend', 'locked'],
  ['slide', { sofaExtend: {} }, 'with the ignition on', 'sofaExtend', 'free'],
  ['slide', { sofaExtend: {} }, 'with its output locked', 'sofaExtend', 'locked'],
  ['slide', { sofaExtend: {} }, 'at first', 'sofaRetract', 'empty'],
  ['slide', slideLock({ lockOut: true }), 'with its lock closed', 'sofaExtend', 'locked'],
  ['slide', slideLock({ lockOut: true }), 'with its lock closed', 'sofaRetract', 'locked'],
  ['slide', { ...slideLock({}), frontLockIndicator }, 'with its lock closed', 'sofaExtend', 'empty'],
  ['slide', slideLock({}), 'with its lock closed', 'sofaExtend', 'empty'],
  ['slide', slideLock({}), 'with its lock closed', 'sofaRetract', 'free'],
  ['slide', { bedRetract: { dmBedRaisedStatus: true } }, 'with the bed down', 'bedRetract', 'raiseBed'],
  ['slide', { bedRetract: { dmBedRaisedStatus: false } }, 'with the bed up', 'bedRetract', 'free'],
  ['slide', { bedRetract: { dmBedRaisedStatus: 0 } }, 'at first', 'bedRetract', 'raiseBed'],
  ['slide', { bedRetract: { bedLift: {} } }, 'at first', 'bedRetract', 'askForBed'],

  ['machine', { bunkExtend: { lockOut: true } }, 'with the ignition on', 'bunkExtend', 'locked'],
  ['machine', { bunkRetract: {} }, 'with the ignition on', 'bunkRetract', 'locked'],
  ['machine', { doorStopRetract: {} }, 'with the ignition on', 'doorStopRetract', 'locked'],
  ['machine', { bunkStopNow: {} }, 'with the ignition on', 'bunkStopNow', 'free'],
  ['machine', { bunkRetract: { dmBedRaisedStatus: true } }, 'at first', 'bunkRetract', 'raiseBed'],
  ['machine', { bunkRetract: { dmBedRaisedStatus: true } }, 'with the bed up', 'bunkRetract', 'free'],
  ['machine', { bunkRetract: { bedLift: true } }, 'at first', 'bunkRetract', 'askForBed'],
  ['machine', { bunkRetract: { bedLift: true } }, 'with the bed over the slide up', 'bunkRetract', 'askForBed'],

  ['awning', { doorExt: {}, doorRet: {} }, 'with the ignition on', 'doorExt', 'locked'],
  ['awning', { doorExt: {}, doorRet: {} }, 'with the ignition on', 'doorRet', 'free'],
  ['awning', { doorExt: {}, ignitionOverride: { type: 'x' } }, 'with the ignition on', 'doorExt', 'free'],
  ['awning', { doorExt: { lockOut: true }, doorRet: {}, doorStop: {} }, 'with the ignition on', 'doorRet', 'free'],
  [
    'awning',
    { doorExt: { lockOut: true }, doorRet: { lockThreeButtonRet: true }, doorStop: {} },
    'with the ignition on',
    'doorRet',
    'locked',
  ],
  ['awning', fourButtons(), 'with its output locked', 'doorExt', 'free'],
  ['awning', { ...fourButtons(), ignitionOverride: { type: 'x' } }, 'with both', 'doorExt', 'locked'],
  ['awning', { ...fourButtons({ unlock: ['x'] }), ignitionOverride: { type: 'x' } }, 'with both', 'doorExt', 'unlock'],
  ['awning', { doorToggle: { lockOut: true } }, 'with the ignition on', 'doorToggle', 'locked'],
  ['awning', { doorToggle: { lockOut: true }, doorExt: {} }, 'at first', 'doorToggle', 'empty'],

  ['lift', { cargoExt: {} }, 'with the ignition on', 'cargoExt', 'locked'],
  ['lift', { cargoUp: { lockOut: true } }, 'with the ignition on', 'cargoUp', 'locked'],
  ['lift', { cargoUp: {} }, 'with the ignition on', 'cargoUp', 'free'],
  ['lift', { cargoUp: { lockOut: 'false' } }, 'with the ignition on', 'cargoUp', 'free'],
  ['lift', { cargoUp: { lockOut: true, lockStatus: 'gate' }, gate: { type: 'x' } }, 'at first', 'cargoUp', 'empty'],
  ['lift', { bunkTvLift: {} }, 'at first', 'bunkTvLift', 'free'],

  // The keys of the home screen
  ['action', { bedLiftLower: {} }, 'at first', 'bedLiftLower', 'free'],
  ['action', { bedLiftLower: { lockOut: true } }, 'with the ignition on', 'bedLiftLower', 'locked'],
  // A kind of machinery that nobody has taught how its keys stand
  ['crane', { bikeExtend: {} }, 'at first', 'bikeExtend', 'locked'],
])('a %s of %j %s: %s is %s', (type, buttons, change, refName, expected) => {
  const coach = withButtons(type, buttons)
  changes[change](coach)
  expect(coach.exteriorCtrl.keyState(refName)).toBe(expected)
})

test('a circuit that also has a key on the home screen is locked there as on its own page', () => {
  const porch = { type: 'light' }
  const coach = withButtons('lift', {
    cargoUp: { type: ['lift', 'homeUtilities'], lockOut: true },
    cargoStop: {},
    porch,
  })
  const { SocketSvc, exteriorCtrl } = coach
  const locked = () => ['cargoUp', 'cargoStop', 'porch'].filter(refName => exteriorCtrl.isLockedMachinery(refName))
  expect(locked()).toEqual([])
  ignition(1)(coach)
  expect(locked()).toEqual(['cargoUp'])
  ignition(0)(coach)
  Object.assign(SocketSvc, { activeSocket: () => 'remote' })
  expect(locked()).toEqual(['cargoUp'])
})

test.each<[string, Change]>([
  ['for ten seconds', () => vi.advanceTimersByTime(10_000)],
  ['until the phone is put away', ({ platform }) => platform.raise('pause')],
])('the word of the owner that the bed is up counts %s', (_, end) => {
  const coach = withButtons('slide', { bedRetract: { bedLift: {} } })
  const { exteriorCtrl } = coach
  exteriorCtrl.bedLiftYes()
  expect(exteriorCtrl.keyState('bedRetract')).toBe('free')
  end(coach)
  expect(exteriorCtrl.keyState('bedRetract')).toBe('askForBed')
})

test.each([
  ['jurn', 'slide'],
  ['vardane', 'lift'],
] as const)('that word is forgotten once a bed moves (%s)', (moduleType, kind) => {
  const coach = withButtons('bedlift', { bedUp: {}, bedDown: {} }, moduleType)
  const { exteriorCtrl } = coach
  exteriorCtrl.bedLiftYes()
  touchKey(coach, exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey(kind, 'bedDown'))).lift()
  expect(exteriorCtrl.bypass).toBe(false)
})

test('a bed comes down only into an open slide, and not while its output is locked', () => {
  const coach = withButtons('bedlift', { bedUp: { dmBedSlideExtendStatus: false }, bedDown: {} }, 'jurn')
  const states = () => ['bedUp', 'bedDown'].map(key => coach.exteriorCtrl.keyState(key))
  expect(states()).toEqual(['free', 'openSlide'])
  lockOutput(coach)
  expect(states()).toEqual(['locked', 'openSlide'])
})
