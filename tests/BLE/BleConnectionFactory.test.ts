import { expect, test, vi } from 'vitest'
import { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import type { DeviceInformation, ScanResult } from '../../platform/Platform'
import { settle } from '../settle'
import { aLink, android, iPhone } from './aLink'

const MODULE = { serviceUuids: ['6E400054-B5A3-F393-E0A9-E50E24DCCA9E'] }
const MODULE_BYTES = '11 07 9E CA DC 24 0E E5 A9 E0 93 F3 A3 B5 54 00 40 6E'

/** Advertising data as Android reports it. */
const raw = (bytes: string) => Buffer.from(bytes.replaceAll(' ', ''), 'hex').toString('base64')

function aFactory(phone: Partial<DeviceInformation> = iPhone) {
  const { platform, timers, ble } = aLink(phone)
  return { platform, ble, factory: new BleConnectionFactory(platform, timers) }
}

test('switches Bluetooth on and reports its state from then on', async () => {
  const { ble, factory } = aFactory()
  const reported = vi.fn()
  await factory.initialize(reported)
  ble.adapterIs('disabled')
  expect(reported.mock.calls).toEqual([[{ status: 'enabled' }], [{ status: 'disabled' }]])
  expect(ble.asked).toEqual([['initialize', { request: false }]])
})

test('fails to switch Bluetooth on when it stays off', async () => {
  const { ble, factory } = aFactory()
  ble.faults.initialize = 'silence'
  const reported = vi.fn()
  const failed = expect(factory.initialize(reported)).rejects.toBeUndefined()
  ble.adapterIs('disabled')
  await failed
  expect(reported).toHaveBeenCalledTimes(1)
})

test('asks Android for its permission until that is refused for good', async () => {
  const { ble, platform, factory } = aFactory(android('13'))
  ble.permission = 'prompt-with-rationale'
  vi.spyOn(platform.dialogs, 'alert').mockImplementationOnce(async text => {
    platform.shown.push(text)
    ble.permission = 'denied'
  })
  await factory.initialize(() => {})
  await settle()
  expect(platform.shown).toEqual([
    "Vardane cannot function without Bluetooth Permissions. Please tap 'Allow'.",
    "Vardane cannot function without Bluetooth Permissions. Please allow 'Nearby Devices' under this app's permissions in Settings and try again.",
  ])
  expect(ble.operations).toEqual(['initialize', 'initialize'])
  expect(factory.isAlwaysDenied).toBe(true)

  ble.permission = 'granted'
  ble.adapterIs('enabled')
  await settle()
  expect(factory.isAlwaysDenied).toBe(false)
})

test.each<[string, Omit<ScanResult, 'status' | 'address' | 'rssi'>, string | undefined]>([
  ['an iPhone', { name: 'Vardane 0042', advertisement: MODULE }, 'Vardane 0042'],
  ['a name with foreign letters', { name: 'Mein Vardäne®', advertisement: MODULE }, 'Mein Vardne'],
  ['another name', { name: 'Headphones', advertisement: MODULE }, undefined],
  ['no name', { advertisement: MODULE }, undefined],
  [
    'another service',
    { name: 'Vardane', advertisement: { serviceUuids: ['180A', ...MODULE.serviceUuids] } },
    undefined,
  ],
  ['no service', { name: 'Vardane', advertisement: {} }, undefined],
  ['Android', { name: 'Vardane', advertisement: raw(`02 01 06 ${MODULE_BYTES}`) }, 'Vardane'],
  ['an advertised name', { name: 'old', advertisement: raw(`${MODULE_BYTES} 06 09 56 41 52 44 31`) }, 'VARD1'],
  [
    'two services',
    { name: 'Vardane', advertisement: raw(`21 ${MODULE_BYTES.slice(3)} ${'00 '.repeat(16)}`) },
    undefined,
  ],
  ['data cut short', { name: 'Vardane', advertisement: raw(MODULE_BYTES.slice(0, -3)) }, undefined],
])('finds modules by their service and name: %s', async (_, report, name) => {
  const { ble, factory } = aFactory()
  const scan = factory.scan()
  await settle()
  ble.find({ ...report, address: 'C0:FF:EE', rssi: -60 })
  vi.advanceTimersByTime(2000)
  expect([...(await scan).values()]).toEqual(name ? [{ name, address: 'C0:FF:EE', rssi: 155 }] : [])
})

test('a call during a scan prolongs it and shares what it finds', async () => {
  const { ble, factory } = aFactory()
  const first = factory.scan()
  await settle()
  ble.find({ address: '1', name: 'Vardane', rssi: -60, advertisement: MODULE })
  await vi.advanceTimersByTimeAsync(1900)
  const second = factory.scan(5000)
  await vi.advanceTimersByTimeAsync(4900)
  expect(ble.operations).toEqual(['startScan'])
  ble.find({ address: '1', name: 'Vardane of Ann', rssi: -40, advertisement: MODULE })
  await vi.advanceTimersByTimeAsync(100)
  expect(await second).toBe(await first)
  expect([...(await first).values()]).toEqual([{ name: 'Vardane of Ann', address: '1', rssi: 155 }])
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  [{ error: 'stopScan' }, 'stopScan'],
  [undefined, undefined],
])('a scan ends with what it has found, also when it cannot be stopped (%o)', async (fault, reason) => {
  const { ble, factory } = aFactory()
  ble.faults.stopScan = fault
  const scan = factory.scan()
  await settle()
  ble.find({ address: '1', name: 'Vardane', rssi: -60, advertisement: MODULE })
  expect(await factory.scanStop().catch(error => error)).toBe(reason)
  expect((await scan).size).toBe(1)
  expect(vi.getTimerCount()).toBe(0)
})

test('a scan that cannot start fails, and the next one starts', async () => {
  const { ble, factory } = aFactory()
  ble.faults.startScan = { error: 'startScan' }
  await expect(factory.scan()).rejects.toBe('startScan')
  ble.faults = {}
  const next = factory.scan()
  await vi.advanceTimersByTimeAsync(2000)
  expect((await next).size).toBe(0)
})

test('Android scans only with its permission', async () => {
  const { ble, platform, factory } = aFactory(android('9'))
  ble.permission = 'denied'
  // What nobody has asked for asks nobody.
  await expect(factory.scan(500, false)).rejects.toBe('no permission')
  expect([platform.shown, ble.operations]).toEqual([[], ['hasPermission']])
  await expect(factory.scan()).rejects.toBe('failed to get request permission')
  expect(platform.shown).toEqual(['Precise location services are required to scan for your Vardane module.'])
  expect(ble.operations.slice(1)).toEqual(['hasPermission', 'requestPermission'])
})

test('a module has one connection until that is disconnected', async () => {
  const { factory } = aFactory()
  const connection = factory.createConnection('Vardane', '1')
  expect(factory.createConnection('Renamed', '1')).toBe(connection)
  expect(factory.createConnection('Vardane', '2')).not.toBe(connection)

  let next: unknown
  connection.on('event.disconnected', () => {
    next = factory.createConnection('Vardane', '1')
  })
  connection.disconnect()
  await vi.advanceTimersByTimeAsync(500)
  expect(next).not.toBe(connection)
  expect(factory.createConnection('Vardane', '1')).toBe(next)
})
