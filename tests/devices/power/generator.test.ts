/*
 * Follows a generator from its status messages to what the owner reads, and from the keys to the
 * commands that go out. The text depends on the status number together with the start and stop
 * outputs, which withGenerator sets up as circuits 87 and 90; genRun tells separately whether it
 * runs. Tests put keys, options and locks into the shared RootState before they send a message or
 * touch a key. Where the Onan view is set, the messages of that generator decide the text instead.
 */
import { describe, expect, test, vi } from 'vitest'
import onanFaults from '../../../app/json/onanFaults.json'
import type { AcPower } from '../../../classes/Power/Power'
import type { ConfigRecord } from '../../../common/circuit'
import { aCoach, aDocument } from '../../coach'

const start = ['can,0x19FFDA00,01,FF,FF,FF,FF,FF,FF,FF']
const stop = ['can,0x19FFDA00,00,FF,FF,FF,FF,FF,FF,FF']
const keys = { 87: { refName: 'genStart', start }, 90: { refName: 'genStop', stop } }

/**
 * genStart is merged into circuit 87 alone. shown is the live object and not a copy, so tests can
 * read it again after later messages.
 */
function withGenerator(acPower: ConfigRecord = {}, genStart: object = {}) {
  const dcDim = { circuits: { ...keys, 87: { ...keys[87], ...genStart } } }
  const coach = aCoach({
    circuits: { dcDim },
    DGN: { status: { GENERATOR_STATUS_2: 'FFDB' } },
    power: { acPower: { ags: {}, ...acPower } },
  })
  const { genStart: startKey, genStop: stopKey } = coach.RootState.circuits
  return Object.assign(coach, { startKey, stopKey, shown: coach.powerSvc.power.acPower as AcPower })
}

describe('what the generator does', () => {
  const simple = { expandedGenStatus: false }
  const plain = { generator: { FFGenStatus: true } }
  const engine = { ags: { hasAes: true } }
  const [neither, starts, stops] = [{}, { startKey: true }, { stopKey: true }]

  // For status 3, a start key that is still on gives Starting, neither key gives Running, and the
  // stop key gives Priming, or Stopping where primable is false. FFGenStatus leaves the keys out,
  // so 3 with the stop key stays Running. With expandedGenStatus false a cranking generator at 2
  // reads Stopped and does not count as running.
  test.each<[status: number, keys: { startKey?: boolean; stopKey?: boolean }, ConfigRecord, string, runs: boolean]>([
    [0, neither, {}, 'Stopped', false],
    [0, stops, {}, 'Stopping', false],
    [0, stops, plain, 'Stopped', false],
    [0, stops, engine, 'Not Running', false],
    [1, starts, {}, 'Preheat', true],
    [2, starts, {}, 'Cranking', true],
    [2, starts, plain, 'Starting', true],
    [3, starts, {}, 'Starting', true],
    [3, neither, {}, 'Running', true],
    [3, stops, {}, 'Priming', true],
    [3, stops, { primable: false }, 'Stopping', true],
    [3, stops, plain, 'Running', true],
    [11, neither, {}, 'Stopped', false],
    [15, neither, {}, 'Stopping', true],
    [2, starts, simple, 'Stopped', false],
    [3, starts, simple, 'Running', true],
    [3, neither, { hasGenText: false }, '', true],
  ])('status %i with the keys %j and %j reads "%4$s"', (status, keys, acPower, genText, genRun) => {
    const { receive, shown, startKey, stopKey } = withGenerator(acPower)
    startKey.state = keys.startKey
    stopKey.state = keys.stopKey
    receive('1FFDC', [status])
    expect(shown).toMatchObject({ genText, genRun })
  })

  test('follows its keys, though the module holds back what says nothing new', () => {
    const { receive, shown } = withGenerator()
    // 90 is the stop output, on at 200 and off at 0. The generator sends its 0 just once, so the
    // change of the output alone has to renew the text.
    receive('1FEDA', [90, 255, 200, 252, 255, 4, 0])
    receive('1FFDC', [0])
    vi.advanceTimersByTime(1000)
    expect(shown.genText).toBe('Stopping')
    receive('1FEDA', [90, 255, 0, 252, 255, 4, 0])
    vi.advanceTimersByTime(200)
    expect(shown.genText).toBe('Stopped')
  })

  test('lifts the limits of the climate also where it has no text', () => {
    const { receive, shown } = withGenerator({ hasGenText: false })
    const runs = [3, 0].map(status => {
      receive('1FFDC', [status])
      return shown.genRun
    })
    expect(runs).toEqual([true, false])
  })

  test('is what an output shows that does not tell its own state', () => {
    const { receive, shown, startKey } = withGenerator({}, { actOnStatus: true })
    // With actOnStatus the start key gets its state from the generator: on at 1 and 2, off at 3.
    // The text of 3 is therefore Running and not Starting.
    const states = [1, 2, 3].map(status => {
      receive('1FFDC', [status])
      return [startKey.state, shown.genText]
    })
    expect(states).toEqual([
      [true, 'Preheat'],
      [true, 'Cranking'],
      [false, 'Running'],
    ])
  })

  test('tells whether it feeds the coach, unless an input does', () => {
    const { RootState, powerSvc, receive } = withGenerator()
    receive('1FFDC', [0xff])
    expect(powerSvc.generatorInput).toBe(false)
    receive('1FFDC', [3])
    expect(powerSvc.generatorInput).toBe(true)
    // From here on an input is active, and it wins over the 0 that the generator reports next.
    RootState.options = { OptGeneratorInput: { refName: 'OptGeneratorInput', byte: 1, circuits: 6, state: 1 } }
    receive('1FFDC', [0])
    expect(powerSvc.generatorInput).toBe(true)
  })
})

// The minutes take four bytes, low byte first: 0x5a is 90, so 1.5 hours. The second count is not a
// time but no data.
test.each([
  [[0x5a, 0, 0, 0], '1.5'],
  [[0xfe, 0xff, 0xff, 0xff], '--'],
])('it has run for %j: %s hours', (minutes, hours) => {
  const { receive, shown } = withGenerator()
  receive('1FFDC', [3, ...minutes])
  expect(shown.ags?.genRunTimeHours).toBe(hours)
})

test('a generator by Orvath tells more of its engine, another one nothing', () => {
  const engine = (acPower: ConfigRecord) => {
    const { receive, shown } = withGenerator(acPower)
    // 101 half percents are cut to 50, and 0x010a is 266 × 0.05 = 13.3 volts. In the next message
    // 65 less 40 gives the temperature of 25, and 0x7020 is 28704 / 8 = 3588 for the speed.
    receive('1FFDC', [3, 0, 0, 0, 0, 101, 0x0a, 0x01])
    receive('1FFDB', [0, 65, 200, 0x20, 0x70])
    return [shown.genLoad, shown.BatteryStartVolts, shown.genTemp, shown.genOilPressure, shown.genSpeed]
  }
  expect(engine({ hasOrvathGenerator: true })).toEqual([50, 13.3, 25, 'OK', 3588])
  expect(engine({})).toEqual(Array(5).fill(undefined))
})

test.each([
  ['it stands', 0, 1, undefined],
  ['it warms up while the shore feeds the coach', 3, 1, undefined],
  ['it feeds the coach', 3, 0, '60.0'],
])('a generator has the frequency of the lines only if %s', (_, status, source, hertz) => {
  const { powerCtrl, receive } = aCoach({
    circuits: { atsStat1: { circuits: { 9: { refName: 'line1' } } } },
    power: { acPower: { transferSwitch: '40350' } },
  })
  receive('1FFDC', [status])
  receive('1FFAA', [1, source])
  // The line measures 60.0 in each row, as 0x1e00 is 7680 / 128. It counts as the generator's only
  // with status 3 and source 0 together.
  receive('1FFAD', [9, 0x60, 0x09, 0xf0, 0x7d, 0x00, 0x1e])
  expect(powerCtrl.generatorFrequency()).toBe(hertz)
})

test('a fault is taken back by the next start, not by a generator that runs on without giving power', () => {
  const { messageCenterSvc, receive } = withGenerator()
  const afterStatus = (status: number) => {
    receive('1FFDC', [status])
    return messageCenterSvc.shown.length
  }
  afterStatus(3)
  messageCenterSvc.raiseError('transferSwitch', 'generatorFault')
  // The first 3 here follows another 3 and is no start, so the fault stays; only the 3 after the 0
  // takes it back.
  expect([afterStatus(3), afterStatus(0), afterStatus(3)]).toEqual([1, 1, 0])
})

describe('a key of the generator', () => {
  const steps = ['press', 'hold', 'holdRelease', 'press', 'pressRelease'] as const

  test('sends one command for each press, or what the coach has for every step', () => {
    const { powerSvc, sent } = withGenerator()
    for (const step of steps) powerSvc.checkGenCommand('genStart', step)
    expect(sent).toEqual(Array(2).fill('19FFDA00 01 FF FF FF FF FF FF FF'))

    // Commands for single steps replace the one for each press. hold has none here and sends
    // nothing, so five steps give four frames.
    const own = withGenerator({}, { press: start, pressRelease: stop, holdRelease: stop })
    for (const step of steps) own.powerSvc.checkGenCommand('genStart', step)
    expect(own.sent.map(frame => frame.slice(9, 11))).toEqual(['01', '00', '01', '00'])
  })

  test('passes every lock where it stops the generator, and keeps that from starting by itself', () => {
    const { RootState, bleSocketSvc, powerSvc } = withGenerator()
    RootState.blockCan = true
    powerSvc.checkGenCommand('genStart', 'press')
    powerSvc.checkGenCommand('genStop', 'press')
    powerSvc.agsOff()
    // The second argument of sendCAN marks a stop. The start pressed above must not carry it, so
    // its 0x01 is missing from the list.
    const stops = vi.mocked(bleSocketSvc.sendCAN).mock.calls.filter(([, isStop]) => isStop)
    // The generator itself, then two settings of its automatic start.
    expect(stops.map(([{ data }]) => data[0])).toEqual(['0x00', '0xff', '0xff'])
  })

  test('starts nothing over the remote link; a stop still goes out', () => {
    const { SocketSvc, powerSvc, webSocketSvc } = withGenerator({}, { press: start, hold: start, holdRelease: stop })
    const sent: unknown[] = []
    SocketSvc.setActiveSocket('remote')
    webSocketSvc.sendCAN = async ({ data }) => void sent.push(data[0])
    powerSvc.genStartRequested = true
    powerSvc.checkGenCommand('genStart', 'press')
    powerSvc.checkGenCommand('genStart', 'hold')
    // A start over the link only asks for a confirmation and takes the request back. The release
    // of the start key stays silent too, although its command is a stop; the stop key gets
    // through.
    expect([sent, powerSvc.remoteConfirm, powerSvc.genStartRequested]).toEqual([[], true, false])
    powerSvc.checkGenCommand('genStart', 'holdRelease')
    expect(sent).toEqual([])
    powerSvc.checkGenCommand('genStop', 'press')
    expect(sent).toEqual(['0x00'])
  })
})

test('an Onan generator speaks for itself, and the owner hears of its faults', async () => {
  const DGN = { status: { ONAN_GENERATOR_STATUS: 'FF00', ONAN_ACTIVE_FAULT_STATUS: 'FECB' } }
  const coach = aCoach({ views: { onanGenerator: true }, DGN }, { files: { 'onanFaults.json': onanFaults } })
  const { configLoaderSvc, powerSvc, receive, sideBarCtrl } = coach
  // The fault list arrives asynchronously, so the messages wait until it is there.
  await vi.waitFor(() => expect(powerSvc.onan?.faults).toEqual(onanFaults.faults))
  receive('0FF00', [4, 0, 40])
  // genRun is false after this 0, while the text stays with the Onan status and still reads
  // Running.
  receive('1FFDC', [0, 0, 0, 0, 0])
  const { genRun, genText, onan } = powerSvc.power.acPower ?? {}
  expect([genRun, genText, onan?.genLoad]).toEqual([false, 'Running', 40])
  receive('0FECB', [0x10, 0, 0xbe, 0, 0x02, 1], 0x41)
  receive('0EBFF', [1, 0, 0, 0xbe, 0, 0x0b, 1, 0], 0x41)
  expect([sideBarCtrl.covers()[0], powerSvc.onan?.prevFaultList[0].code]).toEqual(['onanFault', 'FC: 36'])
  // A document without the Onan view hands the text back to the common status.
  configLoaderSvc.populateData({ data: aDocument() })
  receive('1FFDC', [0])
  expect(powerSvc.power.acPower?.genText).toBe('Stopped')
})
