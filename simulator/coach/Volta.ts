import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** A Volta battery. The inverter of the coach is its own, and may take 30 A from the shore at first. */
export class Volta implements Family {
  readonly address = 0x4e

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => [this.coach.batteries.flow(1)] },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => [this.coach.batteries.state(1)] },
    { dgn: DGN.DC_SOURCE_STATUS_11, every: 1, data: () => [this.coach.batteries.power(1)] },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
    coach.acPower.inverters[0].shoreLimit = 30
  }
}
