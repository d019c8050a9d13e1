import { fromText } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { inPackets } from './longMessages'
import { NONE } from './units'

const [PARK, DRIVE] = [251, 126]
/** What the engine does, in the high bits of a byte. */
const [OFF, RUNS] = [0x00, 0x10]
const [DRIVER, PASSENGER] = [1, 2]
/** Of the vehicle; its length comes first. */
const NUMBER = '1FDXE4FS8KDC12345'

/** Repeats on the coach's bus what the chassis tells on its own: turn the ignition on, release the park brake, and it drives. */
export class ChassisBridge implements Family {
  readonly address = 0x17
  /** In percent: fuel, particulate filter, exhaust fluid. */
  levels = [68, 12, 81]
  isLocked = true

  readonly messages: Message[] = [
    { dgn: DGN.CHASSIS_BRIDGE_ENGINE_STATUS, every: 1, onChange: true, data: () => [[Number(this.#runs)]] },
    { dgn: DGN.CHASSIS_BRIDGE_STATUS, every: 1, onChange: true, data: () => [this.#vehicle()] },
    {
      dgn: DGN.CHASSIS_BRIDGE_FUEL_STATUS,
      every: 10,
      data: () => [[NONE, NONE, NONE, ...this.levels.map(Math.round)]],
    },
    {
      dgn: DGN.CHASSIS_BRIDGE_DOOR_STATUS,
      every: 5,
      onChange: true,
      data: () => [DRIVER, PASSENGER].map(door => [door, Number(this.isLocked), NONE, 0]),
    },
    { dgn: DGN.PRODUCT_TEXT, every: 30, data: () => inPackets([NUMBER.length, 0, ...fromText(NUMBER)]) },
  ]

  constructor(readonly coach: Coach) {}

  age(hours: number): void {
    if (this.#runs) this.levels[0] = Math.max(0, this.levels[0] - 10 * hours)
  }

  get #runs(): boolean {
    return this.coach.chassis.ignition
  }

  /** Kilometres an hour, engine and park brake, ignition, gear. */
  #vehicle(): number[] {
    const { ignition, parkBrake } = this.coach.chassis
    const drives = ignition && !parkBrake
    const state = (ignition ? RUNS : OFF) | Number(parkBrake)
    return [NONE, NONE, NONE, drives ? 88 : 0, state, Number(ignition), drives ? DRIVE : PARK]
  }
}
