import { readU16, u16 } from '../bytes'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The floor plan J of the configuration's coach: "ID", version, make, model, floor plan, none, minor version. */
const identity = [0x49, 0x44, 1, 0, 0, 1, 0xff, 0]

const [WRITE, NO_VALUE] = [0xd1, 0xffff]

/** What the main controller remembers: which coach this is, and its variables. */
export class Variables implements Family {
  readonly address = 0x81

  /** By number. Those here say when the generator starts by itself. */
  readonly values = new Map([
    [1, 0], // enabled
    [3, 24], // hours left
    [4, 1], // 0 while quiet time is in force
    [43, 22], // quiet time from 10 pm
    [44, 7], // to 7 am
    [46, 0], // for the climate
    [47, 1], // for a low voltage
    [49, 11.8 * 20], // which is this one
    [54, 0], // quiet time is kept
  ])
  /** Those that were asked for or written since the last report. */
  #asked = new Set<number>()

  readonly messages: Message[] = [
    { dgn: DGN.COACH_IDENTITY, every: 15, data: () => [identity] },
    { dgn: DGN.VARIABLE_STATUS, every: 0.1, data: () => this.#answers() },
    { dgn: DGN.VARIABLE_STATUS, every: 30, data: () => [...this.values.keys()].map(number => this.#report(number)) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: data => {
      const [, , number, bank, , , operation] = data
      if (bank >> 4 || !this.values.has(number)) return
      const value = readU16(data, 4)
      if (operation === WRITE && value !== NO_VALUE) this.values.set(number, value)
      this.#asked.add(number)
    },
  }

  #answers(): number[][] {
    const answers = [...this.#asked].map(number => this.#report(number))
    this.#asked.clear()
    return answers
  }

  #report(number: number): number[] {
    return [number, 0, ...u16(this.values.get(number) ?? NO_VALUE)]
  }
}
