import { u16 } from '../../common/bytes'
import { Utilities } from '../../common/Utilities'
import { ConnectionBasedAction } from '../ReadAndWrite/ConnectionBasedAction'
import type { LockOutTime } from '../ReadAndWrite/LinkEvents'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import type { BleConnection } from './BleConnection'
import { BleConstants } from './BleConstants'
import { defineFlags, type Flags, type FlagsOf, filterFileVersionSupported } from './featureFlags'
import { Keystream, linkKey } from './Keystream'
import { type Packet, packetsOf } from './packets'

const {
  ENCRYPTED_MESSAGE_LENGTH: PACKET,
  secureUartTxCharacteristic: TX,
  MESSAGE_IO_LOCAL_ID_BYTE: ID,
  MESSAGE_IO_DELIMITER_BYTE: DELIMITER,
  MESSAGE_ASCII_TYPE_AUTH_REQ: AUTH_REQ,
  MESSAGE_ASCII_TYPE_AUTH_SALT: SALT,
  MESSAGE_ASCII_TYPE_AUTH_FAIL: AUTH_FAIL,
  MESSAGE_ASCII_TYPE_AUTH_DENY: AUTH_DENY,
  MESSAGE_ASCII_TYPE_AUTH_CONFIRM: AUTH_CONFIRM,
} = BleConstants

/** Bytes before the message in its first packet. */
const HEADER = 6
const SALT_BLOCK = 60

const flags = {
  filterFileVersionSupported,
  isRegisterGuidSupported: () => true,
  isAvSupported: () => true,
  isFilterCanMasksSupported: () => true,
  isGetCurrentStateByDgnSupported: ({ _stmVersion }) => _stmVersion >= 1.06,
  isGpsSupported: ({ _stmVersion }) => _stmVersion >= 1.13,
  isHwVersionSupported: ({ _stmVersion }) => _stmVersion >= 1.15,
  isBleBroadcastSupported: ({ _bleVersion }) => _bleVersion >= 3.0,
  isAuthenticationLoggingSupported: ({ _bleVersion }) => _bleVersion >= 3.08,
  pushNotificationsFileVersionSupported: ({ _stmVersion }) => (_stmVersion >= 2.1 ? 2 : 1),
} satisfies Flags

class EncryptedState {
  /** New for every handshake. */
  _keyPair!: { publicKey: Uint8Array; privateKey: Uint8Array }
  /** Encrypts what goes to the module. Every handshake makes a new one. */
  _txCipher!: Keystream
  /** Decrypts what comes from the module. Every handshake makes a new one. */
  _rxCipher!: Keystream
  _receiveState: keyof typeof receive = 'INITIAL'
  /** As much of the module's answer to the first request as has arrived. */
  _salt: number[] = []
  /** The message that is arriving: who sent it, and its bytes so far. */
  _messageSource = 0
  _messageBytes = new Uint8Array()
  _messageBytesReceived = 0
}

/** What the next packet means, by what has come before it. */
const receive = {
  INITIAL() {},

  GET_SALT_HEADER(link, packet) {
    checkLength(packet)
    if (begins(packet, SALT)) {
      link._salt = []
      link._receiveState = 'GET_SALT_PAYLOAD'
      collectSalt(link, packet)
    } else if (begins(packet, AUTH_FAIL)) {
      refused(link, 'pinAuthFail', lockOutTime(packet, AUTH_FAIL))
    } else if (begins(packet, AUTH_DENY)) {
      refused(link, 'pinAuthDeny', lockOutTime(packet, AUTH_DENY))
    }
  },

  GET_SALT_PAYLOAD(link, packet) {
    checkLength(packet)
    if (link._salt.length < SALT_BLOCK) collectSalt(link, packet)
  },

  VERIFY_STREAM(link, packet) {
    if (begins(packet, AUTH_FAIL)) {
      refused(link, 'pinAuthFail', lockOutTime(packet, AUTH_FAIL))
    } else if (begins(packet, AUTH_DENY)) {
      refused(link, 'pinAuthDeny', lockOutTime(packet, AUTH_DENY))
    } else if (begins(link._rxCipher.apply(packet), AUTH_CONFIRM)) {
      link._receiveState = 'HEADER'
      link._emitEvent('pinAuthPass')
    } else {
      // A wrong PIN is refused in words: something was lost on the way.
      outOfStep(link, 'Invalid Confirmation')
    }
  },

  HEADER(link, packet) {
    if (begins(packet, AUTH_FAIL)) {
      refused(link, 'pinAuthFail', lockOutTime(packet, AUTH_FAIL))
      return
    }
    const bytes = link._rxCipher.apply(packet)
    if (bytes[0] !== ID || bytes[1] !== DELIMITER) {
      outOfStep(link, 'Invalid Header (Unable to re-sync)')
      return
    }
    link._messageSource = bytes[BleConstants.MESSAGE_IO_SOURCE_BYTE_INDEX]
    link._messageBytes = new Uint8Array(u16(bytes, 4))
    link._messageBytesReceived = 0
    collectMessage(link, bytes.subarray(HEADER))
  },

  PAYLOAD(link, packet) {
    collectMessage(link, link._rxCipher.apply(packet))
  },
} satisfies Record<string, (link: BleConnection, packet: Uint8Array) => void>

function begins(packet: Uint8Array, word: string): boolean {
  return Utilities.bytesToString(packet.subarray(0, word.length)) === word
}

/** The "MM:SS" that follows a refusal. */
function lockOutTime(packet: Uint8Array, word: string): LockOutTime {
  const [minutes, seconds] = Utilities.bytesToString(packet.subarray(word.length, word.length + 5)).split(':')
  return { minutes, seconds }
}

function refused(link: BleConnection, event: 'pinAuthFail' | 'pinAuthDeny', time?: LockOutTime): void {
  link._receiveState = 'INITIAL'
  link._emitEvent(event, time)
}

/** What follows cannot be decrypted any more. Another link can. */
function outOfStep(link: BleConnection, error: string): void {
  console.error(error)
  link._receiveState = 'INITIAL'
  link._disconnectAndClose(new Error(error))
}

function checkLength(packet: Uint8Array): void {
  if (packet.length !== PACKET) console.error('Invalid SALT header length')
}

function collectSalt(link: BleConnection, packet: Uint8Array): void {
  link._salt.push(...packet.subarray(0, SALT_BLOCK - link._salt.length))
  if (link._salt.length === SALT_BLOCK) link._emitEvent('pinAuthSalt', Uint8Array.from(link._salt))
}

function collectMessage(link: BleConnection, bytes: Uint8Array): void {
  const missing = link._messageBytes.length - link._messageBytesReceived
  const part = bytes.subarray(0, missing)
  link._messageBytes.set(part, link._messageBytesReceived)
  link._messageBytesReceived += part.length
  if (part.length < missing) {
    link._receiveState = 'PAYLOAD'
  } else {
    link._receiveState = 'HEADER'
    link._onMessageIoRx(link._messageSource, link._messageBytes)
  }
}

/** Asks for the module's public key by sending a new one, in the clear. */
function* authRequest(link: BleConnection): Generator<Packet> {
  link._keyPair = link.sodium.crypto_box_keypair()
  link._receiveState = 'GET_SALT_HEADER'
  yield* packetsOf(TX, Uint8Array.from([...Utilities.stringToBytes(AUTH_REQ), ...link._keyPair.publicKey]))
}

/** Makes the key of the link from what both sides have sent in the clear, and from the PIN that neither has sent. */
function makeCiphers(link: BleConnection, pin: string, salt: Uint8Array): void {
  const sharedSecret = link.sodium.crypto_scalarmult(link._keyPair.privateKey, salt.subarray(4, 36))
  const key = linkKey(pin, sharedSecret)
  link._txCipher = new Keystream(key, salt.subarray(36, 48))
  link._rxCipher = new Keystream(key, salt.subarray(48, 60))
}

/** Proves to the module that both have the same key: a known word, encrypted. The module answers with the same. */
function* streamCheck(link: BleConnection): Generator<Packet> {
  link._receiveState = 'VERIFY_STREAM'
  const filler = link.sodium.randombytes_buf(PACKET - AUTH_CONFIRM.length)
  yield* encrypted(link, Uint8Array.from([...Utilities.stringToBytes(AUTH_CONFIRM), ...filler]))
}

function* message(link: BleConnection, frame: Uint8Array): Generator<Packet> {
  // In the middle of a handshake the module would take it for a part of that.
  if (link._receiveState !== 'HEADER' && link._receiveState !== 'PAYLOAD') throw new Error('Not authenticated')
  yield* encrypted(link, frame)
}

/** Encrypting moves the cipher on, so each packet is encrypted only when it is about to be sent. */
function* encrypted(link: BleConnection, bytes: Uint8Array): Generator<Packet> {
  for (const packet of packetsOf(TX, bytes)) yield { ...packet, bytes: link._txCipher.apply(packet.bytes) }
}

const operations = {
  /** Proves to the module that this phone knows the PIN. It takes a turn of its own. */
  authenticate(this: BleConnection, pin: string): Promise<void> {
    return this.takeTicket(ticket =>
      new ConnectionBasedAction(this, ticket, 5 * ConnectionBasedAction.DEFAULT_TIMEOUT)
        .on('start', () => this._send(ticket, authRequest(this)))
        .on('pinAuthSalt', ({ args: salt }) => {
          makeCiphers(this, pin, salt)
          return this._send(ticket, streamCheck(this))
        })
        .on('pinAuthPass', ({ resolve }) => resolve())
        .on('pinAuthFail', ({ reject }) => reject('Invalid Pin'))
        .on('pinAuthDeny', ({ reject }) => reject('Reject Pin'))
        .start(),
    )
  },

  _messageIoTx(this: BleConnection, ticket: Ticket, dest: number, bytes: ArrayLike<number>): Promise<void> {
    const { length } = bytes
    const frame = new Uint8Array(Math.ceil((HEADER + length) / PACKET) * PACKET)
    const { MESSAGE_IO_ENDPOINT_PHONE_LOCAL: source } = BleConstants
    frame.set([ID, DELIMITER, source, dest, length, length >> 8])
    frame.set(bytes, HEADER)
    return this._send(ticket, message(this, frame))
  },

  _onSecureUartRx(this: BleConnection, packet: Uint8Array): void {
    const take: (link: BleConnection, packet: Uint8Array) => void = receive[this._receiveState]
    take(this, packet)
  },
}

export type EncryptedConnection = typeof operations & EncryptedState & FlagsOf<typeof flags>

/** The encrypted link: the PIN handshake, and messages in encrypted packets of 20 bytes. */
export const BleEncryptedConnectionMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new EncryptedState())
    defineFlags(connection, flags)
  },
}
