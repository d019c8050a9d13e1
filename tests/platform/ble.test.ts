/*
 * Checks how `openBle` lays an interface of callbacks over the promises of the BleClient library.
 * Each library operation used here is a mock that resolves at once, until a test makes it fail,
 * hang or return something. `open` gives a central and a `note` that serves as success and as
 * error callback, so `answers` holds everything in order of arrival. Answers come through
 * promises, so `settle` is awaited before they are compared. To play an event of the system, a
 * test takes the callback out of the mock's last call and calls it.
 */
import { BleClient, BluetoothLe } from '@capacitor-community/bluetooth-le'
import { beforeEach, expect, type Mock, test, vi } from 'vitest'
import { openBle } from '../../platform/ble'
import type { DeviceInformation, PermissionState } from '../../platform/Platform'
import { settle } from '../settle'
import { standIn } from './plugin'

/** The library's central, each of whose operations answers with nothing unless a test says otherwise. */
const client = BleClient as unknown as Record<string, Mock>

const address = 'C0:FF:EE'
const where = { address, service: '6E400001-B5A3-F393-E0A9-E50E24DCCA9E', characteristic: 'RX' }
/**
 * A promise that never settles stands for a system that gives no answer.
 */
const unanswered = () => new Promise(() => {})

/** What the owner has allowed, as Android names it. */
async function allow(permissions: Record<string, PermissionState>) {
  Object.assign(await standIn(BluetoothLe), { checkPermissions: async () => permissions })
}

beforeEach(async () => {
  await allow({ BLUETOOTH_SCAN: 'granted' })
  const operations = [
    'disableQueue',
    'initialize',
    'startEnabledNotifications',
    'isEnabled',
    'requestEnable',
    'openAppSettings',
    'getDevices',
  ]
  const ofDevices = [
    'requestLEScan',
    'connect',
    'disconnect',
    'discoverServices',
    'getServices',
    'startNotifications',
    'stopNotifications',
    'write',
  ]
  // Undefined is also what `isEnabled` answers by default, so a test that needs the adapter on has
  // to say so.
  for (const operation of [...operations, ...ofDevices]) vi.spyOn(client, operation).mockResolvedValue(undefined)
})

/** The central with a callback that notes whatever it answers. */
function open(platform: 'ios' | 'android', osVersion = '14') {
  const ble = openBle({ platform, osVersion } as DeviceInformation)
  const answers: unknown[] = []
  const note = (answer: unknown) => void answers.push(answer)
  return { ble, answers, note }
}

async function connect(platform: 'ios' | 'android' = 'android') {
  const central = open(platform)
  central.ble.connect(central.note, central.note, { address })
  await settle()
  // `splice(0)` empties the list while it is checked, so a test sees only what comes after the
  // connection.
  expect(central.answers.splice(0)).toEqual([{ status: 'connected' }])
  return central
}

test('reports the state of the adapter when it changes', async () => {
  const { ble, answers, note } = open('android')
  // Off at the first look and on afterwards, as if the owner had agreed to switch it on.
  client.isEnabled.mockResolvedValueOnce(false).mockResolvedValue(true)
  ble.initialize(note, note, { request: true })
  await settle()
  expect(client.requestEnable).toHaveBeenCalledOnce()
  const [changed] = client.startEnabledNotifications.mock.lastCall as [(enabled: boolean) => void]
  // The first report repeats what `initialize` has already told and gives no answer; only the
  // change to off does.
  for (const enabled of [true, false]) changed(enabled)
  expect(answers).toEqual([{ status: 'enabled' }, { status: 'disabled' }])
})

test('an adapter that is about to go off takes its connections with it', async () => {
  const { ble, answers, note } = await connect()
  client.isEnabled.mockResolvedValue(true)
  ble.initialize(note, note, { request: true })
  await settle()
  const [changed] = client.startEnabledNotifications.mock.lastCall as [(enabled: boolean) => void]
  // The second argument of the library's `connect` is the callback for a lost connection.
  const [, lost] = client.connect.mock.lastCall as [string, () => void]
  changed(false)
  // The library is told to disconnect within the call itself, without a `settle`, as the adapter
  // is about to go.
  expect(client.disconnect.mock.calls).toEqual([[address]])
  // Some phones tell it themselves as well.
  lost()
  // The loss is told once, although it is reported twice, and it comes before 'disabled'.
  expect(answers).toEqual([{ status: 'enabled' }, { status: 'disconnected' }, { status: 'disabled' }])
})

test('a refusal is not followed by a second question of the library', async () => {
  const { ble, answers, note } = open('android', '12')
  await allow({ BLUETOOTH_SCAN: 'prompt-with-rationale' })
  ble.initialize(note, note, { request: true })
  await settle()
  // The library's own `initialize` would ask for the permission again, so it must not be reached
  // after a refusal.
  expect(client.initialize).not.toHaveBeenCalled()
  expect(answers).toEqual([{ status: 'disabled' }])
})

test.each([
  ['Android asks again after one refusal', 'android', 'prompt-with-rationale', ['initialize', 'requestEnable']],
  ['Android asks no more after two', 'android', 'denied', ['openAppSettings']],
  ['an iPhone never asks', 'ios', 'prompt', ['openAppSettings']],
] as const)('for the use of Bluetooth, %s', async (_, platform, ACCESS_FINE_LOCATION, asked) => {
  // Up to Android 11 a scan depends on the permission for the location; BLUETOOTH_SCAN exists from
  // Android 12 on.
  const { ble, note } = open(platform, '11')
  await allow({ ACCESS_FINE_LOCATION })
  client.isEnabled.mockResolvedValue(false)
  ble.enable(note, note, undefined)
  await settle()
  const questions = ['initialize', 'requestEnable', 'openAppSettings'] as const
  // This keeps the order of `questions`, so it shows which ones were asked, not in which order.
  expect(questions.filter(question => client[question].mock.calls.length)).toEqual(asked)
})

test('an adapter that cannot be used counts as off', async () => {
  const { ble, answers, note } = open('ios')
  client.initialize.mockRejectedValue(new Error('BLE permission denied'))
  ble.initialize(note, note, { request: false })
  await settle()
  // The rejection arrives as a state, not as an error, so the caller has one case less to handle.
  expect(answers).toEqual([{ status: 'disabled' }])
})

test.each([
  ['Android', { rawAdvertisement: new DataView(Uint8Array.of(2, 1, 6).buffer) }, 'AgEG'],
  ['iOS', { uuids: ['6e400054-b5a3'] }, { serviceUuids: ['6E400054-B5A3'] }],
])('a scan on %s reports what a device advertises', async (_, found, advertisement) => {
  // Both rows open the central as 'ios': the form of the advertisement follows from what the
  // result contains. The bytes 02 01 06 become 'AgEG' in Base64.
  const { ble, answers, note } = open('ios')
  ble.startScan(note, note, undefined)
  await settle()
  const [, report] = client.requestLEScan.mock.lastCall as [unknown, (result: unknown) => void]
  report({ device: { deviceId: address }, localName: 'Vardane', rssi: -60, ...found })
  expect(answers).toEqual([
    { status: 'scanStarted' },
    { status: 'scanResult', address, name: 'Vardane', rssi: -60, advertisement },
  ])
})

test.each(['ios', 'android'] as const)('services on %s have their ids in upper case', async platform => {
  const { ble, answers, note } = await connect(platform)
  client.getServices.mockResolvedValue([{ uuid: '6e40', characteristics: [{ uuid: '6e41', properties: {} }] }])
  ble.discover(note, note, { address, clearCache: true })
  await settle()
  expect(answers).toEqual([{ services: [{ uuid: '6E40', characteristics: [{ uuid: '6E41' }] }] }])
  // With `clearCache` set, Android discovers the services anew before they are read, while iOS
  // goes straight to `getServices`.
  expect(client.discoverServices).toHaveBeenCalledTimes(platform === 'android' ? 1 : 0)
})

test('bytes travel as Base64', async () => {
  const { ble, answers, note } = await connect()
  ble.subscribe(note, note, where)
  ble.write(note, note, { ...where, value: 'AQID' })
  await settle()
  const notify = client.startNotifications.mock.lastCall?.[3] as (value: DataView) => void
  // The view covers only bytes 1 to 3 of a buffer of five. Whoever encoded the whole buffer would
  // also send the 0 and the 4, and the result would not be 'AQID'.
  notify(new DataView(Uint8Array.of(0, 1, 2, 3, 4).buffer, 1, 3))
  expect(answers).toEqual([{ status: 'subscribed' }, undefined, { status: 'subscribedResult', value: 'AQID' }])
  expect(client.write.mock.lastCall?.[3]).toEqual(new DataView(Uint8Array.of(1, 2, 3).buffer))
})

test('a lost connection fails whatever was asked of it', async () => {
  const { ble, answers, note } = await connect()
  client.write.mockImplementation(unanswered)
  // The first write hangs and the second waits behind it, so the loss has to fail one that has
  // begun and one that has not.
  for (const value of ['AQ==', 'Ag==']) ble.write(note, note, { ...where, value })
  await settle()
  const [, lost] = client.connect.mock.lastCall as [string, () => void]
  lost()
  // Asked after the loss, this write fails with a message of its own.
  ble.write(note, note, { ...where, value: 'Aw==' })
  await settle()
  const lostWrite = { error: 'write', message: 'The connection was lost' }
  expect(answers).toEqual([
    { status: 'disconnected' },
    lostWrite,
    lostWrite,
    { error: 'write', message: 'Not connected' },
  ])
  // Of the three writes only the first reached the library.
  expect(client.write).toHaveBeenCalledTimes(1)
})

test('disconnects without waiting for what was asked before', async () => {
  const { ble, answers, note } = await connect()
  client.write.mockImplementation(unanswered)
  ble.write(note, note, { ...where, value: 'AQ==' })
  await settle()
  // If this waited its turn behind the hanging write, it would never be answered. Instead the
  // write fails first, and then the disconnect is confirmed.
  ble.disconnect(note, note, { address })
  await settle()
  expect(answers).toEqual([{ error: 'write', message: 'The connection was lost' }, undefined])
})

test('a connection that comes about after it was given up is ended', async () => {
  const { ble, note } = open('ios')
  // The executor of the promise puts the real `resolve` in here, so the test decides when the
  // connection comes about.
  let connected = (_: undefined) => {}
  client.connect.mockReturnValue(
    new Promise<undefined>(resolve => {
      connected = resolve
    }),
  )
  ble.connect(note, note, { address })
  await settle()
  ble.disconnect(note, note, { address })
  ble.close(note, note, { address })
  await settle()
  // By now the caller has given up and closed, so nobody else would end the connection that comes
  // here.
  connected(undefined)
  await settle()
  // One call belongs to the giving up and one to the late connection.
  expect(client.disconnect).toHaveBeenCalledTimes(2)
})

test('ending a subscription that never began needs no answer of the system', async () => {
  const { ble, answers, note } = await connect('ios')
  // Were the library asked, the answer would never come, so the prompt `undefined` shows that it
  // was not.
  client.stopNotifications.mockImplementation(unanswered)
  ble.unsubscribe(note, note, where)
  await settle()
  expect(answers).toEqual([undefined])

  ble.subscribe(note, note, where)
  ble.unsubscribe(note, note, where)
  await settle()
  // The count covers the whole test: the first `unsubscribe` adds nothing, and only the one after
  // a `subscribe` reaches the library.
  expect(client.stopNotifications).toHaveBeenCalledOnce()
})
