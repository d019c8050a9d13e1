import type { Coach } from './Coach'
import type { Circuit } from './configuration'
import { DGN } from './DGN'
import type { Family } from './Family'

const kinds = ['slide', 'enhancedSafetySlide', 'awning', 'machine', 'lift']
const ways = { Extend: 'Retract', Ext: 'Ret', Up: 'Down', Raise: 'Lower', TiltFront: 'TiltRear' }
/** In ms: a finger says more often than this that it is there, and a panel takes no longer to hear of the ignition. */
const PATIENCE = 1500

/**
 * Slides, awnings, lifts and machines whose motors hang on outputs of the main controller, which tell what goes on.
 *
 * A motor runs for as long as its output is on, whoever stands in its way. All are in at first, and no awning is tilted.
 */
export class Machinery implements Family {
  readonly address = 0x81
  /** When each output was last told something. */
  readonly #told = new Map<number, number>()
  /** When the ignition was last off. */
  #parkedAt = 0

  readonly commands: Family['commands'] = {
    [DGN.DC_DIMMER_COMMAND_3]: ([number]) => this.#told.set(number, this.coach.bus.now),
  }

  constructor(readonly coach: Coach) {
    const circuits = coach.circuits('dcDim').filter(({ type }) => type && kinds.includes(type))
    for (const forward of circuits) {
      const [way, back] = Object.entries(ways).find(([way]) => forward.refName.endsWith(way)) ?? []
      const backward = circuits.find(({ refName }) => way && refName === forward.refName.slice(0, -way.length) + back)
      if (!backward) continue
      coach.motors.add(forward.name.replace(/ \w+$/, ''), [forward.refName, backward.refName], {
        seconds: 10,
        position: way === 'TiltFront' ? 50 : 0,
        protest: () => this.#protest([forward, backward]),
      })
    }
  }

  /** The lock of the slides, where they have one, is what its last key has made it. */
  live(): void {
    const { bus, chassis, lights } = this.coach
    if (!chassis.ignition) this.#parkedAt = bus.now
    if (!lights.isOn('slideLock') && !lights.isOn('slideUnlock')) return
    for (const name of ['slideLockStatus', 'slideLockIndicator']) lights.find(name).turn(lights.isOn('slideLock'))
  }

  /** What is wrong with its running now. */
  #protest(outputs: Circuit[]): string | undefined {
    const { bus } = this.coach
    if (bus.now - this.#parkedAt > PATIENCE) return 'RUNS WITH THE IGNITION ON'
    const told = Math.max(...outputs.map(({ number }) => this.#told.get(number) ?? 0))
    return bus.now - told > PATIENCE ? 'RUNS WITHOUT A FINGER' : undefined
  }
}
