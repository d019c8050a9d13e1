import type { BusNode } from '../bus'
import { tellChanges } from '../Tell'
import type { Coach } from './Coach'
import { named } from './named'
import type { Output } from './Output'

interface Options {
  /** From one end to the other. */
  seconds?: number
  /** In percent of its way. */
  position?: number
  /** What is wrong with its running now, if anything. */
  protest?(): string | undefined
}

/** What runs between two ends on two outputs of the main controller: one drives it forward, the other one, or a spring, back. */
export class Motor {
  /** In percent of its way. */
  position: number
  readonly #tell: ReturnType<typeof tellChanges>

  constructor(
    readonly coach: Coach,
    readonly name: string,
    readonly forward: Output,
    readonly backward: Output | undefined,
    readonly options: Options,
  ) {
    this.position = options.position ?? 0
    this.#tell = tellChanges(state => coach.tell(`${name} ${state}`), this.#place)
  }

  get #place(): string {
    return `is at ${Math.round(this.position)}%`
  }

  live(seconds: number): void {
    const { coach, forward, backward, name, position } = this
    const { seconds: whole = 20, protest } = this.options
    const way = Number(forward.isOn) - Number(backward ? backward.isOn : !forward.isOn)
    const isJammed = way !== 0 && coach.faults.isJammed(name)
    if (!isJammed) this.position = Math.max(0, Math.min(100, position + (way * 100 * seconds) / whole))
    const objection = way === 0 ? undefined : protest?.()
    if (forward.isOn && backward?.isOn) this.#tell('IS DRIVEN BOTH WAYS AT ONCE')
    else if (objection) this.#tell(objection)
    else if (isJammed) this.#tell('is jammed')
    else if (this.position !== position) this.#tell('moves')
    else this.#tell(this.#place)
  }
}

/** All such motors of a coach: those of shades, seats, slides, awnings and lifts. Their families add them. */
export class Motors implements BusNode {
  readonly #all: Motor[] = []

  constructor(readonly coach: Coach) {}

  /** Takes the names of its outputs: the one that drives it forward first. */
  add(name: string, [forward, backward]: string[], options: Options = {}): void {
    const { coach } = this
    const back = backward === undefined ? undefined : coach.lights.find(backward)
    this.#all.push(new Motor(coach, name, coach.lights.find(forward), back, options))
  }

  find(name: string): Motor {
    return named('motor', this.#all, name)
  }

  live(seconds: number): void {
    for (const motor of this.#all) motor.live(seconds)
  }
}
