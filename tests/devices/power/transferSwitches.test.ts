/*
 * Checks how reports of a transfer switch or power monitor turn into AC line readings, the active
 * source and a fault for lines gone silent. The make and the source decide which two lines count,
 * and the tests read the live acPower object after feeding messages. Timeouts and faults need
 * vitest's fake clock. For a power monitor a generator input of the coach can overrule the
 * reported source.
 */
import { describe, expect, test, vi } from 'vitest'
import type { ConfigRecord } from '../../../common/circuit'
import { aCoach } from '../../coach'

const lines = [6, 9, 25, 134, 137, 153].map(line => [line, { refName: `line${line}` }])

function aSwitch(transferSwitch: string, acPower: ConfigRecord = {}, power: ConfigRecord = {}) {
  const circuits = { atsStat1: { circuits: Object.fromEntries(lines) } }
  const coach = aCoach({ circuits, power: { ...power, acPower: { transferSwitch, ...acPower } } })
  return Object.assign(coach, { shown: coach.powerSvc.power.acPower ?? {} })
}

const [GENERATOR, SHORE, NONE] = [0, 1, 3]
/** 120.0 V, 12.0 A and 62.0 Hz. */
const readings = [0x60, 0x09, 0xf0, 0x7d, 0x00, 0x1f]

describe('the lines of AC power', () => {
  // The second line is the first one plus 128, as in 9 and 137. Only the 40450 changes lines with
  // the source, from 9 on the generator to 25 on shore.
  test.each([
    ['40350', SHORE, 9, 137],
    ['40450', GENERATOR, 9, 137],
    ['40450', SHORE, 25, 153],
    ['acPowerMonitor', SHORE, 6, 134],
  ])('of a %s at source %i are %i and %i', (make, source, first, second) => {
    const { receive, shown } = aSwitch(make)
    receive('1FFAA', [1, source])
    // All lines that do not belong to this make and source speak first, and none of them may
    // create a reading.
    for (const [line] of lines) if (line !== first && line !== second) receive('1FFAD', [Number(line), ...readings])
    expect(shown.shore).toBeUndefined()
    receive('1FFAD', [first, ...readings])
    // Volts and hertz are marked as missing by 0xffff. The current is 0x7168, or 29032 counts,
    // which would be -148.4 A and shows as '---'.
    receive('1FFAD', [second, 0xff, 0xff, 0x68, 0x71, 0xff, 0xff])
    const legs = {
      leg1: { out: { volts: '120.0', current: '12.0', frequency: '62.0' } },
      leg2: { out: { volts: '--', current: '---', frequency: '--' } },
    }
    expect([shown.shore, shown.generator]).toEqual([legs, legs])
  })

  test('have two hertz too many where the inverter reads them', () => {
    const { receive, shown } = aSwitch('40350', {}, { readingsFrom: 'inverter' })
    const hertz = () => shown.shore?.leg1?.out?.frequency
    // 0x1f00 is 7936 counts of 1/128 Hz, thus 62. Two are taken off if the last byte is 0, but not
    // if it is 0xff.
    receive('1FFAD', [9, ...readings, 0])
    expect(hertz()).toBe('60.0')
    receive('1FFAD', [9, 0x60, 0x09, 0, 0x7d, 0xff, 0xff, 0])
    expect(hertz()).toBe('--')
    receive('1FFAD', [9, ...readings, 0xff])
    expect(hertz()).toBe('62.0')
  })

  test('are missed while the generator feeds the coach, but not without a link', () => {
    const { SocketSvc, bleSocketSvc, messageCenterSvc, receive } = aSwitch('40450')
    const ask = vi.spyOn(SocketSvc, 'requestCurrentStateByDgn')
    const faults = () => messageCenterSvc.shown.map(({ notification }) => notification.title)
    receive('1FFAA', [1, GENERATOR])
    receive('1FFAD', [9, ...readings])
    // Without a synced link, silence proves nothing, so 100 s pass without a fault. Once the link
    // is ready, it takes 45 s, and before that the switch is asked again for its source.
    Object.assign(bleSocketSvc, { isSynced: false })
    vi.advanceTimersByTime(100_000)
    expect(faults()).toEqual([])
    Object.assign(bleSocketSvc, { isSynced: true })
    bleSocketSvc.listeners.raise('ready')
    vi.advanceTimersByTime(40_000)
    // The generator may have been stopped, of which nothing was heard yet.
    expect(ask.mock.calls).toEqual([['0x1FFAA']])
    expect(faults()).toEqual([])
    vi.advanceTimersByTime(5000)
    expect(faults()).toEqual(['Generator Fault'])
    receive('1FFAD', [25, ...readings])
    expect(faults()).toEqual(['Generator Fault'])
    receive('1FFAD', [137, ...readings])
    expect(faults()).toEqual([])
  })

  test('stay missed when all that their switch has said is read again', () => {
    const { messageCenterSvc, receive, socketCanSvc } = aSwitch('40450')
    for (const line of [137, 9]) {
      receive('1FFAD', [line, ...readings])
      vi.advanceTimersByTime(1000)
    }
    receive('1FFAA', [1, GENERATOR])
    vi.advanceTimersByTime(45_000)
    expect(messageCenterSvc.errorCount).toBe(1)
    receive('1FFAA', [1, GENERATOR])
    // Reading old messages again must not pass for fresh line readings, or the fault would vanish
    // although the lines are still silent. Advancing by 0 runs the timers that are already due.
    socketCanSvc.readAgain(0)
    vi.advanceTimersByTime(0)
    expect(messageCenterSvc.errorCount).toBe(1)
  })
})

test('the source is the one before once the transfer switch has fallen silent', () => {
  const { receive, shown } = aSwitch('40350', { active: 'inverter' })
  receive('1FFAA', [1, GENERATOR])
  receive('1FFAA', [1, NONE])
  expect(shown.active).toBe('')
  vi.advanceTimersByTime(99_000)
  // This report starts the 100 s anew. After they run out, the source returns to the configured
  // 'inverter', not to the generator or the empty source reported earlier.
  receive('1FFAA', [1, SHORE])
  vi.advanceTimersByTime(99_000)
  expect(shown.active).toBe('shore')
  vi.advanceTimersByTime(1000)
  expect(shown.active).toBe('inverter')
})

test.each(['40350', '40450', 'acPowerMonitor'])('a %s that says nothing of its service keeps it', make => {
  const { powerSvc, receive, shown } = aSwitch(make)
  receive('1FFAB', [6, 0x08])
  const told = () => [shown.active, shown.shoreBreakerSize, powerSvc.transferSwitch?.shoreBreakerLock]
  expect(told()).toEqual(['shore', 50, true])
  // 0xff carries no service, so the source, the size and the lock stay as the 50 A report left
  // them.
  receive('1FFAB', [6, 0xff])
  expect(told()).toEqual(['shore', 50, true])
})

test('a power monitor follows the input of the generator where the coach has one', () => {
  const { RootState, powerSvc, receive, shown } = aSwitch('acPowerMonitor')
  receive('1FFAA', [1, GENERATOR])
  expect(shown).toMatchObject({ active: 'generator', specialActive: false })
  // From here on the generator input decides, so a switch report that names the generator gives
  // 'shore' while that input is off.
  RootState.options = { OptGeneratorInput: { refName: 'OptGeneratorInput', byte: 2, circuits: 1 } }
  receive('1FFAA', [1, GENERATOR])
  expect(shown).toMatchObject({ active: 'shore', specialActive: false })
  powerSvc.generatorInput = true
  powerSvc.POWER_MONITOR_GEN_STATUS_E210()
  expect(shown).toMatchObject({ active: 'generator', specialActive: 'gen auto' })
  // A service report without shore power must not displace the generator while its input is on.
  receive('1FFAB', [134, 0x3c])
  expect(shown).toMatchObject({ active: 'generator', specialActive: 'gen auto' })
})

test('a power monitor without power from the shore is not on shore once the generator is off', () => {
  const { RootState, powerCtrl, powerSvc, receive, shown } = aSwitch('acPowerMonitor')
  RootState.options = { OptGeneratorInput: { refName: 'OptGeneratorInput', byte: 2, circuits: 1 } }
  // The service 0x3c means no shore power, which changes the source but keeps the last size of 50
  // A.
  const sources = [0x08, 0x3c, 0x04].map(service => {
    receive('1FFAB', [6, service])
    powerSvc.POWER_MONITOR_GEN_STATUS_E210()
    return [shown.active, shown.shoreBreakerSize]
  })
  expect(sources).toEqual([
    ['shore', 50],
    ['No shore auto', 50],
    ['shore', 30],
  ])
  expect(powerCtrl.isOnShore()).toBe(true)
  powerSvc.generatorInput = true
  receive('1FFAB', [6, 0x04])
  // The shown source still says 'shore', but isOnShore takes the generator input into account and
  // already answers false.
  expect([shown.active, powerCtrl.isOnShore()]).toEqual(['shore', false])
})
