import type { Coach } from './Coach'
import type { Family } from './Family'

/** After so many hours it is switched off. */
const LIMIT = 240

/** The automatic start: it has the generator run when that is needed, by what the owner has set. */
export class AutomaticStart implements Family {
  readonly address = 0x81
  /** What it starts. A family with something else than the generator puts it here. */
  starter: { run(isOn: boolean): void }
  #hasStarted = false
  /** For how long the house battery was low, in seconds; and since the start, for how long it was high, in hours. */
  #isLowFor = 0
  #isHighFor = 0
  #runsFor = 0
  #wasOn = false
  #hour = 0

  constructor(readonly coach: Coach) {
    this.starter = coach.generator
  }

  /** Switched on by its variable, or by an output that some coaches have for it. */
  get isOn(): boolean {
    const { lights, variables } = this.coach
    return variables.get('startsByItself') === 1 || lights.all.some(({ type, output }) => type === 'ags' && output.isOn)
  }

  live(seconds: number): void {
    const { batteries, variables } = this.coach
    const isLow = batteries.volts * 20 < variables.get('startVoltage')
    this.#isLowFor = isLow ? this.#isLowFor + seconds : 0
  }

  age(hours: number): void {
    const { batteries, variables } = this.coach
    this.#countDown()
    this.#keepQuiet()
    const isHigh = batteries.volts * 20 >= variables.get('stopVoltage')
    this.#isHighFor = this.#hasStarted && isHigh ? this.#isHighFor + hours : 0
    this.#runsFor = this.#hasStarted ? this.#runsFor + hours : 0

    const mayRun = this.isOn && variables.get('isLoud') !== 0 && this.#runsFor * 60 < variables.get('longestRun')
    const goesOn = this.#hasStarted && this.#runsFor * 3600 < variables.get('shortestRun')
    const runs = mayRun && (goesOn || this.#isNeeded)
    if (runs !== this.#hasStarted) this.starter.run(runs)
    this.#hasStarted = runs
  }

  get #isNeeded(): boolean {
    const { acLoads, acPower, climate, variables } = this.coach
    const isLow = this.#isLowFor >= variables.get('startDelay')
    const isCharged = this.#isHighFor * 3600 >= variables.get('stopDelay')
    const reasons = {
      startsForBattery: this.#hasStarted ? !isCharged : isLow,
      startsForClimate: !acPower.shore && climate.rooms.some(room => climate.needsPower(room)),
      startsForShore: acPower.shore > 0 && acLoads.demand > acPower.shoreCapacity,
    }
    return Object.entries(reasons).some(([name, holds]) => holds && variables.get(name as keyof typeof reasons) === 1)
  }

  #countDown(): void {
    const { day, tell, variables } = this.coach
    const { isOn } = this
    const hour = Math.floor(day.hour)
    if (isOn && !this.#wasOn) variables.set('hoursLeft', LIMIT)
    else if (isOn && hour !== this.#hour) variables.set('hoursLeft', variables.get('hoursLeft') - 1)
    if (isOn && variables.get('hoursLeft') === 0) {
      variables.set('startsByItself', 0)
      tell('the automatic start is off: nobody has switched it on again for days')
    }
    this.#wasOn = isOn
    this.#hour = hour
  }

  #keepQuiet(): void {
    const { day, variables } = this.coach
    const [from, to] = [variables.get('quietFrom') & 0xff, variables.get('quietTo') & 0xff]
    const isNight = from < to ? day.hour >= from && day.hour < to : day.hour >= from || day.hour < to
    const isLoud = Number(!isNight || variables.get('keepsQuiet') !== 1)
    if (isLoud !== variables.get('isLoud')) variables.set('isLoud', isLoud)
  }
}
