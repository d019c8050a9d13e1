/*
 * Builds coaches from fragments of configuration and reads back what the climate service has
 * derived from them: which rooms count as zones, which numbers and keys they have, and what
 * becomes of odd settings. Most tests hand `aCoach` an `Hvac` section put together with `zone`,
 * whose last argument overrides the defaults. Apart from the silenced console, nothing is pressed
 * or received here, so the results come from setup alone.
 */
import { expect, test, vi } from 'vitest'
import config from '../../../app/json/config.json'
import { aCoach } from '../../coach'
import { aClimate } from './aClimate'

/** A zone that can do everything, at a thermostat of its own. */
const zone = (number: string, more: object = {}) => ({
  zone: number,
  thermostatCircuit: number,
  canMessages: {},
  ...more,
})

/**
 * Keeps console.error quiet while the action runs and then puts the real one back. It returns
 * nothing, so the expectations have to stand inside the action.
 */
const errorsOf = (action: () => void) => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  action()
  error.mockRestore()
}

test('every number on the bus leads to a zone, a floor or the rooms of a sensor', () => {
  const { Hvac, hvacButtons, thermostats, blockHeater } = config as unknown as Record<string, never>
  const { hvacSvc, RootState } = aCoach({ Hvac, hvacButtons, thermostats, blockHeater })
  // Rooms and floors draw on one range of numbers: 4 and 5 are missing here because the two heated
  // floors hold them.
  expect(hvacSvc.zones).toEqual({ 0: 'frontAH', 1: 'mid', 2: 'rear', 3: 'rearAH', 6: 'frontHP' })
  expect(hvacSvc.floorHeatZoneNumbers).toEqual({ 4: 'front', 5: 'rear' })
  expect(hvacSvc.Hvac.rooms).toEqual({ 0: ['front'], 1: ['mid'], 2: ['rear'] })
  expect(hvacSvc.hvacButtons).toEqual(['front', 'mid', 'rear', 'floorHeat'])
  expect(RootState.blockHeater).toBe(true)
  expect(hvacSvc.blockHeaterInfo).toMatchObject({ on: 'ON', off: 'OFF', conditions: { ac: true } })
  expect(hvacSvc.Hvac.floorHeat?.zones.front.components).toMatchObject({ setpoint: 'num', powerButton: true })
})

test('only rooms are zones, whatever else stands among them', () => {
  // `AirCon` and `sharedZones` stand beside the room in the same section, so neither may turn up
  // as a zone or get a sensor notification.
  const Hvac = { front: zone('01', { type: 'basic' }), AirCon: { 1: { refName: 'front' } }, sharedZones: {} }
  const { hvacSvc, messageCenterSvc } = aCoach({ Hvac })
  expect(Object.keys(hvacSvc.climateZones)).toEqual(['front'])
  expect(Object.keys(messageCenterSvc.notificationGroupList.hvac.notifications)).toEqual(['fronttempSensor'])
  expect(hvacSvc.overAllHvacType).toBe('advanced')
})

test('the list of the floor plan is in force, and the zone on view comes from it', () => {
  // `nullhvacButtons` wins over `hvacButtons`. Its `floorheat` comes out as `floorHeat` and moves
  // behind the rooms, which makes `rear` the first entry and the zone on view.
  const given = { hvacButtons: ['front', 'rear'], Lhvac: 1, nullhvacButtons: ['floorheat', 'rear'] }
  const { hvacSvc } = aCoach({ Hvac: { front: zone('0'), rear: zone('1') }, ...given })
  expect(hvacSvc.hvacButtons).toEqual(['rear', 'floorHeat'])
  expect([hvacSvc.currentHvacZone, hvacSvc.singleZone]).toEqual(['rear', false])
})

// Commands alone are not enough: `hideAuto` takes away the off key too, and a zone that both cools
// and heats gets its auto key in these rows only once `AHZone` is given.
test.each([
  [{ auto: ['a'], roomOff: ['o'] }, {}, 'both'],
  [{ auto: ['a'], roomOff: ['o'] }, { hideAuto: true }, false],
  [{ autoNoHP: ['a'] }, { coolable: true, heatPump: '1 === 1' }, 'auto'],
  [{ auto: ['a'] }, { coolable: true, heatable: true }, false],
  [{ auto: ['a'] }, { coolable: true, heatable: true, AHZone: '03' }, 'auto'],
  [{ roomOff: ['o'] }, {}, 'off'],
  [{}, {}, false],
])('with the commands %j, a zone %j has these keys: %s', (canMessages, more, keys) => {
  const { hvacSvc } = aCoach({ Hvac: { front: zone('00', { canMessages, ...more }) } })
  expect(hvacSvc.climateZones.front.autoOrOff).toBe(keys)
})

test('a TM510 controller finds its zone by a digit from 1 to 4', () => {
  // '03' is read as 3, '5' lies out of range, and the 4 that is a number instead of a string is
  // left out as well.
  const Hvac = {
    front: zone('0', { tm510Zone: '03' }),
    mid: zone('1', { tm510Zone: '5' }),
    rear: zone('2', { tm510Zone: 4 }),
  }
  const { hvacSvc } = aCoach({ Hvac })
  expect(hvacSvc.tm510Zones).toEqual({ 3: 'front' })
})

test('a zone of an unknown kind is shown, and said to be one', () => {
  errorsOf(() => {
    const { hvacSvc, SocketSvc } = aCoach({ Hvac: { front: zone('0', { type: 'nonRvc' }) } })
    expect(hvacSvc.climateZones.front.components.setpoint).toBe(true)
    expect(SocketSvc.compiledErrors.map(({ error }) => error)).toContain('No HVAC type defined')
  })
})

test('a setting that is none costs the climate nothing', () => {
  // `true` is no list of rooms, so there is nothing to sync with, yet the three mode keys of the
  // room remain.
  const { RootState, hvacPaneCtrl } = aClimate({ mid: { hvacRoomsToSync: true } }, { blockHeater: false })
  expect(RootState.blockHeater).toBe(false)
  expect([hvacPaneCtrl.hasSync('mid'), hvacPaneCtrl.modeKeys('mid').length]).toEqual([false, 3])
})
