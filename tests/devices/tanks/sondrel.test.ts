/*
 * Feeds the frames of Sondrel tank sensors to a coach and checks level, state and signal strength.
 * Three frames build the picture: one with the level, one with the sensor's state, one with its
 * echo. A level passes as measured only while both it and a valid state are recent; otherwise its
 * look is 'doubtful'. The tests move the clock to let each kind of reading expire.
 */
import { expect, test, vi } from 'vitest'
import type { Sondrel } from '../../../classes/Tanks/Sondrel'
import type { TankRecord } from '../../../classes/Tanks/Tank'
import { aCoach } from '../../coach'

const sensor = { type: 'Sondrel' }
const [LEVEL, STATE, SIGNAL] = ['1FFB7', '14390', '14391']
/** Of a sensor that measures by short range and is well. */
const VALID = [0x67, 0x4b, 3]

function withSensors(tanks: Record<string, TankRecord>) {
  const status = { SONDREL_SENSOR_STATUS: '4390', SONDREL_SIGNAL_STRENGTH: '4391' }
  const coach = aCoach({ tanks, DGN: { status } })
  const look = (name: string) => coach.tankSvc.levelText(coach.tankSvc.tanks[name]).look
  return { ...coach, look, sensor: (name: string) => coach.tankSvc.tanks[name] as Sondrel }
}

// Level is the second byte as a share of the third: 1 of 3 gives 33. Depths come in millimetres,
// low byte first: 0x03e8 is 1000, so 100 cm. The shown value snaps to the ends, 95 to 100 and 5 to
// 0, while the bar keeps the exact figure up to 100. 254 and 255 are no level: fresh then shows 0
// and black 100.
test.each<[name: string, data: number[], readings: Partial<Sondrel>]>([
  ['fresh', [0, 55, 100, 0xe8, 0x03, 0xd0, 0x07], { value: 55, displayValue: 55, currDepth: 100, maxDepth: 200 }],
  ['fresh', [0, 95, 100], { value: 95, displayValue: 100, tankBarPercent: 95 }],
  ['fresh', [0, 5, 100], { value: 5, displayValue: 0, tankBarPercent: 5 }],
  ['fresh', [0, 105, 100], { value: 105, tankBarPercent: 100 }],
  ['fresh', [0, 1, 3], { value: 33 }],
  ['fresh', [0, 255, 100], { displayValue: 0, tankBarPercent: undefined }],
  ['black', [1, 254, 100], { displayValue: 100, tankBarPercent: undefined }],
  ['bc1', [32, 255, 100], { displayValue: 0, tankBarPercent: 0 }],
])('the ultrasonic sensor of %s reads %j', (name, data, readings) => {
  const coach = withSensors({ fresh: sensor, black: { ...sensor, dualSensors: { bc1: {}, bc2: {} } } })
  coach.receive(LEVEL, data)
  expect(coach.sensor(name)).toMatchObject(readings)
})

test('a level counts as measured while the sensor is heard, and says that it is valid', () => {
  const { look, receive } = withSensors({ fresh: sensor })
  const seen: unknown[] = [look('fresh')]
  const hear = (DGN: string, ...data: number[]) => {
    receive(DGN, [0, ...data])
    seen.push(look('fresh'))
  }
  hear(LEVEL, 50, 100)
  hear(STATE, ...VALID)
  hear(LEVEL, 254, 100)
  hear(LEVEL, 50, 100)
  expect(seen).toEqual(['doubtful', 'doubtful', undefined, 'doubtful', undefined])
  // Each round renews only one of the two frames after 119 seconds. A second later the other is
  // 120 seconds old, which alone makes the level doubtful.
  for (const [DGN, ...data] of [
    [LEVEL, 50, 100],
    [STATE, ...VALID],
  ] as const) {
    vi.advanceTimersByTime(119_000)
    receive(DGN, [0, ...data])
    expect(look('fresh')).toBeUndefined()
    vi.advanceTimersByTime(1000)
    expect(look('fresh')).toBe('doubtful')
    // Renews both, so that the next round starts with equal ages.
    for (const [DGN, ...data] of [
      [LEVEL, 50, 100],
      [STATE, ...VALID],
    ] as const)
      receive(DGN, [0, ...data])
  }
})

test('a tank with two sensors is measured while one of them is, and its level is its own', () => {
  const { look, receive, sensor: read } = withSensors({ black: { ...sensor, dualSensors: { bc1: {}, bc2: {} } } })
  // Instance 1 is the tank itself, 32 and 33 its two sensors; they get 20, 21 and 22.
  for (const [i, instance] of [1, 32, 33].entries()) receive(LEVEL, [instance, 20 + i, 100])
  expect(['black', 'bc1', 'bc2'].map(name => read(name).value)).toEqual([20, 21, 22])
  expect(look('black')).toBe('doubtful')
  // One valid sensor is enough for the tank, but does not vouch for the other.
  receive(STATE, [33, ...VALID])
  expect([look('black'), look('bc1'), look('bc2')]).toEqual([undefined, 'doubtful', undefined])
})

test('what the sensor tells of itself is forgotten after two minutes', () => {
  const { receive, sensor: read } = withSensors({ fresh: sensor })
  const silent = { sRThreshold: 1500, lRThreshold: 1500, measurementMode: 'Unknown', validStatus: 'Sensor Error' }
  expect(read('fresh')).toMatchObject(silent)
  receive(STATE, [0, ...VALID])
  expect(read('fresh')).toMatchObject({
    sRThreshold: 1500,
    lRThreshold: 775,
    measurementMode: 'Auto Thld',
    autoThldMode: 'Ready to Start',
    validStatus: 'Valid',
    invSampleCount: 3,
  })
  vi.advanceTimersByTime(120_000)
  expect(read('fresh')).toMatchObject(silent)
})

// Strength is in quarters and the bar runs to 70: 160 gives 40 and 57 %, 76 gives 19 and 27 %.
// 252, which is 63, counts as no reading, and at 3 cm even a good echo is not shown.
test.each<[centimetres: number, strength: number, shown: [boolean, number, string, number]]>([
  [20, 160, [true, 40, 'good', 57]],
  [20, 100, [true, 25, 'caution', 35]],
  [20, 76, [true, 19, 'warning', 27]],
  [20, 252, [false, 0, 'grey', 0]],
  [3, 160, [false, 0, 'grey', 0]],
])('at %i cm an echo of %i quarters', (centimetres, strength, shown) => {
  const { receive, sensor: read } = withSensors({ fresh: sensor })
  receive(LEVEL, [0, 50, 100, 10 * centimetres, 0, 200, 0])
  receive(SIGNAL, [0, 255, 9, strength, 80, 120, 4])
  const { sigStrEnabled, lastSigStr, sigStrColor, sigStrProgressBar } = read('fresh')
  expect([sigStrEnabled, lastSigStr, sigStrColor, sigStrProgressBar]).toEqual(shown)
  expect(read('fresh')).toMatchObject({ numSigStrMeasures: 9, minAvgSigStr: 20, avgSigStr: 30 })
  // The echo is forgotten after one minute, half the time of the state, and its figures go back to
  // 63.
  vi.advanceTimersByTime(60_000)
  expect(read('fresh')).toMatchObject({ sigStrEnabled: false, minAvgSigStr: 63, avgSigStr: 63 })
})
