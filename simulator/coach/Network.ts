import type { Tell } from '../Tell'

/** The coach's own network, on which the module hands texts to devices. */
export class Network {
  /** The boxes that send infrared codes, by their addresses; the module knows five at most. */
  readonly irGateways: string[] = []
  readonly #hosts = new Map<string, (text: string) => void>()
  readonly #listeners: ((report: object) => void)[] = []

  constructor(readonly tell: Tell) {}

  /** Puts a device there, which takes what is sent to its address. */
  join(address: string, take: (text: string) => void): void {
    this.#hosts.set(address, take)
  }

  send(address: string, text: string): void {
    const take = this.#hosts.get(address)
    if (take) take(text)
    else this.tell(`to ${address}: ${text.trim()}`)
  }

  /** Hands what devices report to everybody who listens. */
  report(report: object): void {
    for (const listener of this.#listeners) listener(report)
  }

  hear(listener: (report: object) => void): void {
    this.#listeners.push(listener)
  }
}
