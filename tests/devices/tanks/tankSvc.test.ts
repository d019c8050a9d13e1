/*
 * Feeds frames with tank levels into a test coach and checks what the tank service makes of them:
 * a value in percent, a displayed value, a color and a text. withTanks() builds the coach from a
 * few tank records and adds text(), which reads the words shown for a tank. A frame of 1FFB7
 * carries the instance, the level and the resolution, while two kinds of fuel sensor report under
 * DGNs of their own. Levels can lapse when no frames come, so some tests move the fake clock
 * between frames.
 */
import { expect, test, vi } from 'vitest'
import type { TankRecord } from '../../../classes/Tanks/Tank'
import { aCoach } from '../../coach'

type Tanks = Record<string, TankRecord>

function withTanks(tanks: Tanks, direction = 'vertical') {
  const coach = aCoach({
    tanks: { direction, ...tanks },
    DGN: { status: { XLR_STATUS: 'BFC1', DIESEL_STATUS: 'FEFC' } },
  })
  return Object.assign(coach, { text: (name: string) => coach.tankSvc.levelText(coach.tankSvc.tanks[name]).text })
}

const seelevel = { type: 'seelevel' }

// The value is the level as a rounded percentage of the resolution: 2 of 3 gives 67. What is
// displayed can differ: 110 becomes 100, a seelevel tank at 95 becomes 100 unless percent is asked
// for, and a fuel gauge at 33 goes to 40, or to 15 with a first step of its own. The frame for
// cider does not reach it, so it stays at 0.
test.each<[name: string, TankRecord, data: number[], value: number, displayValue: number, color: string]>([
  ['fresh', {}, [0, 50, 100], 50, 50, 'water'],
  ['fresh', {}, [0, 20, 100], 20, 20, 'warning'],
  ['black', {}, [1, 2, 3], 67, 67, 'black'],
  ['black', {}, [1, 103, 100], 103, 103, 'warning'],
  ['black', {}, [1, 110, 100], 110, 100, 'warning'],
  ['black', { cautionLevel: 40, warningLevel: 60 }, [1, 50, 100], 50, 50, 'caution'],
  ['black', seelevel, [1, 95, 100], 95, 100, 'warning'],
  ['black', { ...seelevel, showInPercent: true }, [1, 95, 100], 95, 95, 'warning'],
  ['lpg', { title: 'LPG' }, [3, 25, 100], 25, 25, 'caution'],
  ['lpg', { title: 'LPG' }, [3, 76, 100], 76, 100, 'heating'],
  ['lpg', { title: 'LPG' }, [3, 80, 100], 80, 100, 'warning'],
  ['livewell', { title: 'Livewell' }, [5, 74, 100], 74, 74, 'grey'],
  ['lng', {}, [9, 99, 100], 99, 99, 'good'],
  ['gas', {}, [7, 95, 100], 95, 95, 'good'],
  ['fuel', { type: 'Fuel' }, [4, 33, 100], 33, 40, 'good'],
  ['fuel', { type: 'Fuel', gasLevelOne: 40, gasPercentOne: 15 }, [4, 33, 100], 33, 15, 'good'],
  ['cider', { color: '200, 120, 0' }, [4, 33, 100], 0, 0, 'ownColor'],
])('the tank %s %j at %j', (name, record, data, value, displayValue, color) => {
  const { receive, tankSvc } = withTanks({ [name]: record })
  receive('1FFB7', data)
  expect(tankSvc.tanks[name]).toMatchObject({ value, displayValue, color })
})

// The same instance can mean different tanks, depending on which ones the coach has: 20 goes to
// fresh3, and to fuel2 where there is no fresh3. 12 and 255 reach none of the tanks listed with
// them.
test.each<[instance: number, there: string, meant: string]>([
  [13, 'lpg lpg2', 'lpg2'],
  [20, 'fresh2 fresh3 fuel2', 'fresh3'],
  [20, 'fresh2 fuel2', 'fuel2'],
  [33, 'bc3 b2', 'bc3'],
  [38, 'oil oil2 oil3', 'oil3'],
  [64, 'fresh fresh3 fresh4', 'fresh3'],
  [12, 'fresh lpg', ''],
  [255, 'fresh lpg', ''],
])('instance %i of the tanks %s is that of %s', (instance, there, meant) => {
  const { receive, tankSvc } = withTanks(Object.fromEntries(there.split(' ').map(name => [name, {}])))
  receive('1FFB7', [instance, 60, 100])
  // The frame brings 60 and the tanks start without a level, so this value marks the one that took
  // it.
  const heard = Object.values(tankSvc.tanks).filter(({ value }) => value === 60)
  expect(heard.map(({ key }) => key).join(' ')).toBe(meant)
})

test('a level is told for as long as the sensor is heard', () => {
  const { receive, tankSvc, text } = withTanks({ black: { timeout: 60_000 }, grey: {} })
  const seen = () => [text('black'), text('grey')].join(' ')
  expect(seen()).toBe('-- --')
  for (const instance of [1, 2]) receive('1FFB7', [instance, 0, 100])
  // A level of 0 is a reading like others and must not look like the dashes of a silent sensor.
  expect(seen()).toBe('0% 0%')
  for (const instance of [1, 2]) receive('1FFB7', [instance, 80, 100])
  vi.advanceTimersByTime(59_000)
  // These say only that there is no level.
  receive('1FFB7', [1, 255, 100])
  receive('1FFB7', [1, 80, 0])
  expect(seen()).toBe('80% 80%')
  // This completes 60 s since black's last real level, so the two frames that came after 59 s have
  // not prolonged it. Grey has no timeout in its record and still shows its 80%.
  vi.advanceTimersByTime(1000)
  expect([seen(), tankSvc.tanks.black.value]).toEqual(['-- 80%', 0])
  // 254 ends the level at once, with no wait for a timeout, even where the resolution is as high
  // as 200.
  receive('1FFB7', [2, 254, 200])
  expect(seen()).toBe('-- --')
})

test('a fuel gauge stays where it is when a level is beyond its steps', () => {
  const { receive, tankSvc } = withTanks({ fuel: { type: 'fuel' } })
  // 33 puts the gauge on 40; 101 then fits no step and must not move it.
  for (const level of [33, 101]) receive('1FFB7', [4, level, 100])
  expect(tankSvc.tanks.fuel.displayValue).toBe(40)
})

test('a custom level is told until the sensor is heard, and in place of one that it cannot measure', () => {
  const { receive, tankSvc, text } = withTanks({ fresh: { customTankLevel: 40 } })
  // Silence does not wear out a custom level, as it does a measured one.
  vi.advanceTimersByTime(200_000)
  expect(text('fresh')).toBe('40%')
  receive('1FFB7', [0, 70, 100])
  expect(text('fresh')).toBe('70%')
  receive('1FFB7', [0, 254, 100])
  expect(text('fresh')).toBe('40%')
  receive('1FFB7', [0, 70, 100])
  tankSvc.displayCustomTankLevel()
  // After 200 s of silence the custom level is there, not the dashes that a tank without one would
  // show.
  vi.advanceTimersByTime(200_000)
  expect(text('fresh')).toBe('40%')
})

// An xlr reading of 60 (0x3c) gives 50 and one of 110 gives 100, as does 150. A diesel reading of
// 200 gives 80, and 253 is held at 100. Tanks start at 0, so a 0 here can also mean that the frame
// was not taken, as with instance 3. Both xlr tanks share instance 2 and fill together.
test.each<[DGN: string, data: number[], xlr: number, diesel: number]>([
  ['0BFC1', [2, 0x6e, 0], 100, 0],
  ['0BFC1', [2, 0x96, 0], 100, 0],
  ['0BFC1', [2, 0x9a, 0], 0, 0],
  ['0BFC1', [2, 0x3c, 0], 50, 0],
  ['0BFC1', [3, 0x3c, 0], 0, 0],
  ['0FEFC', [0, 200], 0, 80],
  ['0FEFC', [0, 253], 0, 100],
  ['0FEFC', [0, 254], 0, 0],
  ['0FEFC', [0, 255], 0, 0],
])('%s %j fills the fuel tanks', (DGN, data, xlr, diesel) => {
  const { receive, tankSvc } = withTanks({ xlr: { instance: 2 }, xlr2: { instance: 2 }, diesel: {} })
  receive(DGN, data)
  expect(Object.values(tankSvc.tanks).map(({ value }) => value)).toEqual([xlr, xlr, diesel])
})

test('a fuel sensor out of range leaves the last level', () => {
  const { receive, tankSvc } = withTanks({ xlr: { instance: 2 } })
  // A level other than 0 has to come first, or a kept level could not be told from a cleared one.
  receive('0BFC1', [2, 0x3c, 0])
  receive('0BFC1', [2, 0xfe, 0xff])
  expect(tankSvc.tanks.xlr).toMatchObject({ value: 50 })
})

/** What is said of the tank at each level, upright and lying. */
test.each<[name: string, Tanks, level: number, upright: string, lying: string]>([
  ['grey', { grey: seelevel }, 9, 'Empty', 'Empty'],
  ['grey', { grey: seelevel }, 90, '90%', '90%'],
  ['grey', { grey: seelevel }, 91, 'Full', 'Full'],
  ['grey', { grey: {}, fresh: { showInThirds: true } }, 33, '1/3', '33%'],
  ['grey', { grey: {}, fresh: { showInThirds: true } }, 34, '2/3', '34%'],
  ['grey', { grey: seelevel, fresh: { showInPercent: true } }, 5, '5%', 'Empty'],
  ['lpg', { lpg: {} }, 20, 'Low', 'Low'],
  ['lpg', { lpg: {} }, 74, 'Full', 'Full'],
  ['lpg', { lpg: {}, fresh: { showInPercent: true } }, 79, 'Disc.', 'Disc.'],
  ['lpg', { lpg: { hideText: true, fullText: 'Voll' } }, 90, 'Voll', 'Disc.'],
  ['lpg', { lpg: { hideText: true, hideLowText: true } }, 20, '\u00a0', 'Low'],
  ['lng', { lng: {} }, 74, '74%', '74%'],
  ['lng', { lng: {} }, 75, 'Full', '75%'],
])('%s of %j at %i', (name, tanks, level, upright, lying) => {
  // In the rows above, showInThirds and showInPercent are set on the fresh tank and yet shape the
  // text of the grey one, though only upright: 34 reads "2/3" upright and "34%" lying. The lpg
  // tank keeps its words even then.
  const instance = { grey: 2, lpg: 3, lng: 9 }[name] ?? 0
  const texts = ['vertical', 'horizontal'].map(direction => {
    const { receive, text } = withTanks(tanks, direction)
    receive('1FFB7', [instance, level, 100])
    return text(name)
  })
  expect(texts).toEqual([upright, lying])
})
