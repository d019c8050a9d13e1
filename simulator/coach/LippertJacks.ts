/*
 * Adds a sensor message to those of the plain leveling jacks, with one fixed row for normal
 * running and another for when it is made to fail.
 */
import type { Coach } from './Coach'
import { DGN } from './DGN'
import { LevelingJacks } from './LevelingJacks'

const WELL = [5, 0, 0, 0, 255, 0, 0, 15]
const DROPOUT = [68, 0, 0, 0, 162, 0, 0, 15]

/** Jacks that tell their faults: "fail LEVELING_SENSOR_STATUS". */
export class LippertJacks extends LevelingJacks {
  constructor(coach: Coach) {
    super(coach)
    this.messages.push({
      dgn: DGN.LEVELING_SENSOR_STATUS,
      every: 2,
      onChange: true,
      data: () => [WELL],
      failed: () => DROPOUT,
    })
  }
}
