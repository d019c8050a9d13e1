import { BleConstants } from '../../classes/BLE/BleConstants'
import { fromText, readU16, toText, twoBytes } from '../bytes'
import { exchangeKeys, type Keystream } from './keystream'
import type { PinGuard } from './PinGuard'
import { cut, Incoming } from './packets'
import type { Session } from './Session'

const {
  BLE_MESSAGE_LENGTH: PACKET,
  MESSAGE_ASCII_TYPE_AUTH_REQ: REQUEST,
  MESSAGE_ASCII_TYPE_AUTH_SALT: SALT,
  MESSAGE_ASCII_TYPE_AUTH_CONFIRM: CONFIRM,
  MESSAGE_IO_LOCAL_ID_BYTE: ID,
  MESSAGE_IO_DELIMITER_BYTE: DELIMITER,
} = BleConstants

/** A packet that starts a message has so many bytes before its content. */
const HEADER = 6

/** The link of a phone over Bluetooth: the PIN handshake, and then messages in encrypted packets. */
export class EncryptedSession implements Session {
  isOpen = false
  /** The first part of the phone's public key, until the rest has come. */
  #keyStart: Uint8Array | undefined
  #streams: { receive: Keystream; send: Keystream } | undefined
  /** The message that is being received. */
  #message = new Incoming()

  constructor(
    /** The phone's. */
    readonly endpoint: number,
    readonly guard: PinGuard,
    readonly notify: (packet: Uint8Array) => void,
    readonly deliver: (destination: number, message: Uint8Array) => void,
    /** Asked for every whole message: whether the module takes it. */
    readonly isHeard: () => boolean,
  ) {}

  /** Takes a packet that the phone wrote. */
  receive(packet: Uint8Array): void {
    if (toText(packet).startsWith(REQUEST)) {
      this.isOpen = false
      this.#streams = undefined
      this.#message = new Incoming()
      this.#keyStart = packet.slice(REQUEST.length)
    } else if (this.#keyStart) {
      const phoneKey = Buffer.concat([this.#keyStart, packet])
      this.#keyStart = undefined
      if (this.isHeard()) this.#answer(phoneKey)
    } else if (this.#streams) {
      const plain = this.#streams.receive(packet)
      if (this.isOpen) this.#assemble(plain)
      else if (this.isHeard()) this.#confirm(plain)
    }
  }

  /** Sends a message of one of the module's processors. */
  send(source: number, message: number[]): void {
    if (!this.isOpen) return
    const bytes = [ID, DELIMITER, source, this.endpoint, ...twoBytes(message.length), ...message]
    for (const packet of cut(bytes)) this.#sendPacket(packet)
  }

  #answer(phoneKey: Uint8Array): void {
    const refusal = this.guard.refusal()
    if (refusal) {
      this.#notifyText(refusal)
      return
    }
    const { answer, ...streams } = exchangeKeys(phoneKey, this.guard.pin)
    this.#streams = streams
    for (const packet of cut([...fromText(SALT), ...answer])) this.notify(Uint8Array.from(packet))
  }

  #confirm(plain: Uint8Array): void {
    if (toText(plain).startsWith(CONFIRM)) {
      this.isOpen = true
      this.#sendPacket(fromText(CONFIRM))
      this.guard.right()
    } else {
      this.#streams = undefined
      this.#notifyText(this.guard.wrong(this.endpoint))
    }
  }

  #assemble(plain: Uint8Array): void {
    if (this.#message.isArriving) {
      this.#message.take(plain)
      return
    }
    const [id, , , destination] = plain
    if (id !== ID) throw new Error('A phone lost step with the encryption')
    const length = readU16(plain, 4)
    this.#message.expect(length, bytes => {
      if (this.isHeard()) this.deliver(destination, Uint8Array.from(bytes.slice(0, length)))
    })
    this.#message.take(plain.subarray(HEADER))
  }

  #sendPacket(bytes: number[]): void {
    if (this.#streams) this.notify(this.#streams.send(filled(bytes)))
  }

  #notifyText(text: string): void {
    this.notify(filled(fromText(text)))
  }
}

function filled(bytes: number[]): Uint8Array {
  const packet = new Uint8Array(PACKET)
  packet.set(bytes)
  return packet
}
