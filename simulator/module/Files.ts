/*
 * Answers phones that read, write and lock the module's files. Blocks of a write gather in a
 * buffer beside the stored files, and a closing message has to match them in length and checksum
 * before the new version replaces the old. Until then readers get the old file. Some files can be
 * written only by the phone that holds their type of lock.
 */
import crc32 from 'crc-32'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { fourBytes, fromText, readU32, toText, twoBytes } from '../bytes'
import type { Handler } from './Processor'
import type { Session } from './Session'
import { storedFiles } from './storedFiles'

const {
  MESSAGE_IO_ENDPOINT_STM: STM,
  BULK_FILE_BLOCK_SIZE: BLOCK,
  STATUS_OK: OK,
  ERROR_FILE_DOES_NOT_EXIST: MISSING,
  WRITE_LOCK_TYPE,
  MESSAGE_IO_STM_WRITE_LOCK_STATUS_UNLOCKED: UNLOCKED,
  MESSAGE_IO_STM_WRITE_LOCK_STATUS_LOCKED: LOCKED,
  MESSAGE_IO_STM_WRITE_LOCK_STATUS_LOCK_GRANTED: GRANTED,
} = BleConstants

/**
 * Statuses of a refused write: the phone may not write this file now, or the bytes do not fit.
 */
const [NOT_LOCKED, DAMAGED] = [2, 3]

/** The locks that files want; any other file may be written without one. */
const locks: Record<number, number> = {
  [BleConstants.BULK_FILE_ID_CONFIG]: WRITE_LOCK_TYPE.CONFIG.id,
  [BleConstants.BULK_FILE_ID_FILTER]: WRITE_LOCK_TYPE.CONFIG.id,
  [BleConstants.BULK_FILE_ID_PUSH_NOTIFICATIONS]: WRITE_LOCK_TYPE.PUSH_NOTIFICATIONS.id,
  [BleConstants.BULK_FILE_ID_PUSH_NOTIFICATIONS_JSON]: WRITE_LOCK_TYPE.PUSH_NOTIFICATIONS.id,
}

export interface File {
  version: string
  bytes: Uint8Array
  /** Its checksum is wrong, as after a loss of power. */
  isDamaged?: boolean
}

/** The module's files, which one phone at a time may write. */
export class Files {
  /** By their ids. */
  readonly stored = new Map<number, File>()
  /** Who writes; a holder without a phone stands for one that is not here. */
  lock: { type: number; holder: Session | undefined } | undefined
  /**
   * Bytes of unfinished writes by file id: one buffer for each file, whichever phone sends the
   * blocks.
   */
  #incoming = new Map<number, number[]>()

  constructor(
    readonly phones: () => Iterable<Session>,
    readonly changed: (id: number, file: File) => void,
  ) {}

  readonly handlers: Record<number, Handler> = {
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION]: (phone, [id]) => {
      const file = this.stored.get(id)
      const answer = file ? [OK, ...fromText(file.version)] : [MISSING]
      reply(phone, BleConstants.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION_REPLY, id, answer)
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_GET_INFO]: (phone, [id]) => {
      const file = this.stored.get(id)
      const answer = file ? [OK, ...fourBytes(file.bytes.length), ...fourBytes(checksumOf(file))] : [MISSING]
      reply(phone, BleConstants.MESSAGE_IO_TYPE_STM_FILE_GET_INFO_REPLY, id, answer)
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_READ]: (phone, content) => {
      const file = this.stored.get(content[0])
      // The offset follows the id. subarray stops at the end of the file, so a start at or past it
      // gives OK with no bytes.
      const start = readU32(content, 1)
      const answer = file ? [OK, ...file.bytes.subarray(start, start + BLOCK)] : [MISSING]
      reply(phone, BleConstants.MESSAGE_IO_TYPE_STM_FILE_READ_REPLY, content[0], answer)
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE]: (phone, content) => {
      const status = this.#takeBlock(phone, content[0], readU32(content, 1), content.subarray(5))
      reply(phone, BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_ACK, content[0], [status])
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE]: (phone, content) => {
      const [length, crc] = [readU32(content, 1), readU32(content, 5)]
      const status = this.#finish(phone, content[0], length, crc, toText(content.subarray(9)))
      reply(phone, BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE_ACK, content[0], [status])
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK]: (phone, [type]) => {
      if (!this.lock) this.takeLock(type, phone)
      // A holder that asks again gets GRANTED once more. If it asks for another type, the answer
      // is LOCKED with the type it already holds.
      const isHolder = this.lock?.holder === phone && this.lock.type === type
      const answer = [this.lock?.type ?? type, isHolder ? GRANTED : LOCKED]
      phone.send(STM, [...twoBytes(BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK_REPLY), ...answer])
    },
    [BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK]: (phone, [type]) => {
      if (this.lock?.holder === phone && this.lock.type === type) this.releaseLock()
    },
  }

  /** Has another configuration, as from a phone that is gone by now. */
  keepConfiguration(configuration: Parameters<typeof storedFiles>[0]): void {
    // This bypasses the changed callback, so a filter among these files works only after
    // Module.useStoredFilter.
    for (const [id, file] of storedFiles(configuration)) this.stored.set(id, file)
  }

  damage(id: number): void {
    const file = this.stored.get(id)
    // The bytes stay as they are; only checksumOf answers differently, until a finished write
    // stores an entry without the mark.
    if (file) this.stored.set(id, { ...file, isDamaged: true })
  }

  /** Every phone but the holder learns that it has to wait. */
  takeLock(type: number, holder?: Session): void {
    this.lock = { type, holder }
    for (const phone of this.phones()) {
      if (phone === holder) continue
      phone.send(STM, [...twoBytes(BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK_REPLY), type, LOCKED])
    }
  }

  releaseLock(): void {
    if (!this.lock) return
    const { type } = this.lock
    this.lock = undefined
    // Half-sent files go with the lock, so the next holder has to start them at 0.
    this.#incoming.clear()
    for (const phone of this.phones()) {
      phone.send(STM, [...twoBytes(BleConstants.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK_REPLY), type, UNLOCKED])
    }
  }

  #takeBlock(phone: Session, id: number, start: number, bytes: Uint8Array): number {
    if (!this.#mayWrite(phone, id)) return NOT_LOCKED
    const received = start === 0 ? [] : this.#incoming.get(id)
    // A block must start where the last one ended: after 400 bytes only 400 is taken, or 0 to
    // begin anew. Without a buffer the length is undefined, which equals no start. A refused block
    // leaves the buffer as it was.
    if (received?.length !== start) return DAMAGED
    received.push(...bytes)
    this.#incoming.set(id, received)
    return OK
  }

  #finish(phone: Session, id: number, length: number, crc: number, version: string): number {
    if (!this.#mayWrite(phone, id)) return NOT_LOCKED
    const bytes = Uint8Array.from(this.#incoming.get(id) ?? [])
    // Dropped before the checks, so after DAMAGED the phone has to send the whole file again.
    this.#incoming.delete(id)
    if (bytes.length !== length || checksum(bytes) !== crc) return DAMAGED
    const file = { version, bytes }
    this.stored.set(id, file)
    this.changed(id, file)
    return OK
  }

  #mayWrite(phone: Session, id: number): boolean {
    const wanted = locks[id]
    // A file that wants no lock may be written while nobody has one, or by the holder of a lock of
    // whatever type.
    return wanted ? this.lock?.holder === phone && this.lock.type === wanted : !this.lock || this.lock.holder === phone
  }
}

function reply(phone: Session, type: number, id: number, answer: number[]): void {
  phone.send(STM, [...twoBytes(type), id, ...answer])
}

/**
 * A damaged file reports its checksum plus one; the shift wraps 0xffffffff + 1 to 0, which still
 * fits four bytes.
 */
export const checksumOf = ({ bytes, isDamaged }: File): number => (checksum(bytes) + Number(isDamaged ?? false)) >>> 0
/**
 * crc32.buf gives a signed number, which the shift makes unsigned: -1 becomes 4294967295.
 */
const checksum = (bytes: Uint8Array): number => crc32.buf(bytes) >>> 0
