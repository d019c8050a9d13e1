/*
 * Checks what the battery devices of several coaches put on the bus, and how shore power and the
 * engine change the flow of current. There is no panel here: the tests set the state of the coach,
 * advance it by seconds and read the frames that were heard.
 */
import { expect, test } from 'vitest'
import { Raza } from '../../simulator/coach/Regulator'
import { aHeardCoach } from './aHeardCoach'

/**
 * Reads bytes `first` to `last` of a frame as one number, lowest byte first; the identifier at the
 * front is byte 0. Bytes 00 94 35 77 become 0x77359400, which is 2,000,000,000. A missing frame
 * gives NaN, which fails the comparisons.
 */
const number = (frame = '', first = 1, last = 8) =>
  Number.parseInt(
    frame
      .split(' ')
      .slice(first, last + 1)
      .reverse()
      .join(''),
    16,
  )

test.each([
  ['goPowerShunt', 6, /^1FEC7 01 78 00 04 00/, /^1FEC7 01 78 00 00 00/],
  ['wakespeed', 41, /^1FECA 15 80 00 05 20/, /^1FECA 05 80 00 00 00/],
  ['lithionics', 0x100009, /^0FF80 01 .* 09 00 10$/, /^0FF80 01 .* 00 00 00$/],
])('%s tells the fault %i of the house battery until it is well', (name, fault, failed, well) => {
  const { coach, heard } = aHeardCoach(name)
  for (const [number, frame] of [
    [fault, failed],
    [0, well],
  ] as const) {
    coach.batteries.fault = number
    // Forgets the frames from before the change, so that an old one cannot match.
    heard.length = 0
    coach.advance(6)
    expect(heard).toContainEqual(expect.stringMatching(frame))
  }
})

test('the shunts share what the coach takes from the house battery', () => {
  const { coach, latest } = aHeardCoach('goPowerShunt')
  // Each shunt counts milliamperes from 2,000,000,000, so 2,025,000,000 means 25 A out of the
  // battery, and less than the offset means charging.
  const drawn = () => [1, 2].map(shunt => (number(latest(`1FFFD 0${shunt}`), 5) - 2e9) / 1000)
  coach.shore(false)
  coach.advance(2)
  const [one, other] = drawn()
  expect(one + other).toBeCloseTo(coach.batteries.amperes, 0)
  expect(one).toBeGreaterThan(20)
  coach.shore(true)
  coach.advance(2)
  expect(drawn()[0]).toBeLessThan(0)
})

test('an alternator charges the house battery while the engine runs, and as a generator even more', () => {
  const { coach, send } = aHeardCoach('raza')
  const gives = (seconds = 1) => {
    coach.advance(seconds)
    return coach.batteries.sources.engine
  }
  coach.shore(false)
  // Sent before the engine runs, this command must have no effect. The same frame raises the
  // charge from 90 to 150 later, and stopping the engine cancels it.
  send('1EFFF 2A 06 47 31')
  expect([gives(), coach.find(Raza).isGenerator]).toEqual([0, false])
  coach.ignition(true)
  expect(gives()).toBe(90)
  send('1EFFF 2A 06 47 31')
  expect(gives()).toBe(150)
  coach.ignition(false)
  expect([gives(), coach.find(Raza).isGenerator]).toEqual([0, false])
})
