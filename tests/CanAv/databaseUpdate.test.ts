/*
 * Runs database updates against a simulated module and checks the requests that it got, the flash
 * that it is left with and the map beside it. The updates are started through `link` without being
 * awaited, so `turnOver` or `eventually` must come before the checks. Two databases with the same
 * models in swapped sectors let `databaseOf` tell which one survived. `withMap` adds the case in
 * which the module holds the last copy of the map.
 */
import { crc32 } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { AvDatabaseUpdate } from '../../classes/CanAv/databaseUpdate'
import { eventually } from '../simulator/aSimulatedCoach'
import { aCanAvModule, aDatabase, MAP } from './aCanAvModule'
import { addCommands, installation } from './aFrontRoom'

const stored = JSON.stringify(installation)
const commands = (length: number, seed: number) => Uint8Array.from({ length }, (_, i) => (i * seed) % 251)

// The same models, each where the other database has another one.
const old = aDatabase({ tv: 3, sat: 4, bar: 5, dvd: 6 }, commands(900, 3))
const next = aDatabase({ tv: 6, sat: 5, bar: 4, dvd: 3 }, commands(5000, 7))

/** Which of the databases the module has: both its parts, or none. */
async function databaseOf(connection: BleConnection): Promise<AvDatabaseUpdate | undefined> {
  return connection.takeTicket(async ticket => {
    const header = await connection.avDatabaseHeaderRead(ticket).catch(() => undefined)
    if (!header) return undefined
    const found = [old, next].find(({ paramsHeader }) => crc32(paramsHeader.data.subarray(96)) === header.crc)
    const { size, crc } = (found as AvDatabaseUpdate).paramsBodyRead
    // This rejection is not caught, unlike that of the header: a header that reads well above an
    // unreadable body fails the test and does not pass for "none".
    await connection.avDatabaseBodyRead(ticket, size, crc)
    return found
  })
}

/** What is asked to read the header of either. */
const header = ['version', 'info 0 0', 'read 0 96 128']

/** Waits until the link has done what it was asked before. */
async function turnOver(connection: BleConnection): Promise<void> {
  const over = vi.fn(async () => {})
  connection.takeTicket(over)
  await eventually(() => expect(over).toHaveBeenCalled())
}

test('a new database is written under its mutex, and the map after it', async () => {
  const { panel, platform, link, connection, asked, keep } = await aCanAvModule()
  addCommands(platform)
  panel.Settings.avData = stored
  keep(old)
  link.avDatabaseReadAndWrite(next)
  await eventually(() => expect(asked).toContain('release 3'))
  // The 128 bytes of entries at 96 are written before the 96 bytes of the head, which hold their
  // length and checksum. Until that last write a reader finds erased flash in the head, and so no
  // valid header.
  expect(asked).toEqual([
    'take 3',
    ...['erase 0', 'erase 1', 'erase 2'],
    ...['erase 3', ...[0, 512, 1024, 1536, 2048, 2560, 3072, 3584].map(start => `write 3 ${start} 512`)],
    ...['erase 4', 'write 4 0 512', 'write 4 512 392'],
    ...['erase 0', 'write 0 96 128', 'write 0 0 96'],
    ...[0, 512, 1024, 1536, 2048, 2560, 3072, 3584].map(start => `read 3 ${start} 512`),
    ...['read 4 0 512', 'read 4 512 392'],
    ...header,
    // For the new map
    ...header,
    'release 3',
  ])
  expect(await databaseOf(connection)).toBe(next)
  const map = await connection.takeTicket(ticket => connection.readAvZoneDeviceMap(ticket))
  expect(map?.ZoneDeviceMap.Front['Broadcast TV'].id).toBe('tv')
})

test('power that fails at any moment leaves the old database, the new one or none, and no map of another one', async () => {
  const { panel, platform, link, connection, cutPower, keep } = await aCanAvModule()
  addCommands(platform)
  panel.Settings.avData = stored
  const left: string[] = []
  // `changes` is how many things are stored before the power fails, and each round gets one
  // further: with 0 even the mutex request fails, with 20 the new map is written too.
  for (let changes = 0; left.at(-1) !== 'new, a map'; changes++) {
    keep(old)
    link.writeAvZoneDeviceMap()
    await turnOver(connection)
    cutPower(changes)
    link.avDatabaseReadAndWrite(next)
    await turnOver(connection)
    cutPower()
    const database = await databaseOf(connection)
    const map = await connection.takeTicket(ticket => connection.readAvZoneDeviceMap(ticket))
    // The map stores sector numbers, which the header of the present database turns into ids. A
    // map left over from `old` has the display in sector 3, which `next` gives to dvd, so a stale
    // map would show here.
    if (map) expect(map.ZoneDeviceMap.Front['Broadcast TV'].id).toBe('tv')
    const name = database === old ? 'old' : database === next ? 'new' : 'none'
    left.push(`${name}, ${map ? 'a map' : 'no map'}`)
  }
  // Three erased sectors of the header, two of the body with their ten blocks, the header again with two blocks.
  const gone = Array(17).fill('none, no map')
  // The map is the first thing to go and the last to return: after 1 change the old database
  // stands without it, after 19 the new one does.
  expect(left).toEqual(['old, a map', 'old, no map', ...gone, 'new, no map', 'new, a map'])
})

/** A module with the old database and a map for it, which nobody else has. */
async function withMap() {
  const module = await aCanAvModule()
  const { panel, platform, link, connection, keep, fileOf } = module
  addCommands(platform)
  panel.Settings.avData = stored
  keep(old)
  link.writeAvZoneDeviceMap()
  await turnOver(connection)
  // Without a stored installation the panel cannot build a map anew, so the update has to carry
  // over the module's own.
  panel.Settings.avData = null
  return Object.assign(module, {
    async update(database = next) {
      connection._zoneDeviceMap = undefined
      link.avDatabaseReadAndWrite(database)
      await turnOver(connection)
      // The sectors of the display and the receiver
      return [29, 37].map(place => fileOf(MAP)?.[place])
    },
  })
}

test('the module keeps its devices, by their new sectors, but those whose model is gone', async () => {
  const { connection, update } = await withMap()
  expect(await update()).toEqual([6, 5])
  expect(await databaseOf(connection)).toBe(next)
  expect(await update(aDatabase({ tv: 9, bar: 4, dvd: 3 }, commands(900, 5)))).toEqual([9, 0])
})

test.each<[string, string, number]>([
  ['is refused', 'erase 0', 7],
  ['finds no map, as its database does not answer', 'version', -1],
  ['finds no map, as its database is not told', 'info 0 0', 7],
])('an update that %s costs the module nothing, nor does the next', async (_, request, answer) => {
  const { answers, connection, update } = await withMap()
  answers.set(request, answer)
  // The refused erase comes after the map was taken away, so finding the old sectors here means
  // that a failed update has put the map back.
  expect(await update()).toEqual([3, 4])
  answers.clear()
  expect(await databaseOf(connection)).toBe(old)
  expect(await update()).toEqual([6, 5])
})

test('the map is back after the second attempt where the first has lost the link', async () => {
  const { cutPower, update } = await withMap()
  // Six things are stored: the map is taken away, sectors 0 to 3 are erased, and the first block
  // of the body is written.
  cutPower(6)
  expect(await update()).toEqual([0, 0])
  cutPower()
  // The panel has no installation and `update` has dropped the connection's copy, so the map of
  // the first attempt must have been kept elsewhere.
  expect(await update()).toEqual([6, 5])
})

const { paramsHeader } = next
// The header has three sectors, 12,288 bytes, of which the head takes 96. Entries of 12,193 bytes
// are therefore one byte too many.
test.each<[string, Partial<AvDatabaseUpdate>, string]>([
  ['a length is wrong', { paramsHeader: { ...paramsHeader, size: paramsHeader.size + 32 } }, 'Invalid database size'],
  ['there is no head', { paramsHeader: { size: 64, data: new Uint8Array(64) } }, 'Invalid database size'],
  [
    'the header is too large',
    { paramsHeader: { size: 96 + 12_193, data: new Uint8Array(96 + 12_193) } },
    'Maximum allowable size exceeded',
  ],
  ['the checksum is wrong', { paramsBodyRead: { size: 5000, crc: 0 } }, 'CRC mismatch'],
])('nothing is asked of the module when %s', async (_, wrong, reason) => {
  const { link, connection, asked } = await aCanAvModule()
  link.avDatabaseReadAndWrite({ ...next, ...wrong })
  await turnOver(connection)
  expect(asked).toEqual([])
  expect(console.error).toHaveBeenCalledWith(expect.stringContaining(reason))
})

const erased = ['erase 0', 'erase 1', 'erase 2']
// For the mutex, an error and silence differ: error 7 means that it was not granted, while after a
// timeout the module may hold it for this phone, so a release is sent.
test.each<[string, string, number | 'damaged', string[]]>([
  ['a body that is damaged takes the header with it', 'read 3 0 512', 'damaged', [...erased, 'release 3']],
  ['a body that cannot be read leaves it', 'read 3 0 512', 7, ['read 3 0 512', 'release 3']],
  ['a mutex that another phone has is left alone', 'take 3', 7, ['take 3']],
  ['a mutex that may have been granted is released', 'take 3', -1, ['take 3', 'release 3']],
  ['a mutex that is not released is asked for again', 'release 3', 7, ['release 3', 'release 3']],
])('%s', async (_, request, answer, last) => {
  const { link, connection, asked, answers } = await aCanAvModule()
  answers.set(request, answer)
  link.avDatabaseReadAndWrite(next)
  await turnOver(connection)
  expect(asked.filter(request => !header.includes(request)).slice(-last.length)).toEqual(last)
  expect(asked.includes('erase 0')).toBe(request !== 'take 3')
})
