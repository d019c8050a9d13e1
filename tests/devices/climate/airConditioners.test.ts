/*
 * Sends frames of air conditioners and heat pumps to a coach and checks what the indicators of a
 * room show, for the makes that report in different ways. The first byte is the number of the
 * unit, and AirCon says which room and which make belong to it. The same bytes can thus mean
 * different things: the controller decides whether the mode or a later byte tells that a unit
 * cools.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'

const DGN = { status: { HEAT_PUMP_STATUS: 'FF9B', ROOF_FAN_STATUS_1: 'FEA7' } }
const [COOLING, HEATING] = ['1FFE1', '1FF9B']

/** A room whose unit has the number 1, as its thermostat. */
function aRoom(controller?: string, zone: object = {}) {
  const { RootState, hvacSvc, receive } = aCoach({
    DGN,
    Hvac: { front: { zone: '1', ...zone }, AirCon: { 1: { refName: 'front', controller } } },
    circuits: { acLoad: { circuits: { 9: { refName: 'blockHeaterStatus' } } } },
  })
  const told = () => {
    const { AC, HP, fan } = hvacSvc.climateZones.front.indicators
    // Words for what is not running are false and are filtered out, so that a unit at rest leaves
    // just its fan speed, as in 'off'.
    return [AC.status && 'cools', HP.status && 'heats', fan.status && 'fan', fan.speed].filter(Boolean).join(' ')
  }
  return { told, receive, isBlockHeaterDisabled: () => RootState.circuits.blockHeaterStatus.disabled }
}

type Frames = [dgn: string, data: number[]][]

// Without a make the second byte is the mode (1 cools, 3 heats, 4 runs the fan) and the fifth the
// fan: 100 is Low, 150 Med, 200 High. For aventa, 100 is already Med, and the sixth byte, 200,
// tells of cooling. A heating frame tells of it in its fourth byte.
test.each<[make: string | undefined, frames: Frames, told: string]>([
  [undefined, [[COOLING, [1, 1, 0, 0, 100, 0]]], 'cools Low'],
  [undefined, [[COOLING, [1, 4, 0, 0, 200, 0]]], 'fan High'],
  [undefined, [[COOLING, [1, 3, 0, 0, 150, 0]]], 'heats Med'],
  ['standard', [[COOLING, [1, 0, 0, 0, 50, 200]]], 'off'],
  // Their mode says nothing.
  ['aventa', [[COOLING, [1, 1, 0, 0, 50, 0]]], 'Low'],
  ['aventa', [[COOLING, [1, 0, 0, 0, 100, 200]]], 'cools Med'],
  // Its heat pump tells of itself, by the number of the thermostat.
  [
    'ge',
    [
      [HEATING, [1, 0, 0, 200]],
      [COOLING, [1, 0, 0, 0, 100, 0]],
    ],
    'heats Low',
  ],
  [
    'ge',
    [
      [HEATING, [1, 0, 0, 200]],
      [HEATING, [1, 0, 0, 100]],
    ],
    'heats off',
  ],
  [
    'GE',
    [
      [HEATING, [1, 0, 0, 200]],
      [COOLING, [1, 1, 0, 0, 100, 0]],
    ],
    'cools Low',
  ],
  ['aventa', [[HEATING, [1, 0, 0, 200]]], 'off'],
  ['gree', [[COOLING, [1, 0, 0, 0, 200, 200]]], 'cools fan Turbo'],
  ['gree', [[COOLING, [1, 0, 0, 0, 200, 0]]], 'fan High'],
  ['gree', [[HEATING, [1, 0, 0, 200, 0, 0, 132]]], 'heats fan High'],
  // The unit that runs tells of the fan.
  [
    'houghton',
    [
      [HEATING, [1, 0, 0, 200, 0, 0, 66]],
      [COOLING, [1, 0, 0, 0, 132, 0]],
    ],
    'heats fan Low',
  ],
  [
    'houghton',
    [
      [COOLING, [1, 0, 0, 0, 132, 200]],
      [HEATING, [1, 0, 0, 0, 0, 0, 0]],
    ],
    'cools fan Med',
  ],
])('a unit of the make %s that says %j: %s', (make, frames, expected) => {
  const { told, receive } = aRoom(make)
  // The order of frames matters. For houghton, the idle cooling frame that comes second, with the
  // fan at 132, must not replace the Low that the heat pump has reported.
  for (const frame of frames) receive(...frame)
  expect(told()).toBe(expected)
})

test('while an air conditioner cools, the engine cannot be heated', () => {
  const { receive, isBlockHeaterDisabled } = aRoom()
  receive(COOLING, [1, 1, 0, 0, 100, 0])
  expect(isBlockHeaterDisabled()).toBe(true)
  vi.advanceTimersByTime(1100)
  // Mode 0 ends the cooling and frees the block heater again.
  receive(COOLING, [1, 0, 0, 0, 0, 0])
  expect(isBlockHeaterDisabled()).toBe(false)
})

test('a unit beside a TM510 controller tells only what begins', () => {
  const { told, receive } = aRoom(undefined, { tm510Zone: '1' })
  receive(COOLING, [1, 1, 0, 0, 100, 0])
  receive(COOLING, [1, 0, 0, 0, 0, 0])
  // The second frame sets the fan to Off but does not take back the cooling, which is what
  // tm510Zone changes.
  expect(told()).toBe('cools Off')
})

test('the fan of a Gree unit swings while it is forced on', () => {
  const { RootState, receive } = aCoach({
    DGN,
    Hvac: { front: {}, AirCon: { 1: { refName: 'front', controller: 'gree' }, 2: { refName: 'rear' } } },
    circuits: { acLoad: { circuits: { 9: { refName: 'swingFan', room: 'front' } } } },
  })
  // 0x05 and 0x01 differ in one bit, and that bit makes the fan swing. The frame for unit 2
  // belongs to the rear room, so the state of front stays true until unit 1 itself reports 0x01.
  const swingsAfter = (data: number[]) => {
    receive('1FEA7', data)
    return RootState.circuits.swingFan.state
  }
  expect(
    [
      [1, 0x05],
      [2, 0x01],
      [1, 0x01],
    ].map(swingsAfter),
  ).toEqual([true, true, false])
})
