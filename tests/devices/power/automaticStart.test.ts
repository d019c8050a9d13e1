/*
 * Checks how the power service keeps the settings and switches of the automatic generator start.
 * Reports of the main controller arrive as numbered settings in 15FCE frames and change one shared
 * power object; methods of the service change that object too and send writes followed by
 * questions. After a switch is touched, reports are held off for a while, so several tests move
 * the fake clock before they report again. Another circuit, a variable or an engine can take over
 * from the main controller, and the later tests follow who is believed then.
 */
import { describe, expect, test, vi } from 'vitest'
import type { AgsSettings, Power } from '../../../classes/Power/Power'
import type { Circuit, CvCircuit } from '../../../common/circuit'
import { aCoach, type Coach } from '../../coach'

const alternative = { refName: 'powerGuard', on: ['can,0x19FEDB00,01'], off: ['can,0x19FEDB00,00'] }

/**
 * The ags argument is spread in last, so it wins over an ags inside power. The circuit at output
 * 91 is the one that the tests of another automatic start switch.
 */
function withStart(ags: AgsSettings = {}, power: Power = {}) {
  const coach = aCoach({
    circuits: { dcDim: { circuits: { 91: { ...alternative, type: 'ags' } } } },
    power: { ...power, acPower: { ...power.acPower, ags } },
  })
  // Both shown and settings are references taken once, so the tests see later changes only because
  // the service alters these objects in place.
  const { power: shown } = coach.powerSvc
  return Object.assign(coach, {
    shown,
    settings: shown.acPower?.ags as AgsSettings,
    /** A setting of the main controller, as it reports it. */
    report: (setting: number, ...value: number[]) => coach.receive('15FCE', [setting, 0, ...value]),
  })
}

/** What was written to the main controller ("47=1") or asked of it ("47?"), and everything else as it was sent. */
const told = ({ sent }: Coach) =>
  sent.splice(0).map(frame => {
    // The groups are the setting, the low byte of its value and the operation, where D1 is a
    // write. A write of 0C with 3C 00 becomes "12=60"; the high byte is matched but not told. The
    // empty array lets a frame of another kind fall through unchanged.
    const [, setting, value, operation] = frame.match(/^19FED900 FF \w\w (..) 0F (..) .. (D1|D3|E0)/) ?? []
    if (!setting) return frame
    return `${Number.parseInt(setting, 16)}${operation === 'D1' ? `=${Number.parseInt(value, 16)}` : '?'}`
  })

describe('the settings', () => {
  // Values are low byte first. Volts count in twentieths: 0xEA is 234, or 11.7. Settings 14, 15
  // and 22 are divided by 60: 0x1C20 is 7200, shown as 120. Setting 21 holds two separate bytes,
  // 43 and 44 hold hour and minute, and 0xFFFF leaves the field without a value.
  test.each<[setting: number, value: number[], field: keyof AgsSettings, shown: unknown]>([
    [12, [60, 0], 'voltBasedStartTime', 60],
    [13, [0xea, 0], 'voltBasedShutoffVoltage', 11.7],
    [14, [0x20, 0x1c], 'voltBasedShutoffTime', 120],
    [15, [0x84, 0x03], 'voltBasedMinRunTime', 15],
    [22, [0xd0, 0x02], 'voltBasedMaxRunTime', 12],
    [49, [0x22, 0x01], 'voltBasedStartVoltage', 14.5],
    [21, [5, 40], 'numberOfRetries', 5],
    [21, [5, 40], 'timeBetweenRetries', 40],
    [43, [0, 0], 'quietTimeStartValue', { value: '12:00 am', hour: 0, minutes: 0 }],
    [43, [12, 0], 'quietTimeStartValue', { value: '12:00 pm', hour: 12, minutes: 0 }],
    [44, [23, 45], 'quietTimeEndValue', { value: '11:45 pm', hour: 23, minutes: 45 }],
    [13, [0xff, 0xff], 'voltBasedShutoffVoltage', undefined],
  ])('%i with %j has %s be %j', (setting, value, field, shown) => {
    const { report, settings } = withStart()
    report(setting, ...value)
    expect(settings[field]).toEqual(shown)
  })

  test('are sent as they were reported', () => {
    const coach = withStart()
    const { powerSvc, report, sent } = coach
    const reports = { 12: [60, 0], 13: [0xea, 0], 14: [0x20, 0x1c], 15: [0x84, 3], 22: [0xd0, 2], 49: [0x22, 1] }
    // The reports fill the settings first, since a command sends what the shared object holds.
    for (const [setting, value] of Object.entries({ ...reports, 21: [5, 40], 43: [21, 30], 44: [7, 5] })) {
      report(Number(setting), ...value)
    }
    powerSvc.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_TIME()
    powerSvc.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_VOLTS()
    powerSvc.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_TIME()
    powerSvc.GENERIC_INDICATOR_COMMAND_MIN_RUNTIME()
    powerSvc.GENERIC_INDICATOR_COMMAND_MAX_RUNTIME()
    powerSvc.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_VOLTS()
    powerSvc.GENERIC_INDICATOR_COMMAND_NUM_RETRIES()
    powerSvc.GENERIC_INDICATOR_COMMAND_TIME_BETWEEN_RETRIES()
    powerSvc.QUIET_TIME_START_TIME_COMMAND()
    powerSvc.QUIET_TIME_END_TIME_COMMAND()
    // The retries and the time between them share setting 21, so each command fills the byte of
    // the other with FF: 05 FF and then FF 28.
    expect(sent.filter(frame => frame.endsWith('D1 EA'))).toEqual([
      '19FED900 FF 81 0C 0F 3C 00 D1 EA',
      '19FED900 FF 81 0D 0F EA 00 D1 EA',
      '19FED900 FF 81 0E 0F 20 1C D1 EA',
      '19FED900 FF 81 0F 0F 84 03 D1 EA',
      '19FED900 FF 81 16 0F D0 02 D1 EA',
      '19FED900 FF 81 31 0F 22 01 D1 EA',
      '19FED900 FF 81 15 0F 05 FF D1 EA',
      '19FED900 FF 81 15 0F FF 28 D1 EA',
      '19FED900 FF 81 2B 0F 15 1E D1 EA',
      '19FED900 FF 81 2C 0F 07 05 D1 EA',
    ])
    // Every write is followed by a question for the same setting, ten of each.
    expect(sent.filter(frame => frame.endsWith('D3 FF'))).toHaveLength(10)
  })

  test('are not sent without a value, or with one that is too large', () => {
    const { powerSvc, sent, settings } = withStart()
    powerSvc.QUIET_TIME_START_TIME_COMMAND()
    powerSvc.GENERIC_INDICATOR_COMMAND_NUM_RETRIES()
    // Sent times 60, 1093 is 65580, which does not fit in two bytes; 1092 would give 65520 and
    // fit.
    settings.voltBasedMaxRunTime = 1093
    powerSvc.GENERIC_INDICATOR_COMMAND_MAX_RUNTIME()
    expect(sent).toEqual([])
  })
})

test('the notice of the days that are left replaces the one before', () => {
  const { messageCenterSvc, report } = withStart()
  const after = (hours: number) => {
    report(3, hours & 0xff, hours >> 8)
    return messageCenterSvc.shown.map(({ notification }) => notification.marquee)
  }
  const NO_DATA = 0xffff
  // The order matters, as each notice builds on the one before. Hours are rounded up to days, so
  // 25 gives 2 days, and more than 120 gives no notice. Missing data leaves the last notice
  // standing, while 240 takes it away.
  expect([121, 120, 25, NO_DATA, 24, 0, 240].map(after)).toEqual([
    [],
    ['Auto-disable in 5 days'],
    ['Auto-disable in 2 days'],
    ['Auto-disable in 2 days'],
    ['Auto-disable in 1 day'],
    ['Has been auto-disabled'],
    [],
  ])
})

describe('what it starts for', () => {
  test('is switched at once, and an older report does not take it back', () => {
    const coach = withStart()
    const { powerSvc, report, shown } = coach
    powerSvc.voltStartToggle()
    // This report still has the value from before the touch, and the switch must not jump back.
    report(47, 0)
    expect([shown.voltBasedStart, told(coach)]).toEqual([true, ['47=1', '47?']])
    report(47, 1)
    vi.advanceTimersByTime(3000)
    expect(shown.voltBasedStart).toBe(true)
    powerSvc.quietTimeToggle()
    expect(told(coach)).toEqual(['54=1', '54?'])
  })

  test('is the climate only after a question; without it, the shore power does not count', () => {
    const coach = withStart()
    const { powerSvc, report, shown, sideBarCtrl } = coach
    // Without the climate start neither call sends a thing: the first has no effect and the second
    // only opens the question.
    powerSvc.insufShoreStartToggle()
    powerSvc.hvacLoadTrig()
    expect([sideBarCtrl.covers().at(-1), told(coach)]).toEqual(['hvacLoadWarning', []])
    powerSvc.climateStartToggle()
    powerSvc.insufShoreStartToggle()
    expect([shown.insufShoreStart, told(coach)]).toEqual([true, ['46=1', '46?', '51=1', '51?']])
    report(51, 1)
    // Now that the climate start is on, the same call needs no question and switches off both it
    // and the shore power start.
    powerSvc.hvacLoadTrig()
    expect([powerSvc.hvacLoadWarning, told(coach)]).toEqual([false, ['46=0', '46?', '51=0', '51?']])
    report(51, 0)
    // Once the wait is over a report is believed again, so the 1 that follows turns the flag on.
    vi.advanceTimersByTime(3000)
    expect(shown.insufShoreStart).toBe(false)
    report(51, 1)
    expect(shown.insufShoreStart).toBe(true)
  })

  // The last three bytes are climate, voltage and shore power. With neither climate nor shore
  // power set, as in the first row, the shore flag keeps no value.
  test.each([
    [[0, 1, 0], { climateStart: false, voltBasedStart: true, insufShoreStart: undefined }],
    [[1, 0, 0], { climateStart: true, voltBasedStart: false, insufShoreStart: false }],
    [[0, 0, 1], { climateStart: false, voltBasedStart: false, insufShoreStart: true }],
  ])('an option frame tells by %j', (bytes, flags) => {
    const { powerSvc, report, shown } = withStart()
    // A report of setting 51 does not bring the flag into being; it counts only where the flag
    // already has a value.
    report(51, 1)
    expect(shown.insufShoreStart).toBeUndefined()
    powerSvc.E210_AGS_TRIGGER_STATUS([8, 0, 0, 0, 0, ...bytes])
    expect(shown).toMatchObject(flags)
  })
})

test('what is on stays on where a message says nothing of it', () => {
  const options = { 7: { refName: 'start', type: 'e210power' }, 8: { refName: 'causes', type: 'triggers' } }
  const { RootState, powerSvc, receive } = aCoach({
    circuits: { E210: { circuits: options } },
    power: { insufShoreStart: false },
  })
  const settings = [1, 46, 47, 51, 54]
  const shown = () => {
    const { ags, climateStart, insufShoreStart, quietTime, voltBasedStart } = powerSvc.power
    return [ags, climateStart, voltBasedStart, insufShoreStart, quietTime, RootState.quietTimeEnabled]
  }
  for (const setting of settings) receive('15FCE', [setting, 0, 1])
  // Setting 4 carries 0 where the others carry 1, and the quiet time counts as on after it.
  receive('15FCE', [4, 0, 0])
  expect(shown()).toEqual(Array(6).fill(true))
  // These frames end before the value byte. Reading the missing byte as 0 would switch everything
  // off.
  for (const setting of [...settings, 4]) receive('15FCE', [setting, 0])
  for (const option of Object.keys(options)) receive('1E210', [Number(option)])
  expect(shown()).toEqual(Array(6).fill(true))
})

describe('another automatic start', () => {
  const option = (): CvCircuit => ({ refName: 'other', altAGS: 'powerGuard', agsName: 'Power Guard' })
  const isOn = (state: boolean): Circuit => ({ refName: 'powerGuard', state })
  // Eleven characters cover the identifier and the first data byte, as in "19FEDB00 01"; the
  // filler behind them is left out of the comparison.
  const [ON, OFF] = ['01', '00'].map(byte => `19FEDB00 ${byte} FF FF FF FF FF FF FF`.slice(0, 11))

  test('is switched by its own circuit, and tells itself whether it is on', () => {
    const coach = withStart()
    const { powerSvc, report, sent, settings, shown } = coach
    powerSvc.processAltAgs(option(), true)
    expect(settings.name).toBe('Power Guard')
    powerSvc.agsToggle()
    expect(sent.map(frame => frame.slice(0, 11))).toEqual([ON])
    powerSvc.agsAltStatus(isOn(true))
    // The wait after the touch has to pass first, so that the report is refused because another
    // circuit is in charge and not because it came too soon.
    vi.advanceTimersByTime(5000)
    report(1, 0)
    expect(shown.ags).toBe(true)
    powerSvc.agsAltStatus(isOn(false))
    report(1, 0)
    expect(shown.ags).toBe(false)
  })

  test('goes off with the generator, which would start again otherwise', () => {
    const coach = withStart()
    const { powerSvc, sent, shown } = coach
    powerSvc.processAltAgs(option(), true)
    powerSvc.agsAltStatus(isOn(true))
    powerSvc.agsOff()
    // This has to come before told, which empties sent.
    expect(sent[0].slice(0, 11)).toBe(OFF)
    expect([shown.ags, told(coach).slice(1)]).toEqual([false, ['0=0', '0?', '1=0', '1?']])
    // The other start is off by now, so its circuit gets no second off frame, while settings 0 and
    // 1 are written again.
    powerSvc.agsOff()
    expect(told(coach)).toEqual(['0=0', '0?', '1=0', '1?'])
  })

  test('leaves the usual one in charge once the coach has it no more', () => {
    const { powerSvc, report, settings, shown } = withStart()
    const other = option()
    powerSvc.processAltAgs(other, true)
    powerSvc.agsAltStatus(isOn(true))
    powerSvc.processAltAgs(other, false)
    report(1, 0)
    expect([settings.name, settings.altAGS, shown.ags]).toEqual(['AGS', undefined, false])
  })
})

test('a variable may say whether it is on, in place of the main controller', () => {
  const { powerSvc, report, shown } = withStart()
  // With opposite set the last byte is turned round: 0 means on and 1 means off. The report of
  // setting 1 in between changes nothing.
  const variable = { refName: 'agsOn', target: 'state', opposite: true }
  powerSvc.processAgsCV(variable, [60, 0, 0])
  report(1, 0)
  expect(shown.ags).toBe(true)
  powerSvc.processAgsCV(variable, [60, 0, 1])
  expect(shown.ags).toBe(false)
})

test('an engine tells what it does while it may start by itself, and else follows the ignition', () => {
  const { powerSvc, shown } = withStart({ hasAes: true })
  const text = () => shown.acPower?.genText
  powerSvc.processAes(true)
  expect(text()).toBe('Running')
  // From here on the engine status decides the text: the ignition going off does not change it,
  // and neither does the unlisted state 9.
  shown.ags = true
  powerSvc.processAESStatus([0, 0, 2])
  powerSvc.processAes(false)
  powerSvc.processAESStatus([0, 0, 9])
  expect(text()).toBe('Starting')
})

// A shore sensor is asked first. One with watchDummy gives a numbered state that outweighs the
// flag: 0, 6 and 7 are Disabled, Quiet Time and Shore. Otherwise the flag decides, and the quiet
// time matters only while it is on and no other circuit does the switching.
test.each<
  [shoreSense: object | undefined, ags: boolean | undefined, quiet: boolean, altAGS: string | undefined, state: string]
>([
  [undefined, undefined, false, undefined, 'Unknown'],
  [undefined, false, true, undefined, 'Disabled'],
  [undefined, true, false, undefined, 'Enabled'],
  [undefined, true, true, undefined, 'Quiet Time'],
  [undefined, true, true, 'powerGuard', 'Enabled'],
  [{ state: true }, false, false, undefined, 'Shore'],
  [{ state: true, shoreName: 'Plugged' }, false, false, undefined, 'Plugged'],
  [{ watchDummy: true, state: 0 }, true, false, undefined, 'Disabled'],
  [{ watchDummy: true, state: 6 }, true, false, undefined, 'Quiet Time'],
  [{ watchDummy: true, state: 7 }, true, false, undefined, 'Shore'],
])(
  'with the sensor %j, on: %j, at a quiet time: %j, and switched by %s it is "%s"',
  (sensor, ags, quiet, altAGS, state) => {
    const { RootState, powerSvc, shown } = withStart({ altAGS })
    shown.ags = ags
    RootState.quietTimeEnabled = quiet
    if (sensor) RootState.circuits.shoreSense = { refName: 'shoreSense', ...sensor }
    expect(powerSvc.agsState()).toBe(state)
  },
)
