import crc32 from 'crc-32'
import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants, type WriteLockType } from '../BLE/BleConstants'
import { ConnectionBasedAction } from './ConnectionBasedAction'
import { exchange } from './exchange'
import type { LinkEventArgs } from './LinkEvents'
import { packJson, unpackJson } from './packedJson'
import { readFile } from './readFile'
import type { Ticket } from './TicketDispenser'
import { releaseOrLeave } from './underWriteLock'

const { BULK_FILE_BLOCK_SIZE: BLOCK_SIZE } = BleConstants

/** In multiples of the usual time-out: storing a block takes the module a while. */
const TIMEOUT_MULTIPLIER_BULK_FILE = 12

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
  /** This phone waits for a lock, or has one. */
  _needsLock = false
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

const ignore = () => {}

function check({ status }: { status: string }): void {
  if (status !== 'success') throw new Error(status)
}

const operations = {
  packJson,
  unpackJson,

  /** Reserves the module's files for this phone. Whoever gets the lock releases it, whatever happens in between. */
  async acquireWriteLock(this: BleConnection, ticket: Ticket, lockType: WriteLockType): Promise<void> {
    const lock = new ConnectionBasedAction(this, ticket, 2 * ConnectionBasedAction.DEFAULT_TIMEOUT)
      .on('start', () => this.sendWriteLock(ticket, lockType))
      .on('writeLockGranted', ({ args, resolve, reject }) => {
        if (args.lockType === lockType) resolve()
        else reject(`Acquired wrong lock type: ${args.lockType?.name}`)
      })
      .on('writeLocked', ({ reject }) => reject('WriteLocked'))
      .on('writeUnlocked', ({ reject }) => reject('WriteUnlocked'))
    this._needsLock = true
    try {
      await lock.start()
    } catch (error) {
      this._needsLock = false
      // The module may have granted it all the same, and nobody would ever release it.
      if (error === 'Timeout') await this.sendWriteUnlock(ticket, lockType)
      throw error
    }
  },

  async releaseWriteLock(this: BleConnection, ticket: Ticket): Promise<void> {
    const { writeLockGranted, _grantedLockType: lockType } = this
    this._needsLock = false
    if (writeLockGranted && lockType)
      await exchange(this, 2, () => this.sendWriteUnlock(ticket, lockType), 'writeUnlocked')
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

  async getFileInfo(this: BleConnection, ticket: Ticket, fileId: number): Promise<LinkEventArgs<'fileInfo'>> {
    const info = await exchange(this, 2, () => this.sendGetFileInfo(ticket, fileId), 'fileInfo')
    check(info)
    return info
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
    if (!this.isAvSupported) {
      await write(this, () => this.sendFileErase(ticket, fileId), 'fileErased', 'File erase')
    }
    progress?.({ fileId, written: 0, totalWritten: 0, fileSize })
    for (let offset = 0; offset < fileSize; offset += BLOCK_SIZE) {
      const block = bytes.subarray(offset, offset + BLOCK_SIZE)
      const sendBlock = () => this.sendFileWriteBlock(ticket, fileId, offset, block)
      await write(this, sendBlock, 'fileWroteBlock', 'File wrote block')
      progress?.({ fileId, written: block.length, totalWritten: offset + block.length, fileSize })
    }
    const sendEnd = () => this.sendFileWriteDone(ticket, fileId, crc32.buf(bytes) >>> 0, fileSize, version)
    await write(this, sendEnd, 'fileWroteDone', 'File write block')
    return { fileId }
  },

  /** Fails with an error, also where a step of it fails with a text. */
  async fileRead(this: BleConnection, ticket: Ticket, fileId: number): Promise<Uint8Array> {
    try {
      const info = await this.getFileInfo(ticket, fileId)
      return await readFile(info, async offset => {
        const length = Math.min(info.length - offset, BLOCK_SIZE)
        const request = () => this.sendReadFileBlock(ticket, fileId, offset, length)
        const block = await exchange(this, TIMEOUT_MULTIPLIER_BULK_FILE, request, 'fileReadBlock')
        check(block)
        return block.bytes
      })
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
      // Whoever asked for it has given up by now.
      if (!connection._needsLock)
        connection.takeTicket(ticket => releaseOrLeave(connection, ticket), true).catch(ignore)
    })
  },
}
