import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The proprietary indicators of the coach, by name: what is on, raised or faulty. Ignition and park brake tell themselves. */
export class Indicators implements Family {
  readonly address = 0x84
  readonly #values: Map<string, number>

  readonly messages: Message[] = [
    {
      dgn: DGN.INDICATOR_STATUS,
      every: 5,
      onChange: true,
      data: () => this.coach.circuits('dummyPGN').map(({ number, refName }) => [number, this.get(refName)]),
    },
  ]

  constructor(readonly coach: Coach) {
    this.#values = new Map(coach.circuits('dummyPGN').map(({ refName }) => [refName, 0]))
  }

  get(name: string): number {
    const { chassis } = this.coach
    if (name === 'dmIgnitionStatus') return Number(chassis.ignition)
    if (name === 'dmParkingBrake') return Number(chassis.parkBrake)
    return this.#values.get(name) ?? 0
  }

  set(name: string, value: number): void {
    if (!this.#values.has(name)) throw new Error(`There are the indicators ${[...this.#values.keys()].join(', ')}`)
    this.#values.set(name, value)
    this.coach.tell(`indicator ${name} is ${value}`)
  }
}
