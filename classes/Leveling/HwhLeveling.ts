import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { Leveling } from './Leveling'
import type { LevelingRecord } from './LevelingSystem'

export const OPERATORS_MANUAL =
  "Understand operator's manual before using this leveling system. Block frame and tires securely before removing tires or crawling under vehicle."

/** The sides of the grid and their bit in a sensor status. */
const sides = [
  [0, 1, 2],
  [1, 0, 0],
  [1, 2, 4],
  [2, 1, 6],
]

/** A leveling system that also tells to which side the coach leans. It hears of the park brake from the coach. */
export class HwhLeveling extends Leveling {
  override readonly lightsJacks = false

  constructor(record: LevelingRecord) {
    super(record, OPERATORS_MANUAL)
  }

  override LEVELING_CONTROL_STATUS(data: CanData): void {
    this.readProcess(data[0])
    this.setAdditionalStatusState('excessiveSlope', (data[2] & 0x05) === 4)
    this.setAdditionalStatusState('travelMode', bits(data[1], 7, 1) === 1)
  }

  LEVELING_SENSOR_STATUS([leaning]: CanData): void {
    for (const [row, column, bit] of sides) this.setStatusGridState(row, column, bits(leaning, bit, 1) === 1)
  }

  setParkBreak(isSet: boolean): void {
    this.setAdditionalStatusState('engageParkBreak', isSet)
  }
}
