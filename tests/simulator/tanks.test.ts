/*
 * Checks tank levels from three sides: the daily use of water, the draining through a motor valve,
 * and the frames in which pads and ultrasonic sensors report a level. Setting the speed of the day
 * to 0 keeps daily use out of the last two.
 */
import { expect, test } from 'vitest'
import { aHeardCoach } from './aHeardCoach'

test('a day of showers, dishes and the toilet moves water from the fresh tank into the others, while the pump is on', () => {
  const { coach } = aHeardCoach()
  const levels = () => ['fresh', 'grey', 'black'].map(name => Math.round(coach.tank(name)))
  const before = levels()
  Object.assign(coach.day, { hour: 6, speed: 3600 })
  coach.advance(17)
  const after = levels()
  // The changes add up to nothing, -51 + 43 + 8 = 0: what leaves the fresh tank arrives in the
  // others.
  expect(after.map((level, i) => level - before[i])).toEqual([-51, 43, 8])
  coach.light('waterPump', 0)
  coach.advance(24)
  expect(levels()).toEqual(after)
})

test('a valve takes its time, and empties its tank while it is open', () => {
  const { coach, send } = aHeardCoach('tanks')
  coach.day.speed = 0
  coach.tank('black', 90)
  const valve = coach.motors.find('black dump')
  send('1FEDB 8C FF C8 01 02 00 FF FF', 10)
  expect(valve.position).toBeCloseTo(50)
  const left = coach.tank('black')
  expect(left).toBeLessThan(90)
  send('1FEDB 8D FF C8 01 04 00 FF FF', 10)
  expect(valve.position).toBe(0)
  // The tank went on draining while the valve was closing.
  expect(coach.tank('black')).toBeLessThan(left)
})

test('each kind of sensor tells the level in its own way', () => {
  const [pads, ultrasound] = ['padTanks', 'ultrasonicTanks'].map(name => aHeardCoach(name))
  for (const { coach } of [pads, ultrasound]) {
    coach.day.speed = 0
    coach.tank('fresh', 55)
    coach.advance(10)
  }
  expect(pads.latest('1FFB7 00')).toBe('1FFB7 00 02 04 FF FF FF FF FF')
  const heard = () => ['1FFB7', '14390', '14391'].map(dgn => ultrasound.latest(`${dgn} 00`)?.slice(9))
  // 0x37 is the 55 that was set, and 0x014A to 0x0258, 330 to 600, is again 55 percent.
  expect(heard()).toEqual(['37 64 4A 01 58 02 FF', '67 49 02 FF FF FF FF', 'FF 14 98 50 A0 03 FF'])
  ultrasound.coach.faults.fail('SONDREL_SIGNAL_STRENGTH', 0)
  ultrasound.coach.advance(10)
  expect(heard()).toEqual(['FF 64 00 00 58 02 FF', '67 09 02 FF FF FF FF', 'FF 14 00 00 00 00 FF'])
})
