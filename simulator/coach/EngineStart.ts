import type { Coach } from './Coach'
import type { Family } from './Family'

/** What the engine does, as a variable of the main controller tells it. */
const [RESTS, STARTS, RUNS, STOPS] = [1, 2, 3, 4]
/** What follows while it is to run, and while it is not. */
const towardsRunning: Record<number, number> = { [RESTS]: STARTS, [STARTS]: RUNS, [STOPS]: STARTS }
const towardsRest: Record<number, number> = { [STARTS]: STOPS, [RUNS]: STOPS, [STOPS]: RESTS }

/** In seconds: how long it takes to start and to stop. */
const PAUSE = 4
/** In amperes: what its alternator gives to the house battery. */
const ALTERNATOR = 90

/** An automatic start that has the engine of the coach run, in place of a generator, while the park brake is set. */
export class EngineStart implements Family {
  readonly address = 0x94
  readonly #variable: number
  #isNeeded = false
  #state = RESTS
  #left = 0

  constructor(readonly coach: Coach) {
    this.#variable = coach.circuits('agsStatus').find(({ refName }) => refName === 'AesStatus')?.number ?? 0
    coach.automaticStart.starter = this
    coach.variables.set(this.#variable, RESTS)
  }

  run(isOn: boolean): void {
    this.#isNeeded = isOn
  }

  live(seconds: number): void {
    const { batteries, chassis, variables } = this.coach
    const next = (this.#isNeeded && chassis.parkBrake ? towardsRunning : towardsRest)[this.#state]
    this.#left -= seconds
    if (!next || this.#left > 0) return
    this.#state = next
    this.#left = PAUSE
    variables.set(this.#variable, next)
    batteries.sources.engine = next === RUNS ? ALTERNATOR : 0
    if (next === RUNS || next === STOPS) chassis.set('ignition', next === RUNS)
  }
}
