import type { Timer } from '../../common/timers'
import type { PowerMeans } from './PowerMeans'

/** In ms: after that a state of charge is out of date. */
const LONGEST_SILENCE = 30_000

/** What a device tells of a battery whose state of charge it knows. */
export interface ChargeReadings {
  /** In percent. */
  readonly stateOfCharge: string | number
  /** It hasn't told it lately. */
  readonly voltageReadings: boolean
}

/** A device that knows the state of charge of a battery. */
export abstract class BatteryMonitor {
  readonly #stateOfCharge: Timer

  constructor(protected readonly means: PowerMeans) {
    this.#stateOfCharge = means.timers.create()
  }

  /** It hasn't told the state of charge lately: the pages show the volts of the house battery instead. */
  get voltageReadings(): boolean {
    return !this.#stateOfCharge.running
  }

  /** To be called with every state of charge. */
  protected hearStateOfCharge(): void {
    this.means.awaitSilence(this.#stateOfCharge, LONGEST_SILENCE, () => {})
  }
}
