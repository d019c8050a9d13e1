/*
 * Checks how the controller of the AV screen on view names, marks and switches devices, and in
 * which form their commands leave. A test usually builds a panel with anAvPanel, gives ctrl a few
 * devices or a remote, and reads either the shared state in av_qv_Svc and RootState or the
 * messages in emitted. Timers run on a fake clock, so spacing and delays can be checked closely.
 * sectionFor and addZoneKey are called directly, on plain command sections, without a panel.
 */
import { expect, test, vi } from 'vitest'
import { type CommandSection, commandIn, type IrCodeFile, sectionFor } from '../../../classes/AV/IrCodeFile'
import { addZoneKey } from '../../../classes/AV/zoneKey'
import { settle } from '../../settle'
import { anAvPanel } from './anAvPanel'

const infrared = { control: 'IRControl', protocol: 'tcpAV' } as const

test('device mode is remembered', () => {
  const { ctrl, platform } = anAvPanel()
  expect(ctrl.deviceModeEnabled).toBe(false)
  ctrl.deviceMode()
  expect([ctrl.deviceModeEnabled, platform.storage.get('deviceModeEnabled')]).toEqual([true, 'true'])
  expect(anAvPanel({ stored: { deviceModeEnabled: 'true' } }).ctrl.deviceModeEnabled).toBe(true)
  expect(anAvPanel({ stored: { deviceModeEnabled: 'broken' } }).ctrl.deviceModeEnabled).toBe(false)
})

// The make is cut off whatever its case, and the space behind it stays, as in the first row. The
// second row keeps the whole name, although its first word differs from the make in case alone.
test.each([
  ['samsung', 'Samsung UN28H4500 TV', ' UN28H4500 TV'],
  ['direcTV', 'DirecTV HR24', 'DirecTV HR24'],
  ['', 'Radio', 'Radio'],
])('the name of a device of %s is shown without its make', (deviceMake, deviceName, shown) => {
  const { ctrl, av_qv_Svc } = anAvPanel({ devices: { tv: { deviceMake, deviceName } } })
  expect(ctrl.addDevice('Display', 'tv', { dvd: 'hdmi1' })).toMatchObject({
    key: 'tv',
    image: 'av_one/svgs_av/av_activities/display_tv_ico.svg',
    inputs: { dvd: 'hdmi1' },
  })
  expect(av_qv_Svc.deviceList.tv.displayName).toBe(shown)
})

test('the icon that was chosen is marked in every zone, and no other', () => {
  const { ctrl } = anAvPanel()
  const marked = () => Object.values(ctrl.navigation).map(bar => Object.values(bar).map(({ state }) => state))
  ctrl.navigation = { salon: { dvd: { key: 'dvd' }, TV: { key: 'tv' } }, cab: { dvd: { key: 'dvd' } } }
  ctrl.setActiveDevice('dvd')
  expect(marked()).toEqual([[true, false], [true]])
  ctrl.setActiveDevice()
  expect(marked()).toEqual([[false, false], [false]])
})

// A filled GCAddress wins over a network address. A blank one leaves the choice to networkAddr,
// which wins over CAN; without either address CAN is taken if deviceControl names it, and IR
// otherwise. A GCAddress that is missing altogether, as in the second row, still means IR.
test.each([
  [{ GCAddress: '10.0.0.9', networkAddr: '10.0.0.2' }, 'IR'],
  [{ networkAddr: '10.0.0.2' }, 'IR'],
  [{ GCAddress: '', networkAddr: '10.0.0.2', controlDeviceAddress: { deviceControl: 'CAN' } }, 'IP'],
  [{ GCAddress: '', controlDeviceAddress: { deviceControl: 'CAN' } }, 'CAN'],
  [{ GCAddress: '' }, 'IR'],
])('a device with %j is controlled by %s', (addresses, section) => {
  const file: IrCodeFile = {
    IR: { type: {}, name: 'IR' },
    IP: { type: {}, name: 'IP' },
    CAN: { type: {}, name: 'CAN' },
  }
  expect(sectionFor(file, addresses)?.name).toBe(section)
})

test('what a switch has left without a use is turned off', () => {
  const { ctrl, emitted } = anAvPanel({ devices: { dvd: {}, radio: { GCPort: '2' }, tv: {} } })
  const remoteIR: CommandSection = { type: infrared, powerOff: { command: '1,38000,{{frequency}},1,22\r\n' } }
  const record = (state: boolean) => ({ state, rooms: [], remoteIR })
  ctrl.activities = { dvd: record(false), radio: record(false), tv: record(true) }
  // The argument is the state before, ctrl.activities the state now. Of the four, radio alone went
  // from on to off, so its powerOff is sent; tv is still on, dvd was off already and gone has no
  // record now. Port 2 becomes 1:2, and the placeholder becomes 1.
  ctrl.compareActivityStates({ dvd: record(false), radio: record(true), tv: record(true), gone: record(true) })
  vi.advanceTimersByTime(0)
  expect(emitted).toEqual([['tcpAV', 'sendir,1:2,1,38000,1,1,22\r\n', '10.0.0.9']])
})

test('a command goes the way that its device wants it, step by step', () => {
  const address = { networkAddr: '10.0.0.2', GCAddress: '10.0.0.9' }
  const { ctrl, dgnSvc, emitted } = anAvPanel({
    devices: {
      tv: { controlDeviceAddress: address },
      lost: { GCPort: '' },
      odd: { GCPort: '1,1' },
      elsewhere: { controlDeviceAddress: { GCAddress: 'gateway.example', networkAddr: 'tv.example' } },
    },
  })
  const canHandler = vi.spyOn(dgnSvc, 'canHandler').mockReturnValue()
  const command = { command: ['a', 'b'], irSpacing: 100 }
  const control = (way: 'IRControl' | 'IPControl' | 'CANControl') => ({
    type: { control: way, protocol: 'DirecTV' },
    on: command,
  })
  ctrl.sendIR('on', 'tv', control('IRControl'))
  // The second step waits for irSpacing: at 99 ms there is 'a' alone, at 100 ms 'b' follows.
  vi.advanceTimersByTime(99)
  expect(emitted.splice(0)).toEqual([['tcpAV', 'sendir,1:1,a', '10.0.0.9']])
  vi.advanceTimersByTime(1)
  expect(emitted.splice(0)).toEqual([['tcpAV', 'sendir,1:1,b', '10.0.0.9']])

  // With stop, a stopir goes out in place of each of the two steps. A spacing of 0 overrides the
  // 100 ms of the command, so all four messages are there without the clock moving on.
  ctrl.sendIR('on', 'tv', control('IRControl'), { stop: true, spacing: 0 })
  ctrl.sendIR('on', 'tv', control('IPControl'), { spacing: 0 })
  vi.advanceTimersByTime(0)
  const stop = ['tcpAV', 'stopir,1:1\r\n', '10.0.0.9']
  expect(emitted.splice(0)).toEqual([stop, stop, ['tcpAV', 'a', '10.0.0.2'], ['tcpAV', 'b', '10.0.0.2']])

  ctrl.sendIR('on', 'tv', control('CANControl'))
  // None of the calls from here on may send: 'off' is not in the section, the ports are blank or
  // malformed, and host names stand where numeric addresses are expected.
  ctrl.sendIR('off', 'tv', control('IRControl'))
  for (const key of ['lost', 'odd', 'elsewhere']) ctrl.sendIR('on', key, control('IRControl'))
  ctrl.sendIR('on', 'elsewhere', control('IPControl'))
  vi.advanceTimersByTime(1000)
  expect([canHandler.mock.calls, emitted]).toEqual([[[['a']], [['b']]], []])
})

test.each<[string, IrCodeFile, networkAddr: string, reporter: object]>([
  [
    'over the network',
    { IP: { type: { protocol: 'DirecTV' } } },
    '10.0.0.2',
    { address: '10.0.0.2', ipProtocol: 'DirecTV' },
  ],
  [
    'beside its infrared codes',
    { IR: { type: { ipProtocol: 'IntegraReceiver' } } },
    '10.0.0.2',
    { address: '10.0.0.2', ipProtocol: 'IntegraReceiver' },
  ],
  [
    'for a CAN device',
    { CAN: { type: { feedbackProtocol: 'OppoBluray', feedbackAddress: '10.0.0.3' } } },
    '',
    { address: '10.0.0.3', ipProtocol: 'OppoBluray' },
  ],
  ['never', { IR: { type: {} }, CAN: { type: { feedbackProtocol: 'OppoBluray' } } }, '10.0.0.2', {}],
])('the remote finds the device that reports %s', async (_, file, networkAddr, reporter) => {
  const { ctrl, av_qv_Svc } = anAvPanel({
    devices: { dvd: { networkAddr, irCodeLocation: 'dvd.json' }, old: { irCodeLocation: 'missing.json' } },
    files: { 'dvd.json': file },
  })
  const before = { address: '10.0.0.1', ipProtocol: 'DirecTV' }
  av_qv_Svc.activeFeedbackDevice = before
  ctrl.zone = 'salon'
  ctrl.currentDevices.salon = 'old'
  await Promise.all([ctrl.checkIfRemoteHasFeedback(), settle()])
  expect(av_qv_Svc.activeFeedbackDevice).toEqual(before)

  ctrl.currentDevices.salon = 'dvd'
  // The device changes while the check is still under way. The late answer belongs to a device no
  // longer in use and must be dropped.
  const late = ctrl.checkIfRemoteHasFeedback()
  ctrl.currentDevices.salon = 'old'
  await Promise.all([late, settle()])
  expect(av_qv_Svc.activeFeedbackDevice).toEqual(before)

  ctrl.currentDevices.salon = 'dvd'
  await Promise.all([ctrl.checkIfRemoteHasFeedback('dvd'), settle()])
  expect(av_qv_Svc.activeFeedbackDevice).toEqual(reporter)
  expect(av_qv_Svc.activeAudioFeedbackDevice).toEqual(file.CAN ? {} : reporter)
})

test('a bar covers the screen while the display turns on; then the page of the remote shows that has keys', async () => {
  const { RootState, ctrl } = anAvPanel()
  const opened = async (remoteIR: Partial<CommandSection>, ms: number) => {
    ctrl.remote[ctrl.zone] = { key: 'dvd', remoteIR: { type: {}, ...remoteIR } }
    ctrl.showProgress(ms)
    // The bar begins about 250 ms after the call, and half of ms on top of that is its middle. The
    // precision of -1 lets loadBar be within 5 of 50.
    await vi.advanceTimersByTimeAsync(250 + ms / 2)
    expect([RootState.displayProgressBar, RootState.loadBar]).toEqual([true, expect.closeTo(50, -1)])
    vi.advanceTimersByTime(ms / 2 + 50)
    expect(RootState.displayProgressBar).toBe(false)
    return RootState.avNavigationButtons
  }
  // n1 is in the first and the last remote and decides neither: play leads to the left page,
  // dPadOk to the centre.
  expect(await opened({ play: {}, n1: {} }, 6000)).toBe('leftControl')
  expect(RootState.loadMsg).toBe('Configuring Remote')
  expect(await opened({ red: {} }, 100)).toBe('centerRightControl')
  expect(await opened({}, 100)).toBe('centerRightControl')
  expect(await opened({ n1: {}, dPadOk: {} }, 100)).toBe('centerControl')
})

// The first two rows are alike in type and have empty device records, so the key alone makes the
// difference.
test.each([
  ['Sony No Control TV1', 'display', true],
  ['tv', 'display', false],
  ['radio', 'radio', false],
])('whether the volume of a zone with %s can be controlled', (deviceKey, type, hideVolume) => {
  const { ctrl } = anAvPanel({ zones: { living: { [deviceKey]: { deviceKey, type } } }, devices: { [deviceKey]: {} } })
  ctrl.selectZone('living')
  expect(ctrl.hideVolume).toBe(hideVolume)
})

test('the owner says what stands in an open place', () => {
  const place = { deviceKey: 'Selectable SAT1', type: 'satellite', irCodeLocation: 'none.json' }
  const { av_qv_Svc, ctrl, emitted } = anAvPanel({
    zones: { living: { tv: { deviceKey: 'tv', type: 'display', input: { hdmi1: place } } } },
    devices: { 'Selectable SAT1': { ...place, deviceLocation: 'living' } },
  })
  ctrl.selectZone('living')
  ctrl.switchDevice(ctrl.navigation.living['Selectable SAT1'])
  expect([ctrl.showSatelliteSelection, ctrl.showWallPlate]).toEqual([true, false])
  // The answer has to reach three places: the selection that is shared, the plug in the zone and
  // the record in the list. The bedroom keeps 'none'.
  ctrl.satelliteSelection('dish')
  expect(av_qv_Svc).toMatchObject({
    satelliteSelection: { zones: { living: 'dish', bedroom: 'none' }, inmotion: true },
    zones: { living: { tv: { input: { hdmi1: { irCodeLocation: 'dish.json' } } } } },
    deviceList: { 'Selectable SAT1': { irCodeLocation: 'dish.json' } },
  })
  expect(emitted.map(([event]) => event)).toEqual(['syncSatelliteSelection'])
  const zones = () => av_qv_Svc.deviceList['Selectable SAT1'].allowedZones
  ctrl.satelliteSelection(null)
  expect(zones()).toEqual(['bedroom'])
  ctrl.satelliteSelection(null)
  expect(zones()).toEqual([])
})

test('a device that plays the second zone of a receiver gets a key for that', () => {
  const amp = { deviceKey: 'amp', audioConnection: { Line: { deviceKey: 'receiver', type: 'switch' } } }
  const zones = {
    bedroom: { amp },
    living: { receiver: { deviceKey: 'receiver', type: 'switch', zone2: { Out: { deviceKey: 'amp' } } } },
  }
  const rowsAfter = (...rows: string[]) => {
    const section: CommandSection = {
      type: {},
      Line: { command: 'x' },
      ...Object.fromEntries(rows.map(row => [row, {}])),
    }
    addZoneKey(section, 'amp', 'bedroom', zones)
    return Object.keys(section).filter(name => commandIn(section, name)?.title === 'Living Zone')
  }
  // The key goes behind the last of the rows that count: row4-1 leaves row4-2 free, while a full
  // row 4 leads to row5-1. row10-1 does not move it, and a section without rows gets none.
  expect([rowsAfter('row4-1', 'row10-1'), rowsAfter('row4-2', 'row4-1'), rowsAfter()]).toEqual([
    ['row4-2'],
    ['row5-1'],
    [],
  ])
})

test('the test of a gateway goes on until the set-up is closed', () => {
  const { ctrl, emitted } = anAvPanel()
  ctrl.irEmit()
  // The form is filled in after irEmit has started, so address and port are read when a signal is
  // sent. 'IR 2' becomes 1:2.
  Object.assign(ctrl.form, { GCAddress: '10.0.0.9', GCPort: 'IR 2' })
  vi.advanceTimersByTime(121 * 500 + 1)
  expect(emitted[0]).toEqual(['tcpAV', expect.stringMatching(/^sendir,1:2,1001,38000,/), '10.0.0.9'])
  expect(emitted.splice(0)).toHaveLength(121)
  // After 121 signals, one each 500 ms, the pace drops: five more minutes bring a single one.
  vi.advanceTimersByTime(300_000)
  expect(emitted.splice(0)).toHaveLength(1)
  ctrl.exitSetup()
  vi.advanceTimersByTime(600_000)
  expect(emitted).toEqual([])
})
