import crc32 from 'crc-32'
import { registry } from '../../common/records'
import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { CanAvConstants } from './CanAvConstants'
import { type AvSectorInfo, type CanAvReply, successCode } from './CanAvProtocol'
import { ensure } from './ensure'

const {
  AV_DATABASE_BLOCK_SIZE: BLOCK_SIZE,
  AV_DATABASE_SECTOR_SIZE: SECTOR_SIZE,
  AV_DATABASE_MAXIMUM_SECTORS_HEADER: HEADER_SECTORS,
  AV_DATABASE_MAXIMUM_SECTORS_BODY: BODY_SECTORS,
  AV_DATABASE_HEADER_HEADER_SIZE: HEAD_SIZE,
  AV_DATABASE_HEADER_ENTRY_LENGTH: ENTRY_LENGTH,
  AV_DATABASE_SECTOR_NUMBER_LENGTH: NUMBER_LENGTH,
  AV_DATABASE_SECTOR_TYPE,
} = CanAvConstants

/** What the module has in its database. */
export interface AvDatabaseHeader extends AvSectorInfo {
  /** The sector in which the commands of a model begin, by their id. */
  data: Record<string, number>
}

const headerFields = ['revision', 'size', 'crc', 'nextFreeSector', 'data'] as const

/** Where bytes lie: sectors one after the other, and where to begin in each. */
interface Span {
  sectors: number[]
  offsets: number[]
}

function span(size: number, first: number, offset: number, most: number): Span {
  const count = Math.max(1, Math.ceil((offset + size) / SECTOR_SIZE))
  ensure(count <= most, 'Maximum allowable size exceeded')
  const sectors = Array.from({ length: count }, (_, i) => first + i)
  return { sectors, offsets: sectors.map(sector => (sector === first ? offset : 0)) }
}

export const bodySpan = (size: number): Span => span(size, HEADER_SECTORS, 0, BODY_SECTORS)
/** The entries of the header begin behind its head. */
export const headerSpan = (size: number): Span => span(size, 0, HEAD_SIZE, HEADER_SECTORS)

/** What lies in each of the sectors, as long as there is any. */
function* partsOf(size: number, sectors: number[], offsets: number[]) {
  let start = 0
  for (const [i, sector] of sectors.entries()) {
    const length = Math.min(SECTOR_SIZE - offsets[i], size - start)
    if (length > 0) yield { sector, offset: offsets[i], start, length }
    start += length
  }
}

/** The bytes are there, but they are not those that they should be. */
export class CrcMismatch extends Error {}

export function checkCrc(bytes: Uint8Array, crc: number): void {
  const [computed, expected] = [crc32.buf(bytes) >>> 0, crc >>> 0]
  if (computed !== expected) throw new CrcMismatch(`CRC mismatch: ${computed} !== ${expected}`)
  console.log('CRC match')
}

/** The module's audio-video database. Its header tells in which sector the commands of a model begin. */
export const sectorDatabase = {
  // Sectors

  async avDatabaseSectorRead(
    this: BleConnection,
    ticket: Ticket,
    sector: number,
    offset: number,
    size: number,
  ): Promise<CanAvReply & { data: Uint8Array }> {
    const data = new Uint8Array(size)
    for (let start = 0; start < size; start += BLOCK_SIZE) {
      const length = Math.min(BLOCK_SIZE, size - start)
      const block = await this.avDatabaseSectorReadBlock(ticket, sector, offset + start, length)
      ensure(block.data.length === length, 'AV Database read failed: block')
      data.set(block.data, start)
    }
    return { error: successCode(this), data }
  },

  /** The sector has to be erased by then. */
  async avDatabaseSectorWrite(
    this: BleConnection,
    ticket: Ticket,
    sector: number,
    offset: number,
    size: number,
    data: Uint8Array,
  ): Promise<CanAvReply> {
    for (let start = 0; start < size; start += BLOCK_SIZE) {
      const block = data.subarray(start, Math.min(start + BLOCK_SIZE, size))
      const crc = crc32.buf(block) >>> 0
      await this.avDatabaseSectorWriteBlock(ticket, sector, offset + start, block.length, crc, block)
    }
    return { error: successCode(this) }
  },

  async avDatabaseFileRead(
    this: BleConnection,
    ticket: Ticket,
    size: number,
    sectors: number[],
    offsets: number[],
  ): Promise<CanAvReply & { data: Uint8Array }> {
    const data = new Uint8Array(size)
    for (const { sector, offset, start, length } of partsOf(size, sectors, offsets)) {
      const part = await this.avDatabaseSectorRead(ticket, sector, offset, length)
      data.set(part.data, start)
    }
    return { error: successCode(this), data }
  },

  /** Erases each sector before it is written, with what it had before the offset. */
  async avDatabaseFileWrite(
    this: BleConnection,
    ticket: Ticket,
    size: number,
    sectors: number[],
    offsets: number[],
    data: Uint8Array,
  ): Promise<CanAvReply> {
    for (const { sector, offset, start, length } of partsOf(size, sectors, offsets)) {
      await this.avDatabaseSectorErase(ticket, sector)
      await this.avDatabaseSectorWrite(ticket, sector, offset, length, data.subarray(start, start + length))
    }
    return { error: successCode(this) }
  },

  // The commands of all models

  async avDatabaseBodyRead(this: BleConnection, ticket: Ticket, size: number, crc: number): Promise<Uint8Array> {
    const { sectors, offsets } = bodySpan(size)
    const { data } = await this.avDatabaseFileRead(ticket, size, sectors, offsets)
    checkCrc(data, crc)
    return data
  },

  async avDatabaseBodyWrite(this: BleConnection, ticket: Ticket, size: number, data: Uint8Array): Promise<void> {
    const { sectors, offsets } = bodySpan(size)
    await this.avDatabaseFileWrite(ticket, size, sectors, offsets, data)
  },

  // The header

  /** Reads the header and keeps it: the zone-device map is read and written by it. */
  async avDatabaseHeaderRead(this: BleConnection, ticket: Ticket): Promise<AvDatabaseHeader> {
    await this.avDatabaseGetVersion(ticket)
    const info = await this.avDatabaseSectorGetInfo(ticket, 0, AV_DATABASE_SECTOR_TYPE.HEADER)
    const { revision, size, crc, nextFreeSector } = info
    const { sectors, offsets } = headerSpan(size)
    const { data: entries } = await this.avDatabaseFileRead(ticket, size, sectors, offsets)
    checkCrc(entries, crc)
    const header = { revision, size, crc, nextFreeSector, data: sectorsById(this, entries) }
    this.validateAvDatabaseHeader(header)
    console.log('AV Database Header', header)
    this._databaseHeader = header
    return header
  },

  /** `data` is the whole header. Its head goes last: without that the module has no database. */
  async avDatabaseHeaderWrite(this: BleConnection, ticket: Ticket, size: number, data: Uint8Array): Promise<void> {
    const { sectors, offsets } = headerSpan(size - HEAD_SIZE)
    await this.avDatabaseFileWrite(ticket, size - HEAD_SIZE, sectors, offsets, data.subarray(HEAD_SIZE))
    await this.avDatabaseSectorWrite(ticket, 0, 0, HEAD_SIZE, data)
  },

  async avDatabaseHeaderErase(this: BleConnection, ticket: Ticket): Promise<void> {
    for (let sector = 0; sector < HEADER_SECTORS; sector++) await this.avDatabaseSectorErase(ticket, sector)
  },

  validateAvDatabaseHeader(header: AvDatabaseHeader | undefined): void {
    ensure(header && headerFields.every(name => header[name] !== undefined), 'No AV Database Header stored.')
    ensure(header.size <= HEADER_SECTORS * SECTOR_SIZE, 'Invalid database header size.')
    ensure(Object.keys(header.data).length <= BODY_SECTORS, 'Invalid number of entries in database header.')
  },
}

/** An entry is the number of a sector and an id, which is filled up with zeros. */
function sectorsById(connection: BleConnection, entries: Uint8Array): Record<string, number> {
  const sectors = registry<number>()
  for (let at = 0; at + ENTRY_LENGTH <= entries.length; at += ENTRY_LENGTH) {
    const [id] = Utilities.bytesToString(entries.subarray(at + NUMBER_LENGTH, at + ENTRY_LENGTH)).split('\0')
    sectors[id] = connection.readUInt16(entries, at)
  }
  return sectors
}
