import { fourBytes, twoBytes } from '../bytes'
import { CAPACITY, PRIORITY } from './Batteries'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fromWholeCelsius } from './units'

/** In half percents: what the cells are still good for. */
const HEALTH = 194

/** The two systems that share the house battery, by their DC instances. */
const systems = [
  { share: 0.6, modules: 3, serialNumber: 2_104_1187 },
  { share: 0.4, modules: 2, serialNumber: 2_104_1203 },
]
type System = (typeof systems)[number]

/** Two Lithionics systems, which are the house battery. A fault is one of the first. */
export class Lithionics implements Family {
  readonly address = 0x47
  /** What has ever gone out of both, in ampere-hours. */
  consumed = 18_400
  #lastFault = 0

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => each(({ share }, i) => this.coach.batteries.flow(i, share)) },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 1, data: () => each((_, i) => this.coach.batteries.state(i)) },
    {
      dgn: DGN.DC_SOURCE_STATUS_3,
      every: 5,
      data: () => each(({ share }, i) => [i, PRIORITY, HEALTH, ...this.#left(share)]),
    },
    {
      dgn: DGN.DC_SOURCE_STATUS_11,
      every: 1,
      data: () => each(({ share }, i) => this.coach.batteries.power(i, share)),
    },
    {
      dgn: DGN.LITHIONICS_PROPRIETARY_STATUS_1,
      every: 5,
      onChange: true,
      data: () =>
        each(({ modules }, i) => [i, modules, ...this.#degrees(), ...this.#code(i, this.coach.batteries.fault)]),
    },
    {
      dgn: DGN.LITHIONICS_PROPRIETARY_STATUS_2,
      every: 10,
      onChange: true,
      data: () => each((_, i) => [i, 0, 0, 0, 0, ...this.#code(i, this.#lastFault)]),
    },
    {
      dgn: DGN.LITHIONICS_PROPRIETARY_STATUS_3,
      every: 10,
      data: () => each(({ share }, i) => [i, ...fourBytes(this.consumed * share)]),
    },
    {
      dgn: DGN.LITHIONICS_PROPRIETARY_STATUS_6,
      every: 30,
      data: () => each(({ serialNumber }, i) => [i, 31, 4, ...fourBytes(serialNumber)]),
    },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
  }

  live(): void {
    const { fault } = this.coach.batteries
    if (fault) this.#lastFault = fault
  }

  age(hours: number): void {
    this.consumed += Math.max(0, this.coach.batteries.amperes) * hours
  }

  /** In ampere-hours. */
  #left(share: number): number[] {
    return twoBytes(this.coach.batteries.charge * CAPACITY * share)
  }

  /** Inside, the highest and the lowest so far. */
  #degrees(): number[] {
    return [this.coach.day.temperature + 6, 47, -4].map(fromWholeCelsius)
  }

  /** Three bytes that the service reads. */
  #code(instance: number, fault: number): number[] {
    return fourBytes(instance === 1 ? fault : 0).slice(0, 3)
  }
}

const each = (dataOf: (system: System, instance: number) => number[]) =>
  systems.map((system, i) => dataOf(system, i + 1))
