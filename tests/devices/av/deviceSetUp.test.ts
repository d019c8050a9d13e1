/*
 * Walks through the set-up of devices as an owner does it: answering wheels, saving, plugging into
 * ports and deleting. aSetUp gives the panel a catalogue and two helpers: choose opens a wheel and
 * answers it and those that follow, and stored reads back what the next start would find. What is
 * chosen on wheels gathers in ctrl.form, and what is attached waits for saveAttach, so the tests
 * look at the stored data once it is saved. withReceiver adds a receiver whose ports are partly
 * taken.
 */
import { expect, test, vi } from 'vitest'
import type { DeviceWheel } from '../../../app/devices/av/deviceWheels'
import { anAvPanel } from './anAvPanel'

const catalogue = {
  Brinley: { 'TV 43': { defaultName: 'Brinley TV', irCodeLocation: 'tv.json', type: 'display', input: { hdmi1: '' } } },
  DirecTV: { HR24: { defaultName: 'DirecTV', irCodeLocation: 'sat.json', type: 'satellite', protocol: 'DirecTV' } },
}
const cancelled = undefined

/** A panel with that catalogue, whose wheels can be answered. */
function aSetUp(installation: Parameters<typeof anAvPanel>[0] = {}) {
  const panel = anAvPanel({ zones: { living: {}, bedroom: {} }, ...installation })
  const { RootState, av_qv_Svc, ctrl, scrollerSvc } = panel
  // The panel gets its own copy, so the constant can later show whether a device that was added
  // has changed the panel's catalogue.
  Object.assign(av_qv_Svc, { makes: Object.keys(catalogue), makeAndModel: structuredClone(catalogue) })
  /** Opens a wheel and answers it, and then those that follow. Gives their names. */
  const choose = (wheel: DeviceWheel, ...answers: (string | undefined)[]) => {
    ctrl.openDeviceWheel(wheel)
    return answers.map(answer => {
      // A wheel opens up to 500 ms after it is asked for, so the clock has to move on before each
      // answer.
      vi.advanceTimersByTime(500)
      const picker = RootState.scroller
      if (!picker?.shown) throw new Error(`Nobody asks for ${answer}`)
      const [name] =
        Object.entries(scrollerSvc.wheels).find(([, { wheels }]) => wheels === picker.definition.wheels) ?? []
      // The choice is told as an index into the column. Closing leads on to the next wheel, which
      // the next turn of the loop answers.
      if (answer !== cancelled) picker.chosen = [picker.columns[0].data.indexOf(answer)]
      scrollerSvc.closeWheel(answer === cancelled ? 'Cancel' : 'Set')
      return name
    })
  }
  /** What the next start of the panel finds. */
  const stored = () => {
    // avData is text within text, so zones and deviceList need a second parse. Before anything is
    // saved, the default has no avData and stored gives undefined.
    const { avData } = JSON.parse(panel.Settings.avData ?? '{"data":{}}').data
    return avData && { zones: JSON.parse(avData.zones), deviceList: JSON.parse(avData.deviceList) }
  }
  return Object.assign(panel, { choose, stored })
}

// Each way of control asks for its own addresses and blanks the rest: CAN leaves none, IR drops
// networkAddr, and IP control drops GCAddress. In the last row the address wheel is cancelled,
// which keeps the former networkAddr and still leads on to the place.
test.each<[control: string, answers: (string | undefined)[], asked: string[], form: object]>([
  ['CAN', ['bedroom'], ['deviceLocationWheel'], { GCAddress: '', networkAddr: '', deviceLocation: 'bedroom' }],
  [
    'IR',
    ['10.11.12.4', 'IR 2', 'living'],
    ['GCAddressWheel', 'GCPortWheel', 'deviceLocationWheel'],
    { GCAddress: '10.11.12.4', GCPort: 'IR 2', networkAddr: '' },
  ],
  [
    'IR w/ IP Feedback',
    ['10.11.12.4', 'IR 2', '192.168.124.53', 'living'],
    ['GCAddressWheel', 'GCPortWheel', 'networkAddrWheel', 'deviceLocationWheel'],
    { GCAddress: '10.11.12.4', networkAddr: '192.168.124.53' },
  ],
  [
    'IP Control/Feedback',
    [cancelled, 'living'],
    ['networkAddrWheel', 'deviceLocationWheel'],
    { GCAddress: '', networkAddr: '10.0.0.2', deviceLocation: 'living' },
  ],
])('a device that hears %s is asked for what it needs', (control, answers, asked, form) => {
  const { choose, ctrl } = aSetUp()
  // A name given beforehand must not be replaced by the defaultName of the catalogue.
  ctrl.form.deviceName = 'Dish'
  expect(choose('deviceMakeWheel', 'DirecTV', 'HR24', cancelled)).toHaveLength(3)
  Object.assign(ctrl.form, { GCAddress: '10.0.0.1', GCPort: 'IR 1', networkAddr: '10.0.0.2' })
  expect(choose('deviceControlWheel', control, ...answers)).toEqual(['deviceControlWheel', ...asked])
  expect(ctrl.form).toMatchObject({ deviceName: 'Dish', deviceMake: 'DirecTV', deviceModel: 'HR24', ...form })
})

test('the gateways on offer are those of a new coach and those that were found', () => {
  const { RootState, av_qv_Svc, ctrl, says } = aSetUp()
  const { presetGateways } = av_qv_Svc
  says('device-found', { address: '10.0.0.9' })
  says('device-lost', { address: presetGateways[0] })
  ctrl.openDeviceWheel('GCAddressWheel')
  expect(RootState.scroller?.columns[0].data.toSorted()).toEqual([...presetGateways, '10.0.0.9'].toSorted())
})

test('a new display gets its place in a zone, another device only in the list', () => {
  const { av_qv_Svc, choose, ctrl, platform, stored } = aSetUp()
  choose('deviceMakeWheel', 'Brinley', 'TV 43', 'IR', '10.11.12.4', 'IR 2', 'bedroom')
  ctrl.saveNewDevice()
  // The key is the name followed by the time of saving. The fake clock stands still between saving
  // and this line, so it can be worked out again.
  const tv = `Brinley TV${Date.now()}`
  const record = {
    ...{ deviceKey: tv, deviceName: 'Brinley TV', displayName: ' TV', deviceLocation: 'bedroom', type: 'display' },
    ...{ GCPort: '2', controlDeviceAddress: { GCAddress: '10.11.12.4', networkAddr: '', deviceControl: 'IR' } },
  }
  expect(stored()).toMatchObject({ zones: { living: {}, bedroom: { [tv]: record } }, deviceList: { [tv]: record } })
  expect([ctrl.form.deviceMake, platform.storage.get('customAV')]).toEqual(['', 'true'])

  ctrl.form.deviceName = 'Dish'
  choose('deviceMakeWheel', 'DirecTV', 'HR24', 'CAN', 'living')
  ctrl.saveNewDevice()
  expect(Object.keys(stored().deviceList)).toEqual([tv, `Dish${Date.now()}`])
  expect(stored().zones.living).toEqual({})

  // What is plugged in there must not reach the catalogue, from which the next one comes.
  Object.assign(av_qv_Svc.zones.bedroom[tv] as object, { input: { hdmi1: 'taken' } })
  expect(av_qv_Svc.makeAndModel).toEqual(catalogue)
})

// A model belongs to a make, so a missing make marks both. A place has to be one of the existing
// zones, and an address has to be whole.
test.each([
  ['make', { deviceMake: '' }, ['deviceMake', 'deviceModel']],
  ['model', { deviceModel: '' }, ['deviceModel']],
  ['place', { deviceLocation: '' }, ['deviceLocation']],
  ['zone of that name', { deviceLocation: 'cellar' }, ['deviceLocation']],
  ['sound address', { networkAddr: '192.168.1' }, ['networkAddr']],
])('a device without a %s is not added, and the form tells what is wrong', (_, missing, wrong) => {
  const { ctrl, stored } = aSetUp()
  const form = { ...ctrl.form, deviceMake: 'DirecTV', deviceModel: 'HR24', deviceLocation: 'living', ...missing }
  ctrl.form = form
  ctrl.saveNewDevice()
  expect([ctrl.form, form.formInvalid, stored()]).toEqual([form, wrong, undefined])
})

test('without a device to edit, only that is missing', () => {
  const { choose, ctrl } = aSetUp({ devices: { radio: { deviceLocation: 'living' } } })
  ctrl.saveEditedDevice()
  expect(ctrl.form.formInvalid).toEqual(['deviceKey'])
  choose('allDeviceWheel', 'living | radio')
  expect(ctrl.form.formInvalid).toEqual([])
})

test('who leaves the set-up by the footer comes back to the zones, and no wheel opens over another page', () => {
  const { RootState, ctrl, navSvc } = aSetUp()
  const opened = () => {
    vi.advanceTimersByTime(500)
    return RootState.scroller
  }
  navSvc.changeScreen('vdAVZone')
  ctrl.setupMenu()
  // The wheel is still waiting for its 500 ms when the page changes, and leaving has to cancel it.
  // resetAddDevice must do the same below.
  ctrl.openDeviceWheel('deviceMakeWheel')
  navSvc.changeScreen('home')
  expect(opened()).toBeUndefined()
  navSvc.changeScreen('vdAVZone')
  expect(ctrl.showSetup).toBe(false)
  ctrl.openDeviceWheel('deviceMakeWheel')
  ctrl.resetAddDevice()
  expect(opened()).toBeUndefined()
})

test('an edited device has its new addresses wherever the data tells them, and stays on the bus', () => {
  const onBus = { GCAddress: '', GCPort: '', networkAddr: '', controlDeviceAddress: { deviceControl: 'CAN' } }
  // The radio stands in three places: the list, its zone and the zone2 port of the tv. Saving has
  // to reach each copy.
  const radio = { deviceKey: 'radio', ...onBus }
  const { choose, ctrl, stored } = aSetUp({
    zones: { living: { radio, tv: { deviceKey: 'tv', type: 'display', zone2: { Out: radio } } } },
    devices: { radio: { deviceLocation: 'living', ...onBus }, tv: {} },
  })
  choose('allDeviceWheel', 'living | radio')
  // Saving without a change: blank addresses must not turn the CAN device into an IR one.
  ctrl.saveEditedDevice()
  const everywhere = (record: object) => {
    const { deviceList, zones } = stored()
    for (const found of [deviceList.radio, zones.living.radio, zones.living.tv.zone2.Out]) {
      expect(found).toMatchObject(record)
    }
  }
  everywhere({ controlDeviceAddress: { GCAddress: '', networkAddr: '', deviceControl: 'CAN' } })

  choose('allDeviceWheel', 'living | radio')
  choose('deviceControlWheel', 'IR', '10.11.12.4', 'IR 3')
  ctrl.saveEditedDevice()
  everywhere({ GCAddress: '10.11.12.4', GCPort: '3', controlDeviceAddress: { deviceControl: 'IR' } })
  expect(stored().deviceList.tv).toMatchObject({ GCAddress: '10.0.0.9', GCPort: '1' })
})

/** A receiver in the living room, which also plays in the bedroom. */
const receiver = {
  deviceKey: 'receiver',
  type: 'switch',
  input: { hdmi1: '', hdmi2: { deviceKey: 'sat', type: 'satellite' } },
  zone2: { Out: '' },
  circuits: { on: ['amplifier'], off: [] },
}
const withReceiver = () =>
  aSetUp({
    zones: { living: { receiver }, bedroom: { speaker: { deviceKey: 'speaker' } } },
    devices: { receiver: {}, speaker: {}, sat: { type: 'satellite' }, dvd: { type: 'bluray' } },
  })

test('one device is plugged into a port; none leaves that as it is', () => {
  const { ctrl, stored } = withReceiver()
  const plug = (section: 'input' | 'zone2', port: string, ...touched: string[]) => {
    ctrl.selectDevice('receiver', 'living')
    ctrl.attachDevice(section, port)
    // connectDevice toggles and holds one device at a time: sat then dvd leaves dvd, dvd twice
    // leaves none, and saving with none keeps what is in the port.
    for (const key of touched) ctrl.connectDevice(key)
    ctrl.saveAttach()
    expect([ctrl.zoneDevice, ctrl.attachView]).toEqual([undefined, undefined])
    return stored().zones
  }
  expect(plug('input', 'hdmi1', 'sat', 'dvd').living.receiver.input.hdmi1).toMatchObject({
    deviceKey: 'dvd',
    type: 'bluray',
  })
  expect(plug('input', 'hdmi2', 'dvd', 'dvd').living.receiver.input.hdmi2.deviceKey).toBe('sat')
  // A plug in zone2 is also written at the other end, where the speaker learns which receiver and
  // zone it plays.
  expect(plug('zone2', 'Out', 'speaker').bedroom.speaker.useOtherZone).toEqual({ device: 'receiver', zone: 'living' })
  ctrl.selectZone('living')
  expect(Object.keys(ctrl.navigation.living)).toEqual(['sat', 'dvd'])
})

test('circuits go on with a device once they are saved; what is taken away is stored at once', () => {
  const { ctrl, stored } = withReceiver()
  ctrl.selectDevice('receiver', 'living')
  const circuits = () => ctrl.zoneDevice?.circuits
  ctrl.attachCircuit('on')
  // These toggle as well: lamp goes on the list, amplifier leaves it, and fan is added and taken
  // off. That leaves lamp, but the device itself keeps its old circuits until saveAttach.
  for (const refName of ['lamp', 'amplifier', 'fan', 'fan']) ctrl.connectCircuit(refName)
  expect(circuits()).toEqual(receiver.circuits)
  ctrl.saveAttach()
  expect(stored().zones.living.receiver.circuits).toEqual({ on: ['lamp'], off: [] })

  ctrl.selectDevice('receiver', 'living')
  // Taking away needs no saveAttach. A port stays and is blanked, and the unknown hdmi9 leaves the
  // two others as they are.
  ctrl.disconnectDevice('circuits', 'on')
  ctrl.disconnectDevice('input', 'hdmi2')
  ctrl.disconnectDevice('input', 'hdmi9')
  expect(stored().zones.living.receiver).toMatchObject({ circuits: { on: [] }, input: { hdmi1: '', hdmi2: '' } })
})

test('a deleted device is gone from everything that it was connected with, and so is its remote', () => {
  const { ctrl, stored } = withReceiver()
  // The living room watches sat and the bedroom has a remote for dvd, so deleting sat must clear
  // the first and spare the second.
  Object.assign(ctrl, {
    remote: { living: { key: 'sat' }, bedroom: { key: 'dvd' } },
    currentDevices: { living: 'sat' },
  })
  ctrl.selectDevice('receiver', 'living')
  ctrl.attachDevice('zone2', 'Out')
  ctrl.connectDevice('speaker')
  ctrl.saveAttach()
  ctrl.deleteDevice('sat')
  expect(stored().zones.living.receiver.input).toEqual({ hdmi1: '', hdmi2: '' })
  expect([ctrl.remote, ctrl.currentDevices]).toEqual([{ bedroom: { key: 'dvd' } }, {}])
  ctrl.deleteDevice('receiver')
  expect(stored().zones).toMatchObject({ living: {}, bedroom: { speaker: { useOtherZone: {} } } })
  // Searching the whole text finds a leftover at any depth. The quotes keep 'sat' from matching
  // words such as satellite.
  expect(JSON.stringify(stored())).not.toMatch(/"sat"|receiver/)
})
