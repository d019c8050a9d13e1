import { twoBytes } from '../bytes'
import { CAPACITY, PRIORITY } from './Batteries'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

/** How this message begins when it is about the battery of a shunt. */
const SETTINGS = [0x50, 0x47, 0x06]
/** Volts, then the kind of the battery. */
const TWELVE_VOLTS = 1
const [LITHIUM, LEAD] = [3, 2]

/** A shunt of Go Power!, which measures a part of the house battery. */
abstract class GoPowerShunt implements Family {
  abstract readonly address: number
  abstract readonly instance: number
  abstract readonly kind: number
  /** Its part of the battery. */
  abstract readonly share: number

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => [this.coach.batteries.flow(this.instance, this.share)] },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => [this.coach.batteries.state(this.instance)] },
    {
      dgn: DGN.DC_SOURCE_STATUS_6,
      every: 5,
      onChange: true,
      data: () => [[this.instance, PRIORITY, ...this.#flags()]],
    },
    {
      dgn: DGN.DC_SOURCE_CONFIGURATION_STATUS_1,
      every: 30,
      data: () => [[this.instance, PRIORITY, NONE, NONE, NONE, ...twoBytes(CAPACITY * this.share)]],
    },
    {
      dgn: DGN.PROPRIETARY_STATUS,
      every: 10,
      data: () => [[...SETTINGS, 0, 0, 0, 0, (TWELVE_VOLTS << 4) | this.kind]],
    },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
  }

  /** Two bits for each of twelve limits. The first shunt tells the one of the number 1 to 12. */
  #flags(): number[] {
    const { fault } = this.coach.batteries
    const flag = this.instance === 1 && fault > 0 ? fault - 1 : undefined
    return [0, 1, 2].map(byte => (flag !== undefined && flag >> 2 === byte ? 1 << (2 * (flag & 3)) : 0))
  }
}

export class FirstShunt extends GoPowerShunt {
  readonly address = 0x45
  readonly instance = 1
  readonly kind = LITHIUM
  readonly share = 0.75
}

export class SecondShunt extends GoPowerShunt {
  readonly address = 0xaf
  readonly instance = 2
  readonly kind = LEAD
  readonly share = 0.25
}
