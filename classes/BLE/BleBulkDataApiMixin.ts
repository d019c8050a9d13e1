/*
 * Turns file operations into packets for a BLE link, and the module's replies into link events.
 * Commands go out on one characteristic and raw data on another. The promise of a send method
 * tells just that the packets were handed over; the outcome comes through _onBulkDataCommandRx,
 * which finds the event for a command code in the replies table. The parts of a file block arrive
 * through _onBulkDataDataRx and gather in _block until the reply to the read takes them out. A
 * link has one _block, so block reads must not overlap.
 */
import { Utilities } from '../../common/Utilities'
import type { LinkEventArgs } from '../ReadAndWrite/LinkEvents'
import { statusText } from '../ReadAndWrite/messageIoReaders'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import type { BleConnection } from './BleConnection'
import { BleConstants as C } from './BleConstants'
import { type Packet, packetsOf } from './packets'

const { bulkDataCommandCharacteristic: COMMAND, bulkDataDataCharacteristic: DATA } = C

class BulkDataState {
  /** The block that is being read, and how much of it has arrived. */
  _block: { bytes: Uint8Array; received: number } | undefined
}

/** High byte first, unlike in messages. */
const u32 = (value: number): number[] => [value >>> 24, value >>> 16, value >>> 8, value]
/**
 * The last shift makes the result unsigned: FF 00 00 00 gives 4278190080, where the other
 * operators alone would give -16777216.
 */
const readU32 = ([a, b, c, d]: Uint8Array): number => ((a << 24) | (b << 16) | (c << 8) | d) >>> 0

/** What answers each command: an event, and what it tells beside the file when the command succeeded. */
const replies: Record<number, { event: ReplyEvent; read?: (body: Uint8Array, link: BleConnection) => object }> = {
  [C.BULK_COMMAND_ERASE]: { event: 'fileErased' },
  [C.BULK_COMMAND_WRITE]: { event: 'fileWroteBlock' },
  [C.BULK_COMMAND_WRITE_DONE]: { event: 'fileWroteDone' },
  [C.BULK_COMMAND_READ_CRC]: {
    event: 'fileInfo',
    read: body => ({ crc: readU32(body), length: readU32(body.subarray(4)) }),
  },
  [C.BULK_COMMAND_READ_VERSION]: {
    event: 'fileVersion',
    read: body => ({ version: Utilities.bytesToString(body).replace(/\0$/, '') }),
  },
  [C.BULK_COMMAND_READ]: { event: 'fileReadBlock', read: takeBlock },
  [C.BULK_COMMAND_TCP_TX]: { event: 'tcpTx' },
}

type ReplyEvent =
  'fileErased' | 'fileWroteBlock' | 'fileWroteDone' | 'fileInfo' | 'fileVersion' | 'fileReadBlock' | 'tcpTx'

/** The whole block, even where the module sent less. */
function takeBlock(_: Uint8Array, link: BleConnection): { bytes: Uint8Array | undefined } {
  const bytes = link._block?.bytes
  // From here on, a part that comes late finds no block and is dropped.
  link._block = undefined
  return { bytes }
}

/** A command for a file, with the numbers that belong to it. */
function command(fileId: number, code: number, ...numbers: number[]): Packet {
  // The numbers from u32 still carry their higher bits, and Uint8Array.of keeps the low byte of
  // each: 258 goes out as 0, 0, 1, 2.
  return { characteristic: COMMAND, bytes: Uint8Array.of(fileId, code, ...numbers.flatMap(u32)) }
}

/** The lock may be lost between any two packets. */
function* whileLocked(link: BleConnection, packets: Packet[]): Generator<Packet> {
  for (const packet of packets) {
    // _send takes a packet right before writing it, so this sees the lock as it is at that moment,
    // not as it was when the message was put together.
    if (!link.writeLockGranted) throw 'WriteUnlocked'
    yield packet
  }
}

const operations = {
  sendFileErase(this: BleConnection, ticket: Ticket, fileId: number): Promise<void> {
    return this._send(ticket, [command(fileId, C.BULK_COMMAND_ERASE)])
  },

  sendFileWriteBlock(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    offset: number,
    bytes: Uint8Array,
  ): Promise<void> {
    const packets = [command(fileId, C.BULK_COMMAND_WRITE, offset, bytes.length), ...packetsOf(DATA, bytes)]
    return this._send(ticket, whileLocked(this, packets))
  },

  sendFileWriteDone(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    crc: number,
    length: number,
    version: string,
  ): Promise<void> {
    const end = { characteristic: DATA, bytes: Utilities.stringToBytes(version) }
    return this._send(ticket, whileLocked(this, [command(fileId, C.BULK_COMMAND_WRITE_DONE, crc, length), end]))
  },

  sendGetFileInfo(this: BleConnection, ticket: Ticket, fileId: number): Promise<void> {
    return this._send(ticket, [command(fileId, C.BULK_COMMAND_READ_CRC)])
  },

  sendGetFileVersion(this: BleConnection, ticket: Ticket, fileId: number): Promise<void> {
    return this._send(ticket, [command(fileId, C.BULK_COMMAND_READ_VERSION)])
  },

  sendReadFileBlock(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    offset: number,
    length: number,
  ): Promise<void> {
    // The block must exist before the command goes out, because parts that arrive without one are
    // dropped. The module is told just the offset; the length sizes the buffer here.
    this._block = { bytes: new Uint8Array(length), received: 0 }
    return this._send(ticket, [command(fileId, C.BULK_COMMAND_READ, offset)])
  },

  sendTcpData(this: BleConnection, ticket: Ticket, dest: string, bytes: Uint8Array): Promise<void> {
    // The length in the command counts the destination and its comma too: "ab" with 3 bytes makes
    // 6.
    const data = Uint8Array.of(...Utilities.stringToBytes(`${dest},`), ...bytes)
    return this._send(ticket, [
      command(C.BULK_FILE_ID_TCP, C.BULK_COMMAND_TCP_TX, data.length),
      { characteristic: DATA, bytes: data, isUnconfirmed: true },
    ])
  },

  _onBulkDataCommandRx(this: BleConnection, [fileId, command, status, ...body]: Uint8Array): void {
    const reply = replies[command]
    if (!reply) {
      console.log('Unexpected command indication')
      return
    }
    // A failed command raises the same event with its status text, but without what read would
    // add.
    const read = status === C.STATUS_OK ? reply.read?.(Uint8Array.from(body), this) : undefined
    this._emitEvent(reply.event, { fileId, status: statusText(status), ...read } as LinkEventArgs<ReplyEvent>)
  },

  /** A part that belongs to no block, or is too long for it, is dropped. */
  _onBulkDataDataRx(this: BleConnection, part: Uint8Array): void {
    const block = this._block
    // With 80 of 100 bytes received, a part of 20 still fits; one of 21 is dropped whole, and the
    // count stays at 80.
    if (!block || block.received + part.length > block.bytes.length) return
    block.bytes.set(part, block.received)
    block.received += part.length
  },
}

export type BulkDataApi = typeof operations & BulkDataState

/** How the plain link carries files, and texts for devices on the coach's network. */
export const BleBulkDataApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new BulkDataState())
  },
}
