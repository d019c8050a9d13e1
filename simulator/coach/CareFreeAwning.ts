/*
 * Commands only set a target; `live` moves the position towards it, and the direction in the
 * status is worked out from the two. While the ignition is on, the awning can come in but not go
 * out.
 */
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

const [STOP, EXTEND, RETRACT] = [0, 1, 2]
/** In half percents per second, as all positions. */
const SPEED = 20
const FULLY_OUT = 200
/** In the highest two bits of byte 4: it may not go out. */
const [FREE, LOCKED] = [0x3f, 0xbf]

/** An awning that tells where it is, and goes where it is sent. */
export class CareFreeAwning implements Family {
  readonly address = 0x9d
  position = 0
  #target = 0
  readonly #instance: number

  readonly messages: Message[] = [
    {
      dgn: DGN.AWNING_STATUS,
      every: 5,
      onChange: true,
      data: () => [[this.#instance, this.#motion, Math.round(this.position), NONE, this.#isLocked ? LOCKED : FREE]],
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.AWNING_COMMAND]: ([instance, motion, , position]) => {
      if (instance !== this.#instance) return
      // A given position wins over the direction; without one, 3 leaves the target as it was.
      const way = motion & 3
      if (position !== NONE) this.#target = position
      else if (way === EXTEND) this.#target = FULLY_OUT
      else if (way === RETRACT) this.#target = 0
      else if (way === STOP) this.#target = this.position
      this.coach.tell(`awning ${instance} goes to ${Math.round(this.#target / 2)}%`)
    },
  }

  constructor(readonly coach: Coach) {
    this.#instance = coach.circuits('awningStatus')[0].number
  }

  get #isLocked(): boolean {
    return this.coach.chassis.ignition
  }

  get #motion(): number {
    // The target is kept, so an awning held at 80 on its way to 200 goes on once the ignition is
    // off.
    if (this.#isLocked && this.#target > this.position) return STOP
    return this.#target > this.position ? EXTEND : this.#target < this.position ? RETRACT : STOP
  }

  live(seconds: number): void {
    const step = SPEED * seconds
    // The limit makes it land exactly on the target: from 190 to 200 in one second it moves 10,
    // not 20.
    if (this.#motion) this.position += Math.max(-step, Math.min(step, this.#target - this.position))
  }
}
