import { fourBytes, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

const HEALTH = 98
/** In tenths: what it may be charged with, and how it may be used. */
const [CHARGE_VOLTS, CHARGE_AMPERES, AMPERES, LEAST_VOLTS] = [146, 1000, 2000, 105]
const [MAY_CHARGE, MAY_DISCHARGE] = [0x80, 0x40]

/** What it says once it has failed: its messages know no other way than 0. */
const failed = () => fourBytes(0).concat(fourBytes(0))

/** A Quenzabar battery. The number of a fault is that of its bit: 1 to 11, and 17 to 27 for the alarms before them. */
export class Quenzabar implements Family {
  readonly address = 0x4a

  readonly messages: Message[] = [
    { dgn: DGN.QUENZABAR_BATTERY_STATUS_1, every: 5, data: () => [limits], failed },
    { dgn: DGN.QUENZABAR_BATTERY_STATUS_2, every: 5, data: () => [this.#charge()], failed },
    { dgn: DGN.QUENZABAR_BATTERY_STATUS_3, every: 1, data: () => [this.#flow()], failed },
    { dgn: DGN.QUENZABAR_BATTERY_STATUS_4, every: 1, onChange: true, data: () => [this.#faults()], failed },
    { dgn: DGN.QUENZABAR_BATTERY_STATUS_5, every: 5, onChange: true, data: () => [[this.#use()]], failed },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
  }

  #charge(): number[] {
    return [...twoBytes(100 * this.coach.batteries.charge), ...twoBytes(HEALTH)]
  }

  /** Volts, amperes into the battery and degrees Celsius. */
  #flow(): number[] {
    const { batteries, day } = this.coach
    return [100 * batteries.volts, -10 * batteries.amperes, 10 * day.temperature].flatMap(twoBytes)
  }

  #faults(): number[] {
    const { fault } = this.coach.batteries
    return fourBytes(fault ? 2 ** fault : 0)
  }

  /** A fault, a full and an empty battery switch it off. */
  #use(): number {
    const { charge, fault } = this.coach.batteries
    return fault ? 0 : (charge < 1 ? MAY_CHARGE : 0) | (charge > 0 ? MAY_DISCHARGE : 0)
  }
}

const limits = [CHARGE_VOLTS, CHARGE_AMPERES, AMPERES, LEAST_VOLTS].flatMap(twoBytes)
