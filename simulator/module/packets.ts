import { BleConstants } from '../../classes/BLE/BleConstants'

const { BLE_MESSAGE_LENGTH: PACKET } = BleConstants

/** What arrives in several packets, one thing after another. */
export class Incoming {
  #bytes: number[] = []
  #length = 0
  #arrived: ((bytes: number[]) => void) | undefined

  get isArriving(): boolean {
    return this.#arrived !== undefined
  }

  /** Something of so many bytes begins to arrive. The last packet may hold more of them. */
  expect(length: number, arrived: (bytes: number[]) => void): void {
    this.#bytes = []
    this.#length = length
    this.#arrived = arrived
  }

  take(packet: Uint8Array): void {
    this.#bytes.push(...packet)
    if (this.#bytes.length < this.#length) return
    const arrived = this.#arrived
    this.#arrived = undefined
    arrived?.(this.#bytes)
  }
}

export function* cut(bytes: number[]): Iterable<number[]> {
  for (let at = 0; at < bytes.length; at += PACKET) yield bytes.slice(at, at + PACKET)
}
