import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fromWholeCelsius } from './units'

/** In degrees Celsius: what it gets to while it runs, and in an hour by so many times what is missing. */
const HOT = 88
const PACE = 6

/** What a generator of this make tells beyond the usual: of its engine. */
export class OrvathGenerator implements Family {
  readonly address = 0x40
  /** Of its engine, in degrees Celsius. */
  temperature = 20

  readonly messages: Message[] = [{ dgn: DGN.GENERATOR_STATUS_2, every: 1, data: () => [this.#status()] }]

  constructor(readonly coach: Coach) {}

  age(hours: number): void {
    const { day, generator } = this.coach
    const wanted = generator.isRunning ? HOT : day.temperature
    this.temperature += (wanted - this.temperature) * Math.min(1, PACE * hours)
  }

  /** Nothing wrong, temperature, pressure of the oil, and eighths of a revolution per minute. */
  #status(): number[] {
    const { isRunning } = this.coach.generator
    return [0, fromWholeCelsius(this.temperature), isRunning ? 200 : 0, ...twoBytes(isRunning ? 1800 * 8 : 0)]
  }
}
