/*
 * Checks the climate of the simulated coach, first on the bus and then through a whole panel. The
 * tests on the bus send thermostat commands, let the coach advance and compare room temperatures
 * and frames. Because an hour of the day passes in a minute, 60 seconds are enough for a room to
 * warm up or cool down. The last two tests work the keys of the panel and wait until its screen
 * and the thermostats agree.
 */
import { expect, test, vi } from 'vitest'
import { aHeardCoach } from './aHeardCoach'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

/** A coach at nine in the morning, whose day passes 60 times as fast as the clock. */
function aCoach() {
  const { coach, latest } = aHeardCoach('usual')
  coach.advance(6)
  return {
    coach,
    mid: coach.climate.find('mid'),
    latest,
    // Only sends; nothing comes of it until the coach is advanced.
    command: (...bytes: number[]) => coach.send('1FEF9', bytes),
  }
}

const [COOL, HEAT] = [0xf1, 0xf2]

test('an air conditioner cools its room to the set point and rests; a step is one degree', () => {
  const { coach, mid, latest, command } = aCoach()
  command(1, COOL)
  // FF leaves a byte as it is, so this changes nothing but the sixth byte, whose F9 is the step of
  // one degree.
  command(1, 0xff, 0xff, 0xff, 0xff, 0xf9, 0xff)
  coach.advance(5)
  // 74 °F, its fan at 100 %, and the relay of the compressor on
  expect([latest('1FFE2 01'), latest('1FEDA 2C')]).toEqual([
    '1FFE2 01 01 C8 0F 25 0F 25 FF',
    expect.stringMatching(/^1FEDA 2C FF C8/),
  ])
  coach.advance(25)
  // After 30 seconds in all, half an hour of the day, the room is cool enough for the unit to have
  // stopped by itself.
  expect(mid.running).toBeUndefined()
  expect(mid.temperature).toBeLessThan(24)
  expect(latest('1FEDA 2C')).toMatch(/^1FEDA 2C FF 00/)
})

test('without power an air conditioner is shed and rests, and its room warms up', () => {
  const { coach, mid, latest, command } = aCoach()
  // Power goes before the command, so the unit is asked to cool but may never start.
  coach.shore(false)
  command(1, COOL)
  const before = mid.temperature
  coach.advance(60)
  expect(latest('1FFBF 02')).toMatch(/^1FFBF 02 FF FD/)
  expect([latest('1FEDA 2C'), latest('1FFE2 01')?.slice(0, 14)]).toEqual([
    expect.stringMatching(/^1FEDA 2C FF 00/),
    '1FFE2 01 01 00',
  ])
  expect(mid.temperature).toBeGreaterThan(before)
})

test('a room with one set point is heated to it as well', () => {
  const { coach, mid, command } = aCoach()
  coach.day.hour = 2
  mid.temperature = 18
  // The set point comes lowest byte first, in steps of 1/32 kelvin: 0x2540 is 9536, and 9536 / 32
  // - 273 = 25.
  command(1, HEAT, 0xff, 0xff, 0xff, 0x40, 0x25) // 25 °C
  coach.advance(60)
  expect(mid.temperature).toBeCloseTo(25, 0)
})

test('a room follows the weather as fast as the day passes, and faster through open lids', () => {
  // Three coaches that differ in one thing each, so that the differences in temperature can come
  // only from the open lid or the halted day.
  const [closed, open, still] = [aCoach(), aCoach(), aCoach()]
  open.mid.open = 1
  still.coach.day.speed = 0
  for (const { coach } of [closed, open, still]) coach.day.hour = 1
  const before = still.mid.temperature
  for (const { coach } of [closed, open, still]) coach.advance(60)
  expect(still.mid.temperature).toBe(before)
  expect(closed.mid.temperature).toBeLessThan(before - 1)
  expect(open.mid.temperature).toBeLessThan(closed.mid.temperature - 3)
})

test('ten quick touches end on the same set point on the screen and on the thermostat', async () => {
  const { panel, coach } = aSimulatedCoach()
  const { hvacSvc } = panel
  const shown = () => hvacSvc.climateZones.mid.statuses.tempSetPoint
  await eventually(() => expect(shown()).toBe(75))
  for (let touch = 1; touch <= 10; touch++) {
    hvacSvc.setPointDown('mid')
    // Looked at before any time passes, so the screen must follow the touch itself and not wait
    // for the coach. Touches come every 200 ms, and a late answer to an earlier one must not set
    // the number back.
    expect(shown()).toBe(75 - touch)
    await vi.advanceTimersByTimeAsync(200)
  }
  await vi.advanceTimersByTimeAsync(10_000)
  // The thermostat keeps degrees Celsius: 18.33 * 1.8 + 32 rounds to 65, which is 75 less ten
  // touches. If none were found, 0 would give 32 and fail the test.
  const { cool = 0 } = coach.climate.thermostats.find(({ instance }) => instance === 1) ?? {}
  expect([shown(), Math.round(cool * 1.8 + 32)]).toEqual([65, 65])
})

test('the key of a heated floor turns it on, and off again', async () => {
  const { panel, coach } = aSimulatedCoach()
  const { floorHeatCtr, hvacSvc } = panel
  await eventually(() => expect(hvacSvc.Hvac.floorHeat?.zones.front.state).toBe(false))
  const floor = coach.climate.thermostats.find(({ instance }) => instance === 4)
  for (const mode of ['heat', 'off']) {
    // One key serves both ways. The wait for the floor's mode comes before the second press, which
    // is meant to turn off a floor that is already on.
    floorHeatCtr.btnFloor(floorHeatCtr.floors[0][1])
    await eventually(() => expect(floor?.mode).toBe(mode))
  }
})
