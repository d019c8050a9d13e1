import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The second nibble is the bank of the controller's own, the first one that of a phone. */
const BANK = 0x1f
const WRITE = 0xd1
const NONE = 0xff

/** The coach that the main controller takes itself for, once an owner has said so: make, model, floor plan, version, year. */
export class Identity implements Family {
  readonly address = 0x81
  readonly values = new Map([186, 187, 188, 189, 190].map(number => [number, NONE]))
  readonly #asked = new Set<number>()

  readonly messages: Message[] = [{ dgn: DGN.VARIABLE_STATUS, every: 0.1, data: () => this.#answers() }]

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: ([, controller, number, bank, value, , operation]) => {
      if (controller !== this.address || bank !== BANK || !this.values.has(number)) return
      if (operation === WRITE) this.values.set(number, value)
      this.#asked.add(number)
    },
  }

  constructor(readonly coach: Coach) {}

  #answers(): number[][] {
    const answers = [...this.#asked].map(number => [number, 1, this.values.get(number) ?? NONE])
    this.#asked.clear()
    return answers
  }
}
