/*
 * Steps and switches heated floors and records the names of the commands that would go out, in
 * place of real frames. `withFloors` puts a spy on `canHandler`, so a floor changes only through
 * the controller, through `receive` or by direct assignment. Simple floors wait for an answer
 * between steps, whereas floors of type `floorHeatAdvanced` do not. The waits run on a faked clock
 * that the tests move forward themselves.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'

/**
 * Each command carries its own name behind `can,`, which the spy cuts off again with `slice(4)`.
 */
const commands = Object.fromEntries(['on', 'off', 'setUp', 'setDown'].map(name => [name, [`can,${name}`]]))

/** A coach with heated floors, and the names of the commands that they have been sent. */
function withFloors(floors: Record<string, object>) {
  // A floor's number is its position in the argument, so the first one answers to 0 on the bus.
  // Its own fields come last and may replace the number or a command.
  const zones = Object.entries(floors).map(([name, floor], i) => [name, { zone: i, ...commands, ...floor }])
  const startTime = { refName: 'bathDayStartTime', type: 'hvacFloorHeatSchedule', room: 'bath', time: 'day' }
  const coach = aCoach({
    Hvac: { floorHeat: { zones: Object.fromEntries(zones) } },
    circuits: { agsStatus: { circuits: { 203: startTime } } },
  })
  const sent: string[] = []
  vi.spyOn(coach.dgnSvc, 'canHandler').mockImplementation(list => void sent.push(String(list).slice(4)))
  return { ...coach, ctr: coach.floorHeatCtr, floors: coach.hvacSvc.Hvac.floorHeat?.zones ?? {}, stepped: sent }
}

// The ends of the scale are special: down from level 1 sends `off`, up from off sends `on`, and
// neither changes the level shown. At `max` nothing is sent, and an unknown level is stepped
// without being counted.
test.each<[string, object, 'up' | 'down', string[], unknown]>([
  ['is on', { state: true, temp: 3 }, 'up', ['setUp'], 4],
  ['is on', { state: true, temp: 3 }, 'down', ['setDown'], 2],
  ['is at its highest level', { state: true, temp: 5 }, 'up', [], 5],
  ['is at its lowest level', { state: true, temp: 1 }, 'down', ['off'], 1],
  ['is off', { state: false, temp: 'OFF' }, 'up', ['on'], 'OFF'],
  ['is off', { state: false, temp: 'OFF' }, 'down', [], 'OFF'],
  ['has not told its level yet', { state: true, temp: '-' }, 'up', ['setUp'], '-'],
])('a floor that %s %o goes %s', (_, state, direction, expected, shown) => {
  const { ctr, floors, stepped } = withFloors({ bath: { max: 5 } })
  Object.assign(floors.bath, state)
  ctr.step(floors.bath, direction)
  expect([stepped, floors.bath.temp]).toEqual([expected, shown])
})

test('a floor waits for its new level before the next step, and no other floor waits with it', () => {
  const { ctr, floors, stepped } = withFloors({ bath: { max: 9 }, hall: { max: 9 } })
  for (const floor of Object.values(floors)) Object.assign(floor, { state: true, temp: 3 })
  const step = () => {
    // Emptied in place, because the spy goes on pushing into this same array.
    stepped.length = 0
    for (const floor of Object.values(floors)) ctr.step(floor, 'up')
    return stepped.length
  }
  expect([step(), step()]).toEqual([2, 0])
  vi.advanceTimersByTime(1000)
  // Stands for the answer of `hall`, which may step again at once while `bath` still waits.
  floors.hall.waitingForNewMessage = false
  expect(step()).toBe(1)
  vi.advanceTimersByTime(600)
  // Now 1600 ms have passed since `bath` stepped, so its wait has run out. `hall` stepped only 600
  // ms ago and must still wait: the timer of its first step may not end the second wait.
  expect(step()).toBe(1)
})

test('a time of the schedule is stepped until it tells the last step, or keeps silent for too long', () => {
  const time = { startTimeUp: ['can,startTimeUp'] }
  const { ctr, floors, receive, stepped } = withFloors({
    bath: { schedule: { timeOfDay: { day: { canMessages: time } } } },
  })
  const day = floors.bath.schedule?.timeOfDay.day ?? {}
  const step = () => {
    ctr.stepTime(day, 'startTimeUp')
    return ctr.steppedTime === day
  }
  expect([step(), stepped]).toEqual([true, ['startTimeUp']])
  // The value counts minutes from midnight, so 65 is 1:05 AM. Its arrival also ends the stepping,
  // as 1500 ms of silence do below.
  receive('15FCE', [203, 0, 65, 0])
  expect([day.startTime, ctr.steppedTime]).toEqual(['1:05 AM', undefined])
  step()
  vi.advanceTimersByTime(1500)
  expect(ctr.steppedTime).toBe(undefined)
})

test('a floor with a thermostat steps its temperature as often as it is touched', () => {
  const { ctr, floors, stepped } = withFloors({ bath: { type: 'floorHeatAdvanced', max: 10 } })
  floors.bath.temp = 70
  // No answer comes between the touches, yet all three are sent and counted, from 70 to 73.
  for (const _ of [1, 2, 3]) ctr.step(floors.bath, 'up')
  expect([stepped.length, floors.bath.temp]).toEqual([3, 73])
})

// Only with `jurnMode` does a lit floor get `off`; otherwise the same `on` command serves for both
// directions.
test.each([
  [{}, ['on']],
  [{ jurnMode: true }, ['off']],
  [{ type: 'showTemp' }, []],
])('the power key of a floor that is on: %o', (floor, expected) => {
  const { ctr, floors, stepped } = withFloors({ bath: floor })
  floors.bath.state = true
  ctr.btnFloor(floors.bath)
  expect(stepped).toEqual(expected)
})

test('a power key that is touched quickly switches to and fro, whatever the floor still reports', () => {
  const { ctr, floors, receive, stepped } = withFloors({ bath: { type: 'floorHeatAdvanced', jurnMode: true } })
  // The reports 0, 0, 1 trail behind the touches. Were the first 0 believed, the second touch
  // would send `on` again instead of `off`.
  for (const older of [0, 0, 1]) {
    ctr.btnFloor(floors.bath)
    receive('1FFE2', [0, older])
  }
  expect([stepped, floors.bath.state]).toEqual([['on', 'off', 'on'], true])
  // This report contradicts the last touch, so it takes effect only when the touch has had its
  // three seconds.
  receive('1FFE2', [0, 0])
  vi.advanceTimersByTime(3000)
  expect(floors.bath.state).toBe(false)
})

test('an option of the coach tells which floors it has; without any option "hide" does', () => {
  const floors = { bath: { hide: true }, hall: {}, attic: {} }
  const { ctr, dgnSvc } = withFloors(floors)
  const shown = () => ctr.floors.map(([name]) => name)
  expect(shown()).toEqual(['hall', 'attic'])
  // An option is found by the floor's name with `FloorHeat` behind it. As soon as one exists,
  // `hide` no longer counts, which brings `bath` back.
  dgnSvc.disableOptions.hallFloorHeat = { refName: 'hallFloorHeat', disable: true, state: false }
  expect(shown()).toEqual(['bath', 'attic'])
})
