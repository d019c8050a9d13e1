/*
 * Checks single requests to the simulated module: which maps and lists are held back from it, what
 * a failure leaves behind, and how the connection's copy of the map follows changes. Each test
 * starts with a fresh module in `canAv` that already has a database, because device ids are looked
 * up there. `write` stores an installation in the panel, sends the map before the list and returns
 * the errors logged, so an empty array means success.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { AvDeviceRecord } from '../../classes/AV/AvDeviceRecord'
import { eventually } from '../simulator/aSimulatedCoach'
import { aCanAvModule, aDatabase, LIST, MAP } from './aCanAvModule'
import { addCommands, bar, installation, sat, tv } from './aFrontRoom'

let canAv: Awaited<ReturnType<typeof aCanAvModule>>

beforeEach(async () => {
  canAv = await aCanAvModule()
  addCommands(canAv.platform)
  canAv.keep(aDatabase({ tv: 3, sat: 4, bar: 5, dvd: 6 }, new Uint8Array()))
})

/** What is in the log once the module has got what the panel has stored, or has not. */
async function write(avData: object): Promise<unknown[]> {
  const { panel, link, connection } = canAv
  panel.Settings.avData = JSON.stringify({ avData })
  link.writeAvZoneDeviceMap()
  link.writeAvActivityList()
  const over = vi.fn(async () => {})
  // This ticket comes after those of the two writes, so both have ended, well or not, before the
  // log is looked at.
  connection.takeTicket(over)
  await eventually(() => expect(over).toHaveBeenCalled())
  return vi
    .mocked(console.error)
    .mock.calls.flat()
    .filter(line => String(line).startsWith('AV '))
}

const withTv = (changed: Partial<AvDeviceRecord>) => ({
  ...installation,
  deviceList: JSON.stringify({ ...installation.deviceList, tv: { ...tv, ...changed } }),
})

// An empty port becomes the number 0, and valid ports run from 1 to 3. The id is the file name
// without .json; `__proto__` is one that a bare property lookup would find on an ordinary object.
test.each<[string, Partial<AvDeviceRecord>, string]>([
  ['no gateway', { GCPort: '', GCAddress: '' }, 'invalid IR port number 0.'],
  ['a port that no gateway has', { GCPort: '4' }, 'invalid IR port number 4.'],
  ['a port that is none', { GCPort: '1.5' }, 'invalid IR port number 1.5.'],
  ['an address that is none', { GCAddress: '192.168.124.256' }, 'invalid IP 192.168.124.256.'],
  ['commands that the database lacks', { irCodeLocation: '__proto__.json' }, 'invalid unique ID __proto__.'],
])('a device with %s leaves the module its old map', async (_, changed, reason) => {
  const [map] = await write(withTv(changed))
  expect(map).toBe(`AV Zone Device Map Write (Broadcast TV device in Front zone contains ${reason})`)
  expect(canAv.fileOf(MAP)).toBeUndefined()
  expect(canAv.module.files.lock).toBeUndefined()
})

const { front } = installation.zones
// In the second row no input of the display names the receiver, so there is no action that selects
// it. In the third no device has its place on the patio, so the map lacks that zone.
test.each<[string, object, string]>([
  ['a zone that the module does not know', { living: {} }, 'AV Activity List contains invalid zone ID living.'],
  [
    'a source behind a switch',
    { front: { ...front, tv: { ...front.tv, input: { hdmi1: { deviceKey: 'matrix' } } } } },
    'Activity for Sat 1 in Front zone contains invalid action ID undefined.',
  ],
  [
    'a zone without a device in the map',
    { patio: {} },
    'AV Activity List contains activity list for Patio zone, which is not configured in the AV Zone-Device Map.',
  ],
])('%s leaves the module its old list', async (_, zones, reason) => {
  expect(await write({ ...installation, zones })).toEqual([`AV Activity List Write (${reason})`])
  expect(canAv.fileOf(MAP)).toBeDefined()
  expect(canAv.fileOf(LIST)).toBeUndefined()
})

test('each of two players is switched to the port that it is plugged into', async () => {
  const zones = {
    front: {
      tv: { ...tv, input: { hdmi1: { deviceKey: 'dish' }, hdmi2: { deviceKey: 'sat' } } },
      bar: { ...bar, audioConnection: { Optical: { deviceKey: 'tv' } } },
    },
  }
  const dish = { ...sat, deviceKey: 'dish' }
  expect(await write({ zones, deviceList: { sat, dish, bar, tv } })).toEqual([])
  const { 'Sat 1': first, 'Sat 2': second } = canAv.connection._activityList?.ActivityList.Front ?? {}
  // Sat 1 is `sat`, the first in the device list, yet it is plugged into hdmi2. The crossing shows
  // that the port comes from the wiring and not from the number. Step 0 is for the player, step 2
  // switches the display.
  expect([first, second].map(steps => [steps[0].device, steps[2].action])).toEqual([
    ['Sat 1', 'hdmi2'],
    ['Sat 2', 'hdmi1'],
  ])
})

test('a failed write does not leave the module locked', async () => {
  const { connection, module } = canAv
  connection.fileWrite = () => Promise.reject('File wrote block failed [2]')
  expect(await write(installation)).toEqual([
    'AV Zone Device Map Write (File wrote block failed [2])',
    'AV Activity List Write (File wrote block failed [2])',
  ])
  expect(module.files.lock).toBeUndefined()
})

test('without the number of a file or the form of a message nothing is written', async () => {
  const { connection, asked } = canAv
  connection.BULK_FILE_ID_CAN_AV_ACTIVITY_LIST = undefined
  expect(await write(installation)).toEqual([
    'AV Activity List Write (The connection has no BULK_FILE_ID_CAN_AV_ACTIVITY_LIST)',
  ])
  connection.sendSetAvDevice = undefined
  // Emptied in place, since the module goes on pushing into this same array.
  asked.length = 0
  const device = { ip: '10.0.0.9', irPort: 2, id: 'sat' }
  const set = connection.takeTicket(ticket => connection.setAvDevice(ticket, { zoneIdCAN: 1, deviceIdCAN: 1, device }))
  await expect(set).rejects.toThrow('The connection has no sendSetAvDevice')
  expect(asked).toEqual([])
})

test('a zone is read from the block that the map names for it', async () => {
  const { connection, module, fileOf } = canAv
  await write(installation)
  const bytes = Uint8Array.from(fileOf(MAP) ?? [])
  // Bedroom moves from the second block to the fourth.
  bytes[7] = 3
  // The fourth block starts at 24 + 3 * 176 = 552. The second is zeroed, so a reader that went by
  // the order of the zones and not by byte 7 would find no player.
  bytes.copyWithin(24 + 3 * 176, 200, 376).fill(0, 200, 376)
  module.files.stored.set(MAP, { version: '1', bytes })
  const map = await connection.takeTicket(ticket => connection.readAvZoneDeviceMap(ticket))
  expect(map?.ZoneDeviceMap.Bedroom).toEqual({ 'Blu-ray 1': { ip: '192.168.124.104', irPort: 1, id: 'dvd' } })
})

test('a device that any phone has set is in the map that is kept', async () => {
  const { connection, link } = canAv
  await write(installation)
  // This is the connection's own object, which the event changes in place, so the state before has
  // to be cloned for the comparison.
  const { ZoneDeviceMap: map } = connection._zoneDeviceMap ?? {}
  const before = structuredClone(map)
  const device = { ip: '10.0.0.9', irPort: 2, id: 'sat' }
  const tell = (zoneIdCAN: number, deviceIdCAN: number, changed: object = {}, status = 0) => {
    const update = { zoneIdCAN, deviceIdCAN, device: { ...device, ...changed } }
    connection._emitEvent('avDeviceUpdated', { error: 0, status, device: update })
  }
  // These five change nothing: zone 21 and place 22 lie just past the last ones, zone 5 has no
  // block in the map, port 4 does not exist, and status 7 is not the 0 of success.
  tell(21, 0)
  tell(1, 22)
  tell(5, 0)
  tell(1, 1, { irPort: 4 })
  tell(1, 1, {}, 7)
  expect(map).toEqual(before)
  tell(1, 1)
  expect(map?.Front['Sat 1']).toEqual(device)

  connection._zoneDeviceMap = undefined
  // With no copy kept, the change leads the connection to read the whole map; version 1 is what a
  // map read from this module carries.
  link.setAvDevice({ zoneIdCAN: 1, deviceIdCAN: 0, device })
  await eventually(() => expect(connection._zoneDeviceMap?.version).toBe(1))
})

test('a refusal fails with its code, and silence with "Timeout"', async () => {
  const { connection, answers } = canAv
  answers.set('take 1', 7)
  answers.set('erase 9', -1)
  await expect(connection.takeTicket(ticket => connection.canAvMutexTake(ticket, 1))).rejects.toBe(7)
  const erased = vi.fn()
  connection.takeTicket(ticket => connection.avDatabaseSectorErase(ticket, 9)).catch(erased)
  // The limit lies between 5.9 s and 6.1 s, so the two steps show that the request neither gives
  // up early nor hangs.
  await vi.advanceTimersByTimeAsync(5900)
  expect(erased).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(erased).toHaveBeenCalledWith('Timeout')
})
