import { fourBytes, fromAmperes, fromVolts } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** In ampere-hours. */
const CAPACITY = 400
/** What always runs, in amperes: controllers, detectors, the refrigerator's fan. */
const ALWAYS = 4

interface Bank {
  volts: number
  /** Out of the battery; less than 0 while it is charged. */
  amperes: number
}

/** The house battery, which the coach drains and the charger fills, and the one of the chassis. */
export class Batteries implements Family {
  readonly address = 0x45
  readonly controller = { type: 33, instance: 6 }
  /** Of the house battery, from 0 to 1. */
  charge = 0.9
  /** Amperes that the sun or the engine give to it. A family with panels or an alternator sets its own. */
  readonly sources = { sun: 0, engine: 0 }

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 0.5, data: () => [this, this.chassis].map(sourceStatus) },
    { dgn: DGN.DC_POWER_STATUS, every: 1, data: () => [this, this.chassis].map(powerStatus) },
  ]

  constructor(readonly coach: Coach) {}

  /** What the coach takes, in amperes. */
  get loads(): number {
    const lamps = this.coach.lights.all.reduce((sum, { output }) => sum + output.level / 100, 0)
    return ALWAYS + lamps + this.coach.acPower.inverting
  }

  /** What goes out of the house battery; less than 0 while it is charged. */
  get amperes(): number {
    return this.loads - this.coach.acPower.charging - this.sources.sun - this.sources.engine
  }

  get volts(): number {
    // The last of its charge goes fast.
    const rest = 11.8 + this.charge - 60 * Math.max(0, 0.05 - this.charge)
    return this.coach.acPower.chargeVolts ?? rest - this.amperes / 200
  }

  /** Until the house battery is empty, or full while it is charged. */
  get hoursLeft(): number {
    const left = this.amperes > 0 ? this.charge : 1 - this.charge
    return (left * CAPACITY) / Math.abs(this.amperes)
  }

  get chassis(): Bank {
    return this.coach.chassis.ignition ? { volts: 14.1, amperes: -10 } : { volts: 12.7, amperes: 0 }
  }

  age(hours: number): void {
    this.charge = Math.max(0, Math.min(1, this.charge - (this.amperes * hours) / CAPACITY))
  }
}

/** Instance, priority, volts and milliamperes. */
const sourceStatus = ({ volts, amperes }: Bank, i: number) => [
  i + 1,
  120,
  ...fromVolts(volts),
  ...fourBytes(amperes * 1000 + 2_000_000_000),
]

/** Instance, volts and amperes. */
const powerStatus = ({ volts, amperes }: Bank, i: number) => [i + 1, 0xff, ...fromVolts(volts), ...fromAmperes(amperes)]
