/*
 * Checks the simulated coach by itself: power, generator, variables, sensors, motors and the
 * making of its configuration. Most tests change something by a command or a call, let seconds
 * pass and compare the latest frame of a kind. The coach comes from aHeardCoach, and its day is
 * halted where the sun or the weather would disturb the numbers.
 */
import { expect, test } from 'vitest'
import type { Coach } from '../../simulator/coach/Coach'
import { configurationWith } from '../../simulator/coach/configuration'
import { aHeardCoach } from './aHeardCoach'

/** Its day stands still. */
function aCoach() {
  const heard = aHeardCoach()
  heard.coach.day.speed = 0
  heard.coach.advance(10)
  return heard
}

test('shore power charges the house battery; without it and the sun, nothing does', () => {
  const { coach, latest } = aCoach()
  // Without this the solar panels could still charge the battery once shore power is gone.
  coach.batteries.panels = 0
  // From the battery's view: milliamperes above 2,000,000,000 leave it.
  const drawn = () => Number.parseInt(latest('1FFFD 01')?.split(' ').slice(5).reverse().join('') ?? '', 16) - 2e9
  // Below zero means charging, here with more than 30 A. The four bytes from the fifth on are
  // turned round because the lowest comes first.
  expect(drawn()).toBeLessThan(-30_000)
  expect(latest('1FFC7 01')).toMatch(/ 03 FF$/)
  coach.shore(false)
  coach.advance(5)
  expect(drawn()).toBeGreaterThan(30_000)
  expect(latest('1FFC7 01')).toMatch(/ 00 7D 00 01 FF$/)
  expect(latest('1FFCA 01')).toBe('1FFCA 01 00 00 00 7D FF FF FF')
})

test('the generator takes its time, shows it on the outputs of its switch, and stops only when told', () => {
  const { send, latest } = aCoach()
  /** Its status, then the levels of both outputs. */
  const seen = () => ['1FFDC', '1FEDA 57', '1FEDA 5A'].map((start, i) => latest(start)?.split(' ')[i ? 3 : 1]).join(' ')
  // Each `send` lets one second pass unless told otherwise, which is short enough to catch the
  // status in between: 04 here, and 01 after the start.
  send('1FFDA 02')
  expect(seen()).toBe('04 00 C8')
  // FF gives no new order, but ten seconds pass: 04 has become 00. After the start, 01 becomes 03
  // in the same way and stays there until 00 is sent.
  send('1FFDA FF', 10)
  expect(seen()).toBe('00 00 00')
  send('1FFDA 01')
  expect(seen()).toBe('01 C8 00')
  send('1FFDA FF', 10)
  expect(seen()).toBe('03 00 00')
  send('1FFDA 00')
  expect(seen()).toBe('00 00 C8')
})

test('a variable of the main controller keeps the bytes that a command leaves open', () => {
  const { send, latest } = aCoach()
  // The fifth byte is FF and leaves the variable's 05 alone, while the 1E after it is taken over.
  send('1FED9 FF 81 15 0F FF 1E D1 EA')
  expect(latest('15FCE 15')).toBe('15FCE 15 00 05 1E FF FF FF FF')
})

test.each<[string, (coach: Coach) => void, string | undefined, string]>([
  ['that failed has no reading', ({ faults }) => faults.fail('TANK_STATUS', 1), '01 FF 64', '15 48 01 01 0B'],
  ['of a failed device has none either', ({ faults }) => faults.fail('48'), '01 FF 64', '15 48 01 00 0B'],
  ['that fell silent says nothing', ({ faults }) => faults.silence('TANK_STATUS', 1), undefined, '05 48 FF FF FF'],
])('a sensor %s, until it is mended', (_, breakIt, reading, health) => {
  const { coach, heard, latest } = aCoach()
  const tank = () => latest('1FFB7 01')
  breakIt(coach)
  // `latest` searches this same list, so emptying it makes sure that a reading from before the
  // fault is not found. For the silent sensor the result must then be undefined.
  heard.length = 0
  coach.advance(10)
  expect(tank()).toBe(reading && `1FFB7 ${reading} FF FF FF FF FF`)
  expect(heard).toContain(`1FECA ${health} FF FF FF`)
  coach.faults.mend()
  coach.advance(10)
  expect(tank()).toBe('1FFB7 01 0A 64 FF FF FF FF FF')
})

test('a motor on two outputs takes its time, stays where it stops, sticks when jammed, and protests when driven both ways', () => {
  const { coach, told } = aHeardCoach('shades')
  const galley = coach.motors.find('galley')
  // An output keeps its level after the call returns. The next call therefore starts with whatever
  // the earlier ones left on.
  const drive = (output: 'galleyDayUp' | 'galleyDayDown', level: number, seconds: number) => {
    coach.light(output, level)
    coach.advance(seconds)
    return Math.round(galley.position)
  }
  expect([drive('galleyDayDown', 100, 5), drive('galleyDayDown', 0, 5)]).toEqual([75, 75])
  coach.faults.jam('galley')
  expect(drive('galleyDayDown', 100, 5)).toBe(75)
  coach.faults.mend()
  // The output for down is still at 100 from the jammed attempt, so now both are on and the shade
  // stays at 75. Only when down goes to 0 in the next step does up move it to 100.
  expect(drive('galleyDayUp', 100, 5)).toBe(75)
  expect(drive('galleyDayDown', 0, 10)).toBe(100)
  expect(told.filter(line => line.startsWith('galley'))).toEqual([
    'galley moves',
    'galley is at 75%',
    'galley is jammed',
    'galley IS DRIVEN BOTH WAYS AT ONCE',
    'galley moves',
    'galley is at 100%',
  ])
})

test('what makes a coach is laid over the usual configuration', () => {
  const ceiling = { circuits: { dcDim: { circuits: { 1: { name: 'Sky' }, 2: null } } } }
  // Later layers win key by key: circuit 1 gets a new name but keeps its refName, and null takes
  // circuit 2 out. The list of light buttons is replaced as a whole and not merged.
  const { circuits, lightButtons } = configurationWith([ceiling, { lightButtons: ['front'] }])
  expect(circuits.dcDim.circuits[1]).toMatchObject({ refName: 'frontCeilingLight', name: 'Sky' })
  expect(Object.keys(circuits.dcDim.circuits).slice(0, 2)).toEqual(['1', '3'])
  expect(lightButtons).toEqual(['front'])
})
