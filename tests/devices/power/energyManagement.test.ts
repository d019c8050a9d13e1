/*
 * Checks how a coach shows and switches its loads while the energy management may shed them. A
 * status message sets state and shed on the circuit in RootState, with the power source and the
 * generator deciding whether a shed counts; a touch sends a command chosen from what the key
 * shows. For a while a touch outweighs the statuses, so tests advance the clock by 3000 ms where a
 * report is to count again. Where only slice(9, 11) of a frame is compared, that is the first data
 * byte behind the identifier.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../../app/core/gestures'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'
import { withLoads } from '../../state/withLoads'

const [OFF, ON, SHED, NO_DATA] = [0, 200, 253, 255]
const onShore = { active: 'shore' }
const running = { genText: 'Running', generator: { noShedWhenRunning: true } }

// The last status decides, and SHED stands only while nothing overrules it. NO_DATA takes it back,
// noShed ignores it, and with noShedWhenRunning a running generator turns the same 253 into a load
// that is on. With unpoweredText a shed is told as unpoweredOn on the inverter, but as shed on
// shore.
test.each<[statuses: number[], load: object, acPower: object, told: object]>([
  [[ON], {}, {}, { state: true, shed: false }],
  [[ON, OFF], {}, {}, { state: false, shed: false }],
  [[ON, SHED], {}, {}, { state: false, shed: true }],
  [[SHED, NO_DATA], {}, {}, { state: false, shed: false }],
  [[SHED], { noShed: true }, {}, { state: false, shed: false }],
  [[SHED], {}, running, { state: true, shed: false }],
  [[SHED], {}, { ...running, genText: 'Off' }, { state: false, shed: true }],
  [[SHED], { unpoweredText: 'No power' }, onShore, { shed: true, unpoweredOn: false }],
  [[SHED], { unpoweredText: 'No power' }, { active: 'inverter' }, { shed: false, unpoweredOn: true }],
])('after the statuses %j a load %j, with the power %j, is %j', (statuses, load, acPower, told) => {
  const { RootState, powerSvc, receive } = aCoach({
    circuits: { acLoad: { circuits: { 7: { refName: 'dryer', ...load } } } },
  })
  Object.assign(powerSvc, { power: { acPower } })
  for (const status of statuses) receive('1FFBF', [7, 0xff, status])
  expect(RootState.circuits.dryer).toMatchObject(told)
})

test('a load is shed as soon as the generator has stopped, though it says nothing new', () => {
  const { RootState, receive } = aCoach({
    circuits: { acLoad: { circuits: { 7: { refName: 'dryer' } } } },
    power: { acPower: { generator: { noShedWhenRunning: true } } },
  })
  // Only the first round sends a load status. In the second, the 0 of the generator alone has to
  // bring the shed back from the 253 received before.
  const shed = [3, 0].map(status => {
    receive('1FFDC', [status])
    if (status) receive('1FFBF', [7, 0xff, SHED])
    vi.advanceTimersByTime(200)
    return RootState.circuits.dryer.shed
  })
  expect(shed).toEqual([false, true])
})

test('the load of a mode that rooms share tells whether that runs', () => {
  const mode = (custZone: string) => ({ zone: 1, customButton: { custZone } })
  const { hvacSvc, receive } = aCoach({
    Hvac: { front: mode('7'), mid: mode('7'), rear: mode('8') },
    circuits: { acLoad: { circuits: { 3: { refName: 'frontCustomButton' } } } },
  })
  const running = [ON, OFF].map(status => {
    receive('1FFBF', [3, 0xff, status])
    return Object.values(hvacSvc.climateZones).map(({ indicators }) => indicators.Cust.status)
  })
  expect(running).toEqual([
    [true, true, false],
    [false, false, false],
  ])
})

test('the electric heat is switched off by its key once it is on, also while it is shed', () => {
  const command = (byte: string) => [`can,0x19FFBE00,${byte}`]
  const canMessages = { on: command('1'), off: command('2') }
  const { hvacSvc, receive, sent } = aCoach({
    circuits: { acLoad: { circuits: { 5: { refName: 'electric', type: 'fuelSource', canMessages } } } },
  })
  // The pause lies between status and touch, so that the previous touch no longer covers the
  // status. OFF is then answered with 01, ON and SHED both with 02: a shed load counts as switched
  // on.
  for (const status of [OFF, ON, SHED]) {
    receive('1FFBF', [5, 0xff, status])
    vi.advanceTimersByTime(3000)
    hvacSvc.activateFuelSource('electric')
  }
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['01', '02', '02'])
})

test('a load that was touched shows the touch at once, whatever an older status says', () => {
  const commands = { on: ['can,0x19FFBE00,01'], off: ['can,0x19FFBE00,02'] }
  const { RootState, powerSvc, receive, sent } = aCoach({
    circuits: { acLoad: { circuits: { 9: { refName: 'outlets', type: 'acPowerUtils', ...commands } } } },
  })
  const { outlets } = RootState.circuits
  // Each tap is followed at once by the older 253, which must not undo it. The first tap turns the
  // shed load off (02), the second on (01); after 3000 ms the status counts again and the load is
  // shed.
  const tap = () => {
    for (const event of ['press', 'pressRelease'] as const) powerSvc.powerUtilityTouchEvent(outlets, event)
    receive('1FFBF', [9, 0xff, SHED])
    return outlets.state
  }
  receive('1FFBF', [9, 0xff, SHED])
  expect([tap(), outlets.shed, tap()]).toEqual([false, false, true])
  vi.advanceTimersByTime(3000)
  expect([outlets.state, outlets.shed]).toEqual([false, true])
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['02', '01'])
})

test.each([
  ['dcDim', '1FEDA', [9, 0xff, 0]],
  ['dcDim1', '1FEBB', [9, 0xff, 0]],
  ['dcLoad', '1FFBD', [9, 0xff, 0]],
  ['P8DcLoad', '16F92', [0, 9, 0, 0, 0, 0, 0, 0]],
])('a second quick touch switches an output of %s off again, whatever an older status says', (section, DGN, off) => {
  const commands = { on: ['can,0x19FFBE00,01'], off: ['can,0x19FFBE00,02'] }
  const { RootState, powerSvc, receive, sent } = withLoads(section, { 9: { type: 'dcPowerUtils', ...commands } })
  const { circuit9: pump } = RootState.circuits
  receive(DGN, off)
  powerSvc.powerUtilityTouchEvent(pump, 'pressRelease')
  // This status still says off after the touch. Were it believed, the second touch would send 01
  // again instead of 02.
  receive(DGN, off)
  expect(pump.state).toBe(true)
  powerSvc.powerUtilityTouchEvent(pump, 'pressRelease')
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['01', '02'])
})

test('a key that is on while its output is off is switched by what it shows', () => {
  const commands = { on: ['can,0x19FFBE00,01'], off: ['can,0x19FFBE00,02'], holdStart: ['can,0x19FFBE00,03'] }
  const { RootState, powerSvc, sent } = aCoach({
    circuits: { dcLoad: { circuits: { 9: { refName: 'fan', type: 'dcPowerUtils', invertState: true, ...commands } } } },
  })
  // No status arrives here. With invertState the key starts out on, so the end of the long press
  // sends off, and the short press after it sends on.
  for (const event of ['press', 'hold', 'holdRelease', 'press', 'pressRelease'] as const) {
    powerSvc.powerUtilityTouchEvent(RootState.circuits.fan, event)
  }
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['03', '02', '01'])
})

test('a key of the power pages changes over only if its finger has left, and over a link', () => {
  const commands = { on: ['can,0x19FFBE00,01'], off: ['can,0x19FFBE00,02'] }
  const coach = aCoach({
    circuits: { dcLoad: { circuits: { 9: { refName: 'fan', type: 'dcPowerUtils', ...commands } } } },
  })
  const { RootState, powerSvc, sent } = coach
  const { fan } = RootState.circuits
  const touchFor = (ms: number, end: 'cancel' | 'lift') => {
    const held = touchKey(
      coach,
      circuitTouch(powerSvc.utilityCommands(fan), event => powerSvc.powerUtilityTouchEvent(fan, event)),
    )
    vi.advanceTimersByTime(ms)
    held[end]()
    return [fan.state === true, sent.length]
  }
  // sent.length is a running total: the two cancelled touches leave it at 0, also the one held for
  // more than a second, and the lift makes it 1.
  expect([touchFor(300, 'cancel'), touchFor(1100, 'cancel'), touchFor(300, 'lift')]).toEqual([
    [false, 0],
    [false, 0],
    [true, 1],
  ])
  RootState.blockCan = true
  expect(touchFor(300, 'lift')).toEqual([true, 1])
})

test('a load on a dimmer output is shed while its room wants it and it is off', () => {
  const midHVAC = { refName: 'midHVACStatus', name: 'Mid A/C', room: 'mid' }
  const { hvacSvc, powerSvc, receive } = aCoach({
    Hvac: { mid: { zone: 2, coolable: true, checkDcDimForEms: true } },
    circuits: { dcDim: { circuits: { 92: { refName: 'midPower', type: 'dcDimEMS', emsLoads: { 1: midHVAC } } } } },
  })
  const [load] = powerSvc.emsLoads
  // At level 0 the load is shed only while the room is cooling; at 200 it is on and shed in
  // neither mode. The check has to run after the mode is set, as it weighs the room against the
  // output.
  const told = [0, 200].map(level => {
    receive('1FEDA', [92, 0xff, level])
    return ['coolStatus', 'off'].map(mode => {
      hvacSvc.climateZones.mid.statuses.coolStatus = mode === 'coolStatus'
      powerSvc.checkDcDimEmsShed('mid')
      return [load.state, load.shed]
    })
  })
  expect(told).toEqual([
    [
      [false, true],
      [false, false],
    ],
    [
      [true, false],
      [true, false],
    ],
  ])
})

test('the owner does without the energy management', () => {
  const options = { 1: { byte1: { refName: 'emsOverride', type: 'dalwynEmsOverride' } } }
  const { RootState, powerSvc, receive, sent } = aCoach({
    DGN: { status: { TOVRIK_OPTIONS: 'FFEF' } },
    circuits: { tovrikOptions: { circuits: options } },
  })
  receive('1FFEF', [1, 1])
  powerSvc.emsToggle()
  // This repeats the status from before the toggle and must not switch the override back on.
  receive('1FFEF', [1, 1])
  expect([RootState.circuits.emsOverride.state, sent]).toEqual([false, ['19FED900 FF 96 20 0F 00 00 D1 EA']])
  receive('1FFEF', [1, 0])
  vi.advanceTimersByTime(3000)
  receive('1FFEF', [1, 1])
  // Without a second byte the message tells nothing of the override, which stays on.
  receive('1FFEF', [1])
  expect(RootState.circuits.emsOverride.state).toBe(true)
})
