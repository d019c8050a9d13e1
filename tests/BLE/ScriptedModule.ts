import { randomBytes } from 'node:crypto'
import type { MemoryBle } from '../../platform/memoryBle'
import { exchangeKeys, type Keystream } from '../../simulator/module/keystream'
import { bytes, hex } from '../bytes'

const NOTIFIES = '6E400006-B5A3-F393-E0A9-E50E24DCCA9E'
const TAKES = '6E400007-B5A3-F393-E0A9-E50E24DCCA9E'
const SERVICE = '6E400001-B5A3-F393-E0A9-E50E24DCCA9E'

/** A message as the module sees it: the processor that it is for, and its bytes. */
type Taker = (dest: number, message: Buffer) => void

/** An encrypted module at the other end of a test's Bluetooth. It shares no cryptography and no framing with the panel. */
export class ScriptedModule {
  /** Every message that arrived whole, as "02: 03 20 DB ...". */
  received: string[] = []
  /** What it does with a message. Nothing, unless a test says so. */
  takes: Taker = () => {}
  /** What it says to the first request instead of its salt, or to the confirmation word. */
  refusal: { at: 'request' | 'confirmation'; text: string } | undefined
  #request: Buffer = Buffer.alloc(0)
  #decrypt: Keystream | undefined
  #encrypt: Keystream = packet => Buffer.from(packet)
  #confirmed = false
  #message: { dest: number; length: number; bytes: Buffer } | undefined

  constructor(
    readonly ble: MemoryBle,
    readonly pin = '123456',
  ) {
    ble.services = [{ uuid: SERVICE, characteristics: [{ uuid: NOTIFIES }, { uuid: TAKES }] }]
    ble.written = (characteristic, bytes) => {
      // The phone gets the confirmation of its write before the answer.
      const take = () => this.#take(Buffer.from(bytes))
      if (characteristic === TAKES) queueMicrotask(() => queueMicrotask(take))
    }
  }

  /** Answers messages, each given as "02: 01 00 05 01", from the processor that they were for; no others. */
  answer(answers: Record<string, string | string[]>): void {
    this.takes = (dest, message) => {
      for (const text of [answers[`${hex([dest])}: ${hex(message)}`] ?? []].flat()) this.send(dest, bytes(text))
    }
  }

  /** Sends a message of one of its processors. */
  send(source: number, message: ArrayLike<number>): void {
    for (const packet of this.packets(source, message)) this.notify(packet)
  }

  /** A message in encrypted packets. Each must be made in the order in which it is sent. */
  packets(source: number, message: ArrayLike<number>): Buffer[] {
    const { length } = message
    const header = Buffer.from([0x58, 0x3a, source, 0x10, length & 0xff, length >> 8])
    const frame = Buffer.concat([header, Buffer.from(Array.from(message))])
    const padded = Buffer.concat([frame, Buffer.alloc((20 - (frame.length % 20)) % 20)])
    return Array.from({ length: padded.length / 20 }, (_, i) => this.#encrypt(padded.subarray(20 * i, 20 * i + 20)))
  }

  notify(packet: Uint8Array): void {
    this.ble.notify(NOTIFIES, packet)
  }

  #take(packet: Buffer): void {
    if (packet.toString('latin1', 0, 8) === 'AUTH_REQ') {
      this.#request = packet
      this.#decrypt = undefined
    } else if (!this.#decrypt) {
      this.#greet(Buffer.concat([this.#request, packet]).subarray(8))
    } else if (!this.#confirmed) {
      this.#confirm(this.#decrypt(packet))
    } else {
      this.#collect(this.#decrypt(packet))
    }
  }

  #greet(phoneKey: Buffer): void {
    if (this.refusal?.at === 'request') {
      this.#say(this.refusal.text)
      return
    }
    const { answer, receive, send } = exchangeKeys(phoneKey, this.pin)
    this.#decrypt = receive
    this.#encrypt = send
    this.#confirmed = false
    const salt = Buffer.concat([Buffer.from('SALT'), answer])
    for (const at of [0, 20, 40]) this.notify(salt.subarray(at, at + 20))
  }

  #confirm(packet: Buffer): void {
    const word = packet.toString('latin1', 0, 12)
    if (this.refusal?.at === 'confirmation' || word !== 'AUTH_CONFIRM') {
      this.#say(this.refusal?.text ?? 'AUTH_FAIL04:59')
      return
    }
    this.#confirmed = true
    this.notify(this.#encrypt(Buffer.concat([Buffer.from(word), randomBytes(8)])))
  }

  #collect(packet: Buffer): void {
    if (this.#message) {
      this.#message.bytes = Buffer.concat([this.#message.bytes, packet])
    } else {
      if (packet[0] !== 0x58 || packet[1] !== 0x3a) throw new Error('The module lost track of the stream')
      this.#message = { dest: packet[3], length: packet.readUInt16LE(4), bytes: packet.subarray(6) }
    }
    const { dest, length, bytes } = this.#message
    if (bytes.length < length) return
    this.#message = undefined
    const message = bytes.subarray(0, length)
    this.received.push(`${hex([dest])}: ${hex(message)}`)
    this.takes(dest, message)
  }

  /** In the clear. */
  #say(text: string): void {
    this.notify(Buffer.from(text.padEnd(20, '\0')))
  }
}
