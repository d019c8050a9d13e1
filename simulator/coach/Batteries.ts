import { u16, u32 } from '../bytes'
import type { AcPower } from './AcPower'
import type { Chassis } from './Chassis'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import type { Lights } from './Lights'

/** In ampere-hours. */
const CAPACITY = 400

interface Bank {
  volts: number
  amperes: number
}

/** The house battery, which lights drain and the charger fills, and the one of the chassis. */
export class Batteries implements Family {
  readonly address = 0x4a
  /** Of the house battery, in ampere-hours. */
  #charge = CAPACITY * 0.9

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 0.5, data: () => this.#banks().map(sourceStatus) },
    { dgn: DGN.DC_POWER_STATUS, every: 1, data: () => this.#banks().map(powerStatus) },
  ]

  constructor(
    readonly lights: Lights,
    readonly chassis: Chassis,
    readonly acPower: AcPower,
  ) {}

  /** Amperes into the house battery. */
  get #current(): number {
    const lamps = this.lights.all.reduce((sum, { output }) => sum + output.level / 100, 0)
    return this.acPower.charging - 4 - lamps
  }

  live(seconds: number): void {
    this.#charge = Math.max(0, Math.min(CAPACITY, this.#charge + (this.#current * seconds) / 3600))
  }

  #banks(): Bank[] {
    const atRest = 11.8 + this.#charge / CAPACITY
    return [
      { volts: atRest + (this.#current > 0 ? 0.8 : 0), amperes: this.#current },
      { volts: this.chassis.ignition ? 14.1 : 12.7, amperes: this.chassis.ignition ? 10 : 0 },
    ]
  }
}

/** Instance, priority, volts and milliamperes. */
const sourceStatus = ({ volts, amperes }: Bank, i: number) => [
  i + 1,
  120,
  ...u16(volts * 20),
  ...u32(amperes * 1000 + 2_000_000_000),
]

/** Instance, volts and amperes. */
const powerStatus = ({ volts, amperes }: Bank, i: number) => [
  i + 1,
  0xff,
  ...u16(volts * 20),
  ...u16((amperes + 1600) * 20),
]
