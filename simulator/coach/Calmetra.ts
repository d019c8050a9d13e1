import { twoBytes } from '../bytes'
import { CAPACITY, PRIORITY } from './Batteries'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fromVolts, NONE } from './units'

const INSTANCE = 1
/** In half percents: what the cells are still good for. */
const HEALTH = 194
/** The times that it counts, by their numbers, and one that has no end. */
const [TILL_FULL, SINCE_FULL, IN_CYCLE] = [218, 228, 229]
const NEVER = 0xffff

/** A Calmetra monitor at the house battery. */
export class Calmetra implements Family {
  readonly address = 0x51
  #lowest = Number.POSITIVE_INFINITY
  #highest = 0
  /** In ampere-hours: what goes out until the battery is charged again, and all that ever went. */
  #discharge = 0
  #deepest = 0
  #consumed = 9600
  #cycles = 80
  /** In hours. */
  #sinceFull = 0
  #inCycle = 0
  #turn = 0

  readonly messages: Message[] = [
    // Unlike others it counts the current into the battery.
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => [this.coach.batteries.flow(INSTANCE, -1)] },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => [this.coach.batteries.state(INSTANCE)] },
    { dgn: DGN.DC_SOURCE_STATUS_3, every: 5, data: () => [this.#capacity()] },
    {
      dgn: DGN.DC_SOURCE_STATUS_12,
      every: 10,
      data: () => [about([this.#cycles, this.#deepest, this.#consumed / this.#cycles].flatMap(twoBytes))],
    },
    { dgn: DGN.DC_SOURCE_STATUS_13, every: 10, data: () => [about([this.#lowest, this.#highest].flatMap(fromVolts))] },
    {
      dgn: DGN.DC_SOURCE_CONFIGURATION_STATUS_1,
      every: 30,
      data: () => [about([NONE, NONE, NONE, ...twoBytes(CAPACITY)])],
    },
    // A module passes on only one of them a second, whatever it counts.
    { dgn: DGN.CALMETRA_PROPRIETARY_B_STATUS, every: 2, data: () => [this.#nextTime()] },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
  }

  live(): void {
    const { volts } = this.coach.batteries
    this.#lowest = Math.min(this.#lowest, volts)
    this.#highest = Math.max(this.#highest, volts)
  }

  age(hours: number): void {
    const { amperes, charge } = this.coach.batteries
    this.#sinceFull = charge < 1 ? this.#sinceFull + hours : 0
    this.#inCycle += hours
    if (amperes > 0) {
      this.#discharge += amperes * hours
      this.#consumed += amperes * hours
      this.#deepest = Math.max(this.#deepest, this.#discharge)
    } else if (this.#discharge > 0) {
      this.#cycles++
      this.#discharge = 0
      this.#inCycle = 0
    }
  }

  #capacity(): number[] {
    const { charge } = this.coach.batteries
    return about([HEALTH, ...twoBytes(CAPACITY * charge), Math.round(200 * charge)])
  }

  #nextTime(): number[] {
    const { amperes, hoursLeft } = this.coach.batteries
    const times = [
      [TILL_FULL, amperes < 0 ? hoursLeft : undefined],
      [SINCE_FULL, this.#sinceFull],
      [IN_CYCLE, this.#inCycle],
    ] as const
    const [number, hours] = times[this.#turn++ % times.length]
    return [INSTANCE, number, NONE, NONE, ...twoBytes(hours === undefined ? NEVER : Math.min(65_530, 60 * hours))]
  }
}

const about = (said: number[]) => [INSTANCE, PRIORITY, ...said]
