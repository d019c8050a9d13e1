import { expect, test, vi } from 'vitest'
import { type CommandSection, type IrCodeFile, sectionFor } from '../../../classes/AV/IrCodeFile'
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
  ctrl.setActiveDevice(ctrl.navigation.salon.dvd)
  expect(marked()).toEqual([[true, false], [true]])
  ctrl.setActiveDevice()
  expect(marked()).toEqual([[false, false], [false]])
})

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
  ctrl.compareActivityStates({ dvd: record(false), radio: record(true), tv: record(true), gone: record(true) })
  vi.advanceTimersByTime(0)
  expect(emitted).toEqual([['tcpAV', 'sendir,1:2,1,38000,1,1,22\r\n', '10.0.0.9']])
})

test('a command goes the way that its device wants it, step by step', () => {
  const address = { networkAddr: '10.0.0.2', GCAddress: '10.0.0.9' }
  const { ctrl, dgnSvc, emitted } = anAvPanel({
    devices: { tv: { controlDeviceAddress: address }, lost: { GCPort: '' } },
  })
  const canHandler = vi.spyOn(dgnSvc, 'canHandler').mockReturnValue()
  const command = { command: ['a', 'b'], irSpacing: 100 }
  const control = (way: 'IRControl' | 'IPControl' | 'CANControl') => ({
    type: { control: way, protocol: 'tcpAV' },
    on: command,
  })
  ctrl.sendIR('on', 'tv', control('IRControl'))
  vi.advanceTimersByTime(99)
  expect(emitted.splice(0)).toEqual([['tcpAV', 'sendir,1:1,a', '10.0.0.9']])
  vi.advanceTimersByTime(1)
  expect(emitted.splice(0)).toEqual([['tcpAV', 'sendir,1:1,b', '10.0.0.9']])

  ctrl.sendIR('on', 'tv', control('IRControl'), { stop: true, spacing: 0 })
  ctrl.sendIR('on', 'tv', control('IPControl'), { spacing: 0 })
  vi.advanceTimersByTime(0)
  const stop = ['tcpAV', 'stopir,1:1\r\n', '10.0.0.9']
  expect(emitted.splice(0)).toEqual([stop, stop, ['tcpAV', 'a', '10.0.0.2'], ['tcpAV', 'b', '10.0.0.2']])

  ctrl.sendIR('on', 'tv', control('CANControl'))
  ctrl.sendIR('off', 'tv', control('IRControl'))
  ctrl.sendIR('on', 'lost', control('IRControl'))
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
  const late = ctrl.checkIfRemoteHasFeedback()
  ctrl.currentDevices.salon = 'old'
  await Promise.all([late, settle()])
  expect(av_qv_Svc.activeFeedbackDevice).toEqual(before)

  ctrl.currentDevices.salon = 'dvd'
  await Promise.all([ctrl.checkIfRemoteHasFeedback('dvd'), settle()])
  expect(av_qv_Svc.activeFeedbackDevice).toEqual(reporter)
  expect(av_qv_Svc.activeAudioFeedbackDevice).toEqual(file.CAN ? {} : reporter)
})
