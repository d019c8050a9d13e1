/*
 * Sends values of a configured variable to the climate service and checks the rooms, floors,
 * schedules and key lists that they change. The type of the variable chooses how its value is
 * read, and its other properties say which rooms it concerns. withVariable builds a coach with
 * such a variable under the number 60 and adds tell, which sends a value of it.
 */
import { expect, test, vi } from 'vitest'
import type { ConfigPart } from '../../coach'
import { aClimate } from './aClimate'

/** A climate whose variable 60 tells something: `told` is a value of it. */
function withVariable(variable: object, changes: Record<string, object> = {}, document: ConfigPart = {}) {
  // The given properties come last so that a case can replace the room, or remove it with room:
  // undefined.
  const circuit = { refName: 'variable', room: 'mid', ...variable }
  const coach = aClimate(changes, { circuits: { cvCircuits: { circuits: { 60: circuit } } }, ...document })
  // The value starts at the third byte, after the number of the variable and a zero. Several bytes
  // can be given for types that need more than one.
  return Object.assign(coach, { tell: (...bytes: number[]) => coach.receive('15FCE', [60, 0, ...bytes]) })
}

// toMatchObject compares just the properties in the last column. In hvacModes the value is a set
// of bits: 0x1b and 0x0b differ in 0x10 alone, which here decides between a manual fan and the
// night mode. hpEnabled and aqEnabled replace the usual 3 and 2, so that 3 no longer matches
// either of them.
test.each<[string, object, number, object]>([
  ['hvacOpMode', {}, 0, { opMode: 'Off', statuses: { off: true } }],
  ['hvacOpMode', {}, 1, { opMode: 'Cool', statuses: { coolStatus: true } }],
  ['hvacOpMode', {}, 7, { opMode: { zone: 'off' }, statuses: { coolStatus: false } }],
  ['hvacOpMode', {}, 255, { opMode: 'Off' }],
  ['hvacGreeOpMode', {}, 10, { opMode: undefined, dehumidStatus: true, dehumidIndicator: true }],
  ['hvacModes', {}, 0x1b, { isManualFan: 'manual', nightStatus: false, statuses: { coolStatus: true } }],
  ['hvacModes', {}, 0x0b, { isManualFan: 'auto', nightStatus: true, nightIndicator: true }],
  ['hvacHpToggle', {}, 2, { hpToggle: 'aquaHot' }],
  ['hvacHpToggle', {}, 3, { hpToggle: 'heatPump' }],
  ['hvacHpToggle', { hpEnabled: 5, aqEnabled: 4 }, 3, { hpToggle: '' }],
  ['hvacSlider', {}, 60, { fanValue: 60, statuses: { fanSp: 'fanSlider' } }],
  ['hvacSecondStageHeat', {}, 1, { secondStageHeat: false }],
  ['hvacFanSpeed', {}, 2, { statuses: { fanSp: 'High' } }],
  ['hvacFanSpeed', { threeSp: true }, 2, { statuses: { fanSp: 'Med' } }],
  ['hvacFanSpeed', {}, 3, { statuses: { fanSp: '' } }],
])('%s %j at %i', (type, variable, value, zone) => {
  const { hvacSvc, tell } = withVariable({ type, ...variable })
  tell(value)
  expect(hvacSvc.climateZones.mid).toMatchObject(zone)
})

test('a make of air conditioner has speeds of its own, and others are no speeds', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const AirCon = { 1: { refName: 'mid', controller: 'houghton' } }
  const { hvacSvc, tell } = withVariable({ type: 'hvacFanSpeed' }, { AirCon })
  // 0x84 is Med for this make. 0x85 is no speed: it is warned of, and the last known speed stays.
  for (const value of [0x84, 0x85]) tell(value)
  expect(hvacSvc.climateZones.mid.statuses.fanSp).toBe('Med')
  expect(warn).toHaveBeenCalledWith('Houghton HVAC sending abnormal CV value', 0x85)
})

// The rooms before are front and mid, and front is on view.
test.each<[object, number[], string[], string]>([
  [{ room: 'rear' }, [1], ['front', 'mid', 'rear'], 'front'],
  [{ room: 'front' }, [0], ['mid'], 'mid'],
  [{ addRoom: ['rear'], removeRoom: ['front'] }, [1], ['mid', 'rear'], 'mid'],
  [{ addRoom: ['rear'], removeRoom: ['front'] }, [1, 0], ['mid', 'front'], 'mid'],
  [{ multiRoomOpt: { 1: 'mid', 2: 'rear' } }, [2], ['front', 'rear'], 'front'],
  [{ multiRoomOpt: { 1: 'mid', 2: 'rear' }, room: undefined }, [9], ['front', 'mid'], 'front'],
  [{ rooms: { 0: ['mid'], 1: ['loft', 'mid'] } }, [1], ['loft', 'front', 'mid'], 'front'],
  [{ rooms: { 0: ['mid'], 1: ['loft', 'mid'] } }, [1, 0], ['front', 'mid'], 'front'],
  [{ rooms: { 0: ['mid'], 1: ['loft'] } }, [5], ['front', 'mid'], 'front'],
  [{ roomsWhileEnabled: ['rear'] }, [1], ['rear'], 'rear'],
  [{ room: 'rear', activeZone: { 1: 'rear' } }, [1], ['front', 'mid', 'rear'], 'rear'],
])('the variable %j at %j leaves keys for %j', (variable, values, rooms, onView) => {
  const lists = { hvacButtons: ['front', 'mid'], thermostats: ['front', 'mid'] }
  // Without a room of its own, a case would get mid from withVariable; undefined prevents that.
  const { hvacSvc, RootState, tell } = withVariable({ type: 'hvacButtons', room: undefined, ...variable }, {}, lists)
  // Values are told one after another, since some cases undo the first: with addRoom and
  // removeRoom, 1 puts rear in the place of front, and 0 brings front back at the end of the list.
  // A value without an entry, such as 9 in multiRoomOpt, changes nothing.
  for (const value of values) tell(value)
  expect(RootState.hvacButtons).toEqual(rooms)
  // When the room on view loses its key, the first one left takes its place; front does not come
  // back into view just because it returns to the list.
  expect(hvacSvc.currentHvacZone).toBe(onView)
})

test('a variable that is only told again leaves the room on view that the owner has chosen since', () => {
  const { hvacSvc, tell } = withVariable({ type: 'hvacButtons', room: 'rear', activeZone: { 1: 'rear' } })
  // The owner goes back to front before each value. The first 1 shows rear, a repeated 1 is no
  // change and leaves front, 0 has no entry in activeZone, and the 1 after it is a change again.
  const onView = [1, 1, 0, 1].map(value => {
    hvacSvc.currentHvacZone = 'front'
    tell(value)
    return hvacSvc.currentHvacZone
  })
  expect(onView).toEqual(['rear', 'front', 'front', 'rear'])
})

// In the last case 255 counts as disabled, so the list for that replaces the one that the 1 before
// has set.
test.each<[object, number[], string[]]>([
  [{}, [1], ['front', 'mid', 'rear']],
  [{ room: 'front' }, [0], ['mid']],
  [{ add: ['rear'], remove: ['mid'] }, [1], ['front', 'rear']],
  [{ thermostatsWhileEnabled: ['mid'], thermostatsWhileDisabled: ['rear'] }, [1, 255], ['rear']],
])('the home screen shows the rooms of the variable %j at %j: %j', (variable, values, rooms) => {
  const { hvacSvc, tell } = withVariable(
    { type: 'hvacThermostats', room: 'rear', ...variable },
    {},
    { thermostats: ['front', 'mid'] },
  )
  for (const value of values) tell(value)
  expect(hvacSvc.thermostats).toEqual(rooms)
})

// A basic floor is off at 0 and at anything above 100, while the advanced type is off at 0 and 255
// and then shows 0. What lies above max is cut to it: 20 and 150 both become 10. The case of the
// type does not matter.
test.each([
  ['basic', 0, 'OFF', false],
  ['basic', 101, 'OFF', false],
  ['basic', 20, 10, true],
  ['floorHeatAdvanced', 150, 10, true],
  ['floorheatadvanced', 0, 0, false],
  ['floorheatadvanced', 255, 0, false],
])('a floor of type %s at the set point %i', (type, value, temp, state) => {
  const floorheat = { zones: { mid: { zone: 4, max: 10, type } } }
  const { hvacSvc, tell } = withVariable({ type: 'hvacFloorHeatSetPoint' }, { floorheat })
  tell(value)
  expect(hvacSvc.Hvac.floorHeat?.zones.mid).toMatchObject({ temp, state, waitingForNewMessage: false })
})

// A start time is two bytes, low one first, and counts minutes: 0x0479 is 1145, or 19 hours and 5
// minutes. When a period is enabled, the first byte tells that and the fifth that it is running
// now.
test.each<[string, number[], object]>([
  ['midFloorDayStartTime', [0x79, 0x04], { startTime: '7:05 PM' }],
  ['MidDayTemp', [5], { temp: 5 }],
  ['midDayEnable', [1, 0, 0, 0, 1], { enabled: true, active: true }],
])('a schedule is told by variables such as %s', (refName, value, period) => {
  const schedule = { timeOfDay: { Day: {} } }
  // One name begins with the other, so that a variable for midFloor could be mistaken for one of
  // mid.
  const floorheat = { zones: { midFloor: { zone: 4, schedule }, mid: { zone: 5, schedule } } }
  const room = refName.startsWith('midFloor') ? 'midFloor' : 'mid'
  const { hvacSvc, tell } = withVariable({ type: 'hvacFloorHeatSchedule', refName, room, time: 'Day' }, { floorheat })
  tell(...value)
  expect(hvacSvc.Hvac.floorHeat?.zones[room].schedule?.timeOfDay.Day).toMatchObject(period)
})

test('while a schedule runs the climate, no other variable counts', () => {
  const { hvacSvc, tell } = withVariable({ type: 'hvacOpMode' })
  // The third byte switches the schedule on or off. While it is on, tell(1) has no effect; after
  // it has ended, the same value sets the mode.
  hvacSvc.processCV({ refName: 'schedule', type: 'hvacScheduleMode' }, [61, 0, 1, 0, 0, 0, 0, 0])
  tell(1)
  expect(hvacSvc.climateZones.mid.opMode).toBeUndefined()
  hvacSvc.processCV({ refName: 'schedule', type: 'hvacScheduleMode' }, [61, 0, 0, 0, 0, 0, 0, 0])
  tell(1)
  expect(hvacSvc.climateZones.mid.opMode).toBe('Cool')
})

// In the first case two rooms trade names, which goes wrong if the second renaming sees the result
// of the first. Lists of unequal length rename nothing, and neither does the value 0.
test.each([
  [{ room: ['front', 'mid'], newRefName: ['mid', 'front'] }, 1, ['mid', 'front', 'rear']],
  [{ room: ['front', 'mid'], newRefName: ['mid'] }, 1, ['front', 'mid', 'rear']],
  [{ room: 'rear', newRefName: 'loft' }, 1, ['front', 'mid', 'loft']],
  [{ room: 'rear', newRefName: 'loft' }, 0, ['front', 'mid', 'rear']],
])('the variable %j at %i leaves air conditioners for %j', (variable, value, rooms) => {
  // Keeps errors that a case may log out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const AirCon = { 1: { refName: 'front' }, 2: { refName: 'mid' }, 3: { refName: 'rear' } }
  const { hvacSvc, tell } = withVariable({ type: 'hvacAirCon', ...variable }, { AirCon })
  tell(value)
  expect(Object.values(hvacSvc.Hvac.AirCon ?? {}).map(({ refName }) => refName)).toEqual(rooms)
})
