import type { CanRxFrame, CanTxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { ConnectionBasedAction } from '../ReadAndWrite/ConnectionBasedAction'
import { frameBytes } from '../ReadAndWrite/frameBytes'
import { logSentFrame } from '../ReadAndWrite/frameLog'
import { writeLockReported } from '../ReadAndWrite/ModuleLink'
import { sixDigits } from '../ReadAndWrite/sixDigits'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import type { BleConnection } from './BleConnection'
import { BleConstants, type WriteLockType, writeLockTypeFromName } from './BleConstants'
import { defineFlags, type Flags, type FlagsOf, filterFileVersionSupported } from './featureFlags'
import { packetsOf } from './packets'

const {
  uartTxCharacteristic: TX,
  MESSAGE_IO_REMOTE_ID_BYTE: ID,
  MESSAGE_IO_DELIMITER_BYTE: DELIMITER,
  MESSAGE_IO_ENDPOINT_PHONE_LOCAL: PHONE,
} = BleConstants

const flags = {
  filterFileVersionSupported,
  /** The module has one, but the plain link cannot ask for it. */
  isHwVersionSupported: () => false,
  isSourceAddressSupported: ({ _bleVersion }) => _bleVersion >= 2.07,
  isAvSupported: ({ _bleVersion, _stmVersion }) => _bleVersion >= 1.0 && _stmVersion >= 0.13,
  isRegisterGuidSupported: ({ _stmVersion }) => _stmVersion >= 0.3,
  isFilterCanMasksSupported: ({ _stmVersion }) => _stmVersion >= 0.42,
  isGpsSupported: () => false,
  isBleBroadcastSupported: () => false,
  isAuthenticationLoggingSupported: () => false,
  isGetCurrentStateByDgnSupported: () => false,
} satisfies Flags

class PlainState {
  /** The message that is arriving: who sent it, its bytes, and how many of them are missing. */
  messageSource = 0
  messageBytes = new Uint8Array()
  messageBytesLeftToReceive = 0
  /** What this phone last asked to lock. */
  _askedLockType: WriteLockType | null = null
}

/** A record of a CAN frame: "RX:", the data page, two bytes of the DGN, the source address, the data and ";". */
function canRxFrames(link: BleConnection, record: Uint8Array): CanRxFrame[] {
  const [page, high, low, SA] = record.subarray(3)
  const dgn = ((high << 8) | low).toString(16).toUpperCase().padStart(4, '0')
  const data = record.subarray(link.isSourceAddressSupported ? 7 : 6)
  return [
    {
      DGN: `${page}${dgn}`,
      ...(link.isSourceAddressSupported && { SA }),
      data: Array.from({ length: BleConstants.CAN_MESSAGE_LENGTH }, (_, byte) => data[byte]),
    },
  ]
}

/** A report without a lock type comes from a module that knows only one. */
function lockTypeOf(name: string | undefined): WriteLockType | null {
  return name === undefined ? BleConstants.WRITE_LOCK_TYPE.CONFIG : writeLockTypeFromName(name)
}

/** What the module says in words. `argument` is what follows the word, if anything does. */
const words: Record<string, (link: BleConnection, argument: string, bytes: Uint8Array) => void> = {
  RX: (link, _, bytes) => link._emitEvent('canRx', canRxFrames(link, bytes)),
  PIN_AUTH_PASS: link => link._emitEvent('pinAuthPass'),
  PIN_AUTH_FAIL: link => link._emitEvent('pinAuthFail'),
  /** Answers both who asks for the PIN and who sets it. */
  PIN(link, pin) {
    link._emitEvent('pin', pin)
    link._emitEvent('pinChanged', pin)
  },
  BLE(link, version) {
    link._bleVersion = Number.parseFloat(version)
    link._emitEvent('bleVersion', version)
  },
  STM(link, version) {
    link._stmVersion = Number.parseFloat(version)
    link._emitEvent('stmVersion', version)
  },
  CURRENT_STATE_DONE: link => link._emitEvent('getCurrentStateDone'),
  DEVICE_LIST_START: link => link._emitEvent('getGlobalCacheDeviceListStart'),
  DEV: (link, address) => link._emitEvent('globalCacheDevice', address),
  DEVICE_LIST_END: link => link._emitEvent('getGlobalCacheDeviceListEnd'),
  ADD: (link, address) => link._emitEvent('addGlobalCacheDevice', address),
  DIS: (link, address) => link._emitEvent('rmGlobalCacheDevice', address),
  /** Says no type: it is the one that was asked for. */
  WRITE_LOCK_GRANTED: link => writeLockReported(link, 'writeLockGranted', link._askedLockType),
  /** That others are locked out is nothing new to the phone that holds the lock. */
  WRITE_LOCKED(link, name) {
    if (link.writeLockGranted) link.writeLockType = lockTypeOf(name)
    else writeLockReported(link, 'writeLocked', lockTypeOf(name))
  },
  WRITE_UNLOCKED: (link, name) => writeLockReported(link, 'writeUnlocked', lockTypeOf(name)),
}

/** Takes the next part of the message that is arriving. */
function collect(link: BleConnection, bytes: Uint8Array): void {
  const { messageBytes, messageBytesLeftToReceive: left } = link
  if (bytes.length > left) {
    console.log('Too many bytes received for MessageIO, drop packet')
    link.messageBytesLeftToReceive = 0
    return
  }
  messageBytes.set(bytes, messageBytes.length - left)
  link.messageBytesLeftToReceive -= bytes.length
  if (bytes.length === left) link._onMessageIoRx(link.messageSource, messageBytes)
}

function say(link: BleConnection, ticket: Ticket, text: string): Promise<void> {
  return link._send(ticket, [{ characteristic: TX, bytes: Utilities.stringToBytes(text) }])
}

function command(text: string) {
  return function (this: BleConnection, ticket: Ticket): Promise<void> {
    return say(this, ticket, text)
  }
}

const operations = {
  /** The PIN goes out as it was entered. This takes a turn of its own. */
  authenticate(this: BleConnection, pin: string): Promise<void> {
    return this.takeTicket(ticket =>
      new ConnectionBasedAction(this, ticket, ConnectionBasedAction.DEFAULT_TIMEOUT)
        .on('start', () => say(this, ticket, `AUTH_PIN:${pin};`))
        .on('pinAuthPass', ({ resolve }) => resolve())
        .on('pinAuthFail', ({ reject }) => reject('Invalid Pin'))
        .start(),
    )
  },

  sendSetPin(this: BleConnection, ticket: Ticket, pin: string): Promise<void> {
    return say(this, ticket, `SET_PIN:${sixDigits(pin)};`)
  },

  sendGetPin: command('GET_PIN;'),
  sendResetDevice: command('RESET_DEVICE;'),
  sendGetBleVersion: command('GET_BLE_VERSION;'),
  sendGetStmVersion: command('GET_STM_VERSION;'),
  sendGetGlobalCacheDeviceList: command('DEVICE_LIST;'),
  sendGetCurrentState: command('GET_CURRENT_STATE;'),

  sendWriteLock(this: BleConnection, ticket: Ticket, lockType: WriteLockType): Promise<void> {
    this.writeLockType = lockType
    this._askedLockType = lockType
    return say(this, ticket, this.isAvSupported ? `WRITE_LOCK:${lockType.name};` : 'WRITE_LOCK;')
  },

  sendWriteUnlock(this: BleConnection, ticket: Ticket, lockType: WriteLockType): Promise<void> {
    return say(this, ticket, this.isAvSupported ? `WRITE_UNLOCK:${lockType.name};` : 'WRITE_UNLOCK;')
  },

  sendCAN(this: BleConnection, ticket: Ticket, frame: CanTxFrame): Promise<void> {
    logSentFrame(frame)
    const [low, middle, high, ...data] = frameBytes(frame)
    const start = Utilities.stringToBytes('TX:')
    const end = Utilities.stringToBytes(';')
    const bytes = Uint8Array.from([...start, high, middle, low, ...data, ...end])
    return this._send(ticket, [{ characteristic: TX, bytes }])
  },

  _messageIoTx(this: BleConnection, ticket: Ticket, dest: number, message: ArrayLike<number>): Promise<void> {
    const { length } = message
    const header = [ID, DELIMITER, PHONE, DELIMITER, dest, DELIMITER, length >> 8, length, DELIMITER]
    return this._send(ticket, [
      { characteristic: TX, bytes: Uint8Array.from(header) },
      ...packetsOf(TX, Uint8Array.from(message)),
    ])
  },

  /** A notification is the header of a message, a word with what belongs to it, or the next part of a message. */
  _onUartRx(this: BleConnection, bytes: Uint8Array): void {
    const text = Utilities.bytesToString(bytes)
    if (text.startsWith('Z:')) {
      this.messageSource = bytes[BleConstants.MESSAGE_IO_SOURCE_BYTE_INDEX]
      this.messageBytesLeftToReceive = this.readUInt16(bytes, BleConstants.MESSAGE_IO_REMOTE_PAYLOAD_LENGTH_INDEX)
      this.messageBytes = new Uint8Array(this.messageBytesLeftToReceive)
      return
    }
    const [word, argument] = text.replace(/;$/, '').split(':')
    if (Object.hasOwn(words, word)) words[word](this, argument, bytes)
    else if (this.messageBytesLeftToReceive > 0) collect(this, bytes)
    else console.log(`Unknown BLE command ${bytes.length}`)
  },
}

export type PlainConnection = typeof operations & PlainState & FlagsOf<typeof flags>

/** The plain link, that of modules with older firmware: words, CAN frames and messages, none of it encrypted. */
export const BleLegacyConnectionMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new PlainState())
    defineFlags(connection, flags)
  },
}
