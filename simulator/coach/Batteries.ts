import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fromAmperes, fromCelsius, fromExactAmperes, fromVolts, NONE } from './units'

/** In ampere-hours. */
export const CAPACITY = 400
/** Of the devices that measure a battery, the one to believe. */
export const PRIORITY = 120
/** What always runs, in amperes: controllers, detectors, the refrigerator's fan. */
const ALWAYS = 4

interface Bank {
  volts: number
  /** Out of the battery; less than 0 while it is charged. */
  amperes: number
}

/** The house battery, which the coach drains and the charger fills, and the one of the chassis. */
export class Batteries implements Family {
  readonly address = 0x43
  readonly controller = { type: 33, instance: 6 }
  /** Of the house battery, from 0 to 1. */
  charge = 0.9
  /** In amperes: what panels on the roof give to it at noon. */
  panels = 0
  /** Amperes that the sun or the engine give to it now. A family with an alternator sets its own. */
  readonly sources = { sun: 0, engine: 0 }
  /** A family measures the house battery by itself. Then no battery speaks of DC sources here. */
  isMeasured = false
  /** The alternator has a regulator. Panels take the chargers of inverters for it, so these keep quiet. */
  hasRegulator = false
  /** The number of a fault of the device that measures or charges it, as its make counts them; 0 while it is well. */
  fault = 0

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 0.5, data: () => this.#sources() },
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

  /** DC_SOURCE_STATUS_1 of a device that measures the house battery, or such a share of it: volts and amperes. */
  flow(instance: number, share = 1): number[] {
    return [instance, PRIORITY, ...fromVolts(this.volts), ...fromExactAmperes(this.amperes * share)]
  }

  /** DC_SOURCE_STATUS_2: temperature, charge, the minutes that are left, and whether it is charged. */
  state(instance: number): number[] {
    const temperature = fromCelsius(this.coach.day.temperature)
    const minutes = twoBytes(Math.min(65_530, this.hoursLeft * 60))
    return [instance, PRIORITY, ...temperature, Math.round(200 * this.charge), ...minutes, Number(this.amperes < 0)]
  }

  /** DC_SOURCE_STATUS_11: it may give and take, and whether it takes; ampere-hours and watts. */
  power(instance: number, share = 1): number[] {
    const watts = Math.abs(this.volts * this.amperes) * share
    return [instance, PRIORITY, this.amperes < 0 ? 0x15 : 0x05, ...twoBytes(CAPACITY * share), ...twoBytes(watts)]
  }

  get chassis(): Bank {
    return this.coach.chassis.ignition ? { volts: 14.1, amperes: -10 } : { volts: 12.7, amperes: 0 }
  }

  /** Full, it takes only what the coach uses. */
  live(): void {
    const most = this.panels * this.coach.day.sun
    this.sources.sun = this.charge < 1 ? most : Math.min(most, this.loads)
  }

  age(hours: number): void {
    this.charge = Math.max(0, Math.min(1, this.charge - (this.amperes * hours) / CAPACITY))
  }

  #sources(): number[][] {
    const { volts, amperes } = this.chassis
    return this.isMeasured ? [] : [this.flow(1), [2, PRIORITY, ...fromVolts(volts), ...fromExactAmperes(amperes)]]
  }
}

/** Instance, volts and amperes. */
const powerStatus = ({ volts, amperes }: Bank, i: number) => [i + 1, NONE, ...fromVolts(volts), ...fromAmperes(amperes)]
