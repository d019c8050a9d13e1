import { fourBytes, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

const BATTERIES = 4
/** The variable of the coach that says so. */
export const RELION_COUNT = 235
/** What a message is about. */
const [FAULT, CHARGE, VOLTS, AMPERES] = [0x20, 0x30, 0x31, 0x33]
const OVERHEATED = 0x04

/** Four Relion batteries, which are the house battery. The one with the number of the fault has it. */
export class Relion implements Family {
  readonly address = 0x4b
  #turn = 0

  readonly messages: Message[] = [
    // Of messages about the same, a module passes on only one a second. So they take turns.
    {
      dgn: DGN.RELION_BATTERY_STATUS,
      every: 0.3,
      data: () => [this.#next()],
      failed: ([about, battery]) => [about, battery, 0, 0, 0, 0, 0, 0],
    },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
    coach.variables.set(RELION_COUNT, BATTERIES)
  }

  #next(): number[] {
    const { amperes, charge, fault, volts } = this.coach.batteries
    const turn = this.#turn++
    const battery = 1 + (Math.floor(turn / 4) % BATTERIES)
    const told = [
      [FAULT, 0, 0, battery, battery === fault ? OVERHEATED : 0, 0],
      [CHARGE, battery, Math.round(100 * charge)],
      [VOLTS, battery, ...twoBytes(1000 * volts)],
      // Into the battery
      [AMPERES, battery, ...fourBytes((-1000 * amperes) / BATTERIES)],
    ]
    return told[turn % 4]
  }
}
