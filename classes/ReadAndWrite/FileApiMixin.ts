import crc32 from 'crc-32'
import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants, type WriteLockType } from '../BLE/BleConstants'
import { ConnectionBasedAction } from './ConnectionBasedAction'
import { exchange } from './exchange'
import { packJson, unpackJson } from './packedJson'
import type { Ticket } from './TicketDispenser'

const { BULK_FILE_BLOCK_SIZE: BLOCK_SIZE } = BleConstants

/** In multiples of the usual time-out: storing a block takes the module a while. */
const TIMEOUT_MULTIPLIER_BULK_FILE = 12

/** In bytes, far above that of any real file. A damaged length could keep the link busy for weeks. */
const MAX_FILE_LENGTH = 16 * 1024 * 1024

/** Told before the first block of a file and after every block. */
interface FileProgress {
  fileId: number
  /** Bytes in the step just done. */
  written: number
  totalWritten: number
  fileSize: number
}

class FileState {
  /** The lock that this phone was granted last. What others lock says nothing about it. */
  _grantedLockType: WriteLockType | null = null
}

/** A step of writing a file. It fails with `failure` and the module's reason, or when the lock is lost. */
function write(
  link: BleConnection,
  request: () => Promise<void>,
  reply: 'fileErased' | 'fileWroteBlock' | 'fileWroteDone',
  failure: string,
): Promise<string> {
  return new ConnectionBasedAction<string>(link)
    .setTimeout(TIMEOUT_MULTIPLIER_BULK_FILE * ConnectionBasedAction.DEFAULT_TIMEOUT)
    .on('start', request)
    .on(reply, ({ args: { status }, resolve, reject }) => {
      if (status === 'success') resolve(status)
      else reject(`${failure} ${status}`)
    })
    .on('writeUnlocked', ({ reject }) => reject('WriteUnlocked'))
    .start()
}

function check({ status }: { status: string }): void {
  if (status !== 'success') throw new Error(status)
}

const operations = {
  packJson,
  unpackJson,

  /** Reserves the module's files for this phone. Whoever gets the lock releases it, whatever happens in between. */
  acquireWriteLock(this: BleConnection, ticket: Ticket, lockType: WriteLockType): Promise<void> {
    return new ConnectionBasedAction(this, ticket, 2 * ConnectionBasedAction.DEFAULT_TIMEOUT)
      .on('start', () => this.sendWriteLock(ticket, lockType))
      .on('writeLockGranted', ({ args, resolve, reject }) => {
        if (args.lockType === lockType) resolve()
        else reject(`Acquired wrong lock type: ${args.lockType?.name}`)
      })
      .on('writeLocked', ({ reject }) => reject('WriteLocked'))
      .on('writeUnlocked', ({ reject }) => reject('WriteUnlocked'))
      .start()
  },

  async releaseWriteLock(this: BleConnection, ticket: Ticket): Promise<void> {
    const { writeLockGranted, _grantedLockType: lockType } = this
    if (writeLockGranted && lockType)
      await exchange(this, 2, () => this.sendWriteUnlock(ticket, lockType), 'writeUnlocked')
  },

  fileErase(this: BleConnection, ticket: Ticket, fileId: number): Promise<string> {
    return write(this, () => this.sendFileErase(ticket, fileId), 'fileErased', 'File erase')
  },

  fileWriteBlock(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    offset: number,
    bytes: Uint8Array,
  ): Promise<string> {
    const request = () => this.sendFileWriteBlock(ticket, fileId, offset, bytes)
    return write(this, request, 'fileWroteBlock', 'File wrote block')
  },

  fileWriteDone(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    crc: number,
    length: number,
    version: string,
  ): Promise<string> {
    const request = () => this.sendFileWriteDone(ticket, fileId, crc, length, version)
    return write(this, request, 'fileWroteDone', 'File write block')
  },

  async getFileVersion(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
  ): Promise<{ fileId: number; version: string }> {
    const reply = await exchange(this, 2, () => this.sendGetFileVersion(ticket, fileId), 'fileVersion')
    check(reply)
    return { fileId: reply.fileId, version: reply.version }
  },

  async getFileInfo(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
  ): Promise<{ fileId: number; crc: number; length: number }> {
    const reply = await exchange(this, 2, () => this.sendGetFileInfo(ticket, fileId), 'fileInfo')
    check(reply)
    return { fileId: reply.fileId, crc: reply.crc, length: reply.length }
  },

  async fileReadBlock(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    offset: number,
    length: number,
  ): Promise<{ fileId: number; offset: number; data: Uint8Array }> {
    const request = () => this.sendReadFileBlock(ticket, fileId, offset, length)
    const reply = await exchange(this, TIMEOUT_MULTIPLIER_BULK_FILE, request, 'fileReadBlock')
    check(reply)
    return { fileId: reply.fileId, offset, data: reply.bytes }
  },

  /** Needs the write lock that the file belongs to. */
  async fileWrite(
    this: BleConnection,
    ticket: Ticket,
    fileId: number,
    bytes: Uint8Array,
    version: string,
    progress?: (progress: FileProgress) => void,
  ): Promise<{ fileId: number }> {
    const fileSize = bytes.length
    if (!this.isAvSupported) await this.fileErase(ticket, fileId)
    progress?.({ fileId, written: 0, totalWritten: 0, fileSize })
    for (let offset = 0; offset < fileSize; offset += BLOCK_SIZE) {
      const block = bytes.subarray(offset, offset + BLOCK_SIZE)
      await this.letUrgentPass()
      await this.fileWriteBlock(ticket, fileId, offset, block)
      progress?.({ fileId, written: block.length, totalWritten: offset + block.length, fileSize })
    }
    await this.fileWriteDone(ticket, fileId, crc32.buf(bytes) >>> 0, fileSize, version)
    return { fileId }
  },

  /** Fails with an error, also where a step of it fails with a text. */
  async fileRead(this: BleConnection, ticket: Ticket, fileId: number): Promise<Uint8Array> {
    try {
      const { crc, length } = await this.getFileInfo(ticket, fileId)
      if (length > MAX_FILE_LENGTH) throw new Error('File read failed: length')
      const bytes = new Uint8Array(length)
      for (let offset = 0; offset < length; offset += BLOCK_SIZE) {
        await this.letUrgentPass()
        const { data } = await this.fileReadBlock(ticket, fileId, offset, Math.min(length - offset, BLOCK_SIZE))
        bytes.set(data, offset)
      }
      if (crc32.buf(bytes) >>> 0 !== crc) throw new Error('File read failed: crc')
      return bytes
    } catch (error) {
      throw error instanceof Error ? error : new Error(String(error))
    }
  },
}

export type FileApi = typeof operations & FileState

/** The module's numbered files: written in blocks under a write lock, read and checked as a whole. */
export const FileApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new FileState())
    connection.on('writeLockGranted', ({ args }) => {
      connection._grantedLockType = args.lockType
    })
  },
}
