import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** Controllers that tell in option frames what the coach has: each byte is an option, or eight of them. All are on at first. */
export class Options implements Family {
  readonly address = 0x83
  readonly #frames: number[][]

  readonly messages: Message[] = [{ dgn: DGN.OPTION_STATUS, every: 10, onChange: true, data: () => this.#frames }]

  constructor(readonly coach: Coach) {
    this.#frames = coach.circuits('E210').map(({ number }) => [number, 1, 1, 1, 1, 1, 1, 1])
  }

  set(controller: number, byte: number, value: number): void {
    const frame = this.#frames.find(([number]) => number === controller)
    if (!frame || !(byte in frame)) throw new Error(`There are options 1 to 7 of ${this.#frames.map(([n]) => n)}`)
    frame[byte] = value
    this.coach.tell(`option ${controller} ${byte} is ${value}`)
  }
}
