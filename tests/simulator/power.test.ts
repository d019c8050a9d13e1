/*
 * Tests where a coach gets its power from and what it says about it: inverters, transfer switch,
 * generators, automatic starts and the shedding of loads. Most tests switch a source or load, let
 * time pass, and compare the latest frame of a DGN with the expected bytes. The slices count
 * characters of a readable frame: five for the DGN, then three for each byte, so the second byte
 * is at 9 to 11.
 */
import { expect, test } from 'vitest'
import { OnanGenerator } from '../../simulator/coach/OnanGenerator'
import { aHeardCoach } from './aHeardCoach'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

/**
 * The bytes of 1FEF9 that make one zone cool; the tests use it to put a load on the supply.
 */
const cool = (instance: number) => [instance, 0xf1, 0xff, 0xff, 0xff, 0x40, 0x24]

// The frames are only beginnings. Those of 0EBFF carry a packet number and then text: 05 76 32 2E
// 31 34 is packet 5 with "v2.14". A text can run on into the next packet, as with magnum, where
// "1.0" ends packet 4 and "5" follows in packet 5.
test.each([
  ['cotek', 'has two units', ['1FFD4 01 01', '1FFD4 02 01']],
  [
    'goPowerInverter',
    'finds a volt on its input, and has firmware 1.23',
    ['1FFCA 01 14 00', '0EBFF 03 65 72 20 31 2E 32 33'],
  ],
  [
    'magnum',
    'tells model and firmware, and 1.05 of its bridge',
    ['0EF00 10 14 1F', '0EBFF 04 64 67 65 20 31 2E 30', '0EBFF 05 35'],
  ],
  ['progressiveDynamics', 'has firmware 2.14', ['0EBFF 05 76 32 2E 31 34']],
  ['xantrex', 'is off at first, and tells its settings', ['1FFD4 01 00', '0EFDF 10 FF C4', '1FECE 01 FF FF FF FA 00']],
  ['cerbo', 'tells of both lines, and of its limit', ['1FFD7 41', '1FFD7 51', '1FFC9 02 FF FF FF FF FF FF 32']],
])('%s: an inverter that %s', (name, _, frames) => {
  const { coach, heard } = aHeardCoach(name)
  coach.advance(31)
  // Forgets what was said on shore power, so that only frames from the 31 seconds without it can
  // match.
  heard.length = 0
  coach.shore(false)
  coach.advance(31)
  for (const frame of frames) expect(heard).toContainEqual(expect.stringMatching(`^${frame}`))
})

test('an inverter feeds the outlets until the battery is low, a fault stops it, and shore power brings it back', () => {
  const { coach, latest, send } = aHeardCoach('usual')
  const state = () => latest('1FFD4 01')?.slice(9, 11)
  // The limit is 6E 00 with the low byte first, thus 110 tenths of a volt.
  send('1FFD0 01 05 00 FF FF 6E 00') // stops below 11 V
  coach.shore(false)
  // The day of the coach runs a thousand times faster, so the 110 seconds that follow are enough
  // to drain the battery.
  coach.day.speed = 1000
  coach.advance(10)
  expect(state()).toBe('01')
  coach.advance(100)
  expect([state(), latest('1FFD7 41')?.slice(9, 14)]).toEqual(['00', '00 00'])
  coach.shore(true)
  coach.advance(1)
  expect(state()).toBe('02')
  coach.acPower.inverters[0].fault = 32
  coach.advance(1)
  // The fault 32 comes back as 20, its hexadecimal form, in the fourth byte of 0EF00.
  expect([state(), latest('1FFC7 01')?.slice(-5), latest('0EF00 10')?.slice(6, 17)]).toEqual([
    '00',
    '00 FF',
    '10 FF FF 20',
  ])
})

test('a Victron Cerbo helps out with the battery beyond what it may take from the shore', () => {
  const { coach, latest, send } = aHeardCoach('cerbo')
  /** Of the first inverter, in amperes; more than 0 charge the battery. */
  const flow = () =>
    Number.parseInt(latest('1FEA3 01')?.split(' ').slice(6, 8).reverse().join('') ?? '', 16) / 20 - 1600
  // Three cooling zones make a load that the shore can still carry, with something left for the
  // battery, until the limit is lowered.
  for (const room of [0, 1, 2]) coach.send('1FEF9', cool(room))
  coach.advance(10)
  // The current is in bytes 6 and 7, low byte first, in steps of 1/20 A from -1600 A: 00 7D is
  // 32000, and 32000 / 20 - 1600 = 0. Without a frame the result is NaN, which fails the
  // comparison.
  expect(flow()).toBeGreaterThan(0)
  // The last byte is the new limit, 0A, which the status 1FF96 repeats in the same place.
  send('1FF95 01 FF FF 0A', 2)
  expect(flow()).toBeLessThan(-50)
  expect(latest('1FF96 01')).toBe('1FF96 01 C8 FF 0A FF FF FF FF')
})

// Of each: on shore power, on the generator, and with neither; what the switch says, its lines, and the phase of the shore.
test.each([
  ['usual', ['01 01', '19 99', '06 08'], ['01 00', '09 89', ''], ['01 03', '', '']],
  ['smallShore', ['01 01', '09 89', '06 04'], ['01 00', '09 89', ''], ['01 03', '', '']],
  ['acPowerMonitor', ['01 01', '06 86', '06 08'], ['01 00', '06 86', '06 3C'], ['01 03', '', '06 3C']],
])('the transfer switch of the coach %s', (name, onShore, onGenerator, onNothing) => {
  const { coach, heard } = aHeardCoach(name)
  const said = () => {
    // Starts afresh, so what was said under the former source does not mix with the present one.
    heard.length = 0
    coach.advance(11)
    const bytes = (dgn: string, end: number) =>
      [...new Set(heard.filter(frame => frame.startsWith(dgn)).map(frame => frame.slice(6, end)))].join(' ')
    // Gives the different values in the order in which they were first heard: two bytes of 1FFAA
    // and 1FFAB, one of 1FFAD. A DGN that is not heard gives an empty text.
    return [bytes('1FFAA', 11), bytes('1FFAD', 8), bytes('1FFAB', 11)]
  }
  expect(said()).toEqual(onShore)
  coach.shore(false)
  coach.advance(1)
  // The third column of the table is checked second, because the coach has to be without power
  // before the generator takes over.
  expect(said()).toEqual(onNothing)
  coach.generator.run(true)
  coach.advance(10)
  expect(said()).toEqual(onGenerator)
})

test('an Onan generator stops with a fault, tells it with those before, and runs again once it is mended', () => {
  const { coach, latest } = aHeardCoach('onan')
  coach.shore(false)
  coach.generator.run(true)
  coach.advance(12)
  // It runs, with 10 % or so of its load; no lamp is on.
  expect([latest('0FF00'), latest('1FECA 00')]).toEqual([
    expect.stringMatching(/^0FF00 04 FF 0/),
    '1FECA 00 00 00 00 00 00 FF FF',
  ])
  coach.find(OnanGenerator).fail(45)
  coach.advance(11)
  expect([latest('0FF00')?.slice(6, 8), latest('1FFDC')?.slice(6, 8), coach.acPower.source]).toEqual([
    '06',
    '05',
    'none',
  ])
  // The fault is the group BE 00 02 01. The same four bytes stand in the 0EBFF packet, after its
  // number and 00 00, and one byte of what follows still fits in.
  expect(latest('1FECA 10')).toBe('1FECA 10 00 BE 00 02 01 FF FF')
  expect(latest('0EBFF 01')).toBe('0EBFF 01 00 00 BE 00 02 01 BE')
  coach.faults.mend()
  // Mending alone does not start the generator again; it has to be told to run.
  coach.generator.run(true)
  coach.advance(10)
  expect([latest('0FF00')?.slice(6, 8), coach.acPower.source]).toEqual(['04', 'generator'])
})

test('a panel shows the fault of an Onan generator until it is mended', async () => {
  const { panel, coach } = aSimulatedCoach({ coach: 'onan' })
  const { powerSvc } = panel
  const shown = () => [powerSvc.power.acPower?.genText, powerSvc.onan?.currentFault.code]
  // A known state first, so the fault shown later must come from the failure.
  await eventually(() => expect(shown()).toEqual(['Stopped', '00']))
  coach.find(OnanGenerator).fail(45)
  await eventually(() => expect(shown()).toEqual(['Fault', 'FC: 45']))
  coach.faults.mend()
  await eventually(() => expect(shown()).toEqual(['Stopped', '00']))
})

test('the automatic start charges a low battery, but not in quiet time', () => {
  const { coach, send } = aHeardCoach('usual')
  const { batteries, day, generator } = coach
  coach.shore(false)
  batteries.charge = 0.2
  coach.advance(70)
  // A battery at 0.2 is not enough by itself: for 70 seconds nothing starts, until the command
  // below turns the automatic start on.
  expect(generator.isRunning).toBe(false)
  send('1FED9 FF 81 01 0F 01 00 D1 EA', 10)
  expect(generator.isRunning).toBe(true)
  day.hour = 22
  coach.advance(10)
  expect(generator.isRunning).toBe(false)
  // The charge has not recovered meanwhile, so the generator starts again once quiet time is over.
  day.hour = 8
  coach.advance(70)
  expect(generator.isRunning).toBe(true)
  // Two hours are enough.
  day.speed = 600
  // 14 seconds at 600 times the speed are 8400 seconds, or 2 hours and 20 minutes.
  coach.advance(14)
  expect([generator.isRunning, batteries.charge > 0.4]).toEqual([false, true])
})

test('the automatic start of the engine waits for the park brake, and charges with its alternator', () => {
  const { coach, latest } = aHeardCoach('engineStart')
  const { batteries, chassis, variables } = coach
  coach.shore(false)
  coach.parkBrake(false)
  batteries.charge = 0.2
  variables.set('startsByItself', 1)
  coach.advance(70)
  // The third byte of the status tells the two stages apart: 01 while the park brake is off, 03
  // once the engine may run.
  expect([chassis.ignition, latest('15FCE E6')?.slice(6, 14)]).toEqual([false, 'E6 00 01'])
  coach.parkBrake(true)
  coach.advance(5)
  expect([chassis.ignition, latest('15FCE E6')?.slice(6, 14)]).toEqual([true, 'E6 00 03'])
  // Here a current below 0 charges the battery, the opposite of the sign in the Cerbo test.
  expect(batteries.amperes).toBeLessThan(0)
})

test('energy management sheds the last loads; while nobody does it, the breaker trips', () => {
  const { coach, latest, send } = aHeardCoach('energyManagement')
  // Takes the third byte of each load: C8 for one that is on, FD for one that is shed. Loads are
  // listed by instance, and shedding goes from the end.
  const loads = () => ['01', '02', '03', '09', '0A'].map(load => latest(`1FFBF ${load}`)?.slice(12, 14)).join(' ')
  for (const room of [0, 1, 2]) coach.send('1FEF9', cool(room))
  for (const load of ['09', '0A']) send(`1FFBE ${load} FF C8 C0 00 FF`)
  coach.advance(5)
  // Even on the full supply the cooling and the two loads are too much together, so 0A has to go.
  expect(loads()).toBe('C8 C8 C8 C8 FD')
  coach.shore(30)
  coach.advance(5)
  expect(loads()).toBe('C8 C8 FD FD FD')
  // Turns the management off. Nothing holds the loads back then, and the source ends as none, so
  // all five are without power.
  send('1FED9 FF 81 20 0F 00 00 D1 EA', 10)
  expect([loads(), coach.acPower.source]).toEqual(['FD FD FD FD FD', 'none'])
})

test('a load on an output has it on while it gets power', () => {
  const { coach, latest } = aHeardCoach('dimmedLoads')
  coach.send('1FEF9', cool(1))
  coach.advance(5)
  expect(latest('1FEDA 5C')).toMatch(/^1FEDA 5C FF C8/)
  // Nobody switches the output off; its status must follow the supply.
  coach.shore(false)
  coach.advance(5)
  expect(latest('1FEDA 5C')).toMatch(/^1FEDA 5C FF 00/)
})
