import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** Those that tell by themselves what the coach does. */
const followers: Record<string, (coach: Coach) => number> = {
  dmIgnitionStatus: ({ chassis }) => Number(chassis.ignition),
  dmParkingBrake: ({ chassis }) => Number(chassis.parkBrake),
  dmGenStatusBar: ({ generator }) => Number(generator.isRunning),
  genFaultStatus: ({ generator }) => Number(generator.stage === 'failed'),
  inverterFaultStatus: ({ acPower }) => Number(acPower.inverters.some(({ fault }) => fault)),
  shoreSense,
  kitchenSlideFault: ({ faults }) => Number(faults.isJammed('kitchen slide')),
  awningTiltClosed: ({ motors }) => Number(motors.find('patio awning').position === 0),
  awningTiltLeft: coach => Number(awningTilt(coach) < 0),
  awningTiltRight: coach => Number(awningTilt(coach) > 0),
}

/** Below 0 it hangs to the left, above to the right. */
function awningTilt({ motors }: Coach): number {
  return motors.find('patio awning').position && motors.find('patio awning tilt').position - 50
}

/** What the automatic start does: off, on, quiet, or resting since there is shore power. */
function shoreSense({ acPower, automaticStart, variables }: Coach): number {
  if (acPower.shore) return 7
  if (!automaticStart.isOn) return 0
  return variables.get('isLoud') ? 1 : 6
}

/** The section of a configuration with these indicators, by their numbers. */
export const indicatorsOf = (circuits: object) => ({
  name: 'Indicators',
  statusPGN: '0x19FFB800',
  selected: true,
  circuits,
})

/** The proprietary indicators of the coach, by name: what is on, raised or faulty. */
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
    return followers[name]?.(this.coach) ?? this.#values.get(name) ?? 0
  }

  set(name: string, value: number): void {
    if (!this.#values.has(name)) throw new Error(`There are the indicators ${[...this.#values.keys()].join(', ')}`)
    this.#values.set(name, value)
    this.coach.tell(`indicator ${name} is ${value}`)
  }
}
