import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The packs of its only cluster. */
const packs = [1, 2, 3]
const CLUSTER = 1
/** The variable of the coach that says how many they are. */
export const XANTREX_COUNT = 236
const HIGH_VOLTAGE = 0x01

/** A Xantrex battery of three packs, which is the house battery. The pack with the number of the fault has it. */
export class XantrexBattery implements Family {
  readonly address = 0x4c

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => [this.coach.batteries.flow(CLUSTER)] },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => [this.coach.batteries.state(CLUSTER)] },
    { dgn: DGN.BATTERY_STATUS_1, every: 5, data: () => each(this.coach.batteries.flow(CLUSTER, 1 / packs.length)) },
    { dgn: DGN.BATTERY_STATUS_2, every: 5, data: () => each(this.coach.batteries.state(CLUSTER)) },
    {
      dgn: DGN.BATTERY_STATUS_6,
      every: 5,
      onChange: true,
      data: () => packs.map(pack => [pack, CLUSTER, pack === this.coach.batteries.fault ? HIGH_VOLTAGE : 0, 0, 0]),
    },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
    coach.variables.set(XANTREX_COUNT, packs.length)
  }
}

/** What a DC source says in the messages of packs, which tell their cluster in place of a priority. */
const each = ([, , ...said]: number[]) => packs.map(pack => [pack, CLUSTER, ...said])
