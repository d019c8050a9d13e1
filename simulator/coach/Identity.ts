import { Answers } from './Answers'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family } from './Family'
import { NONE } from './units'

/** The second nibble is the bank of the controller's own, the first one that of a phone. */
const BANK = 0x1f
const WRITE = 0xd1

/** The coach that a controller takes itself for, once an owner has said so: make, model, floor plan, version, year. */
export class Identity implements Family {
  readonly values = new Map([186, 187, 188, 189, 190].map(number => [number, NONE]))
  readonly #answers = new Answers(DGN.VARIABLE_STATUS)
  readonly messages = [this.#answers]

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: ([, controller, number, bank, value, , operation]) => {
      const present = this.values.get(number)
      if (controller !== this.address || bank !== BANK || present === undefined) return
      if (operation === WRITE) this.values.set(number, value)
      this.#answers.give([number, 1, operation === WRITE ? value : present])
    },
  }

  /** The main controller, unless it is another one. */
  constructor(
    readonly coach: Coach,
    readonly address = 0x81,
  ) {}
}
