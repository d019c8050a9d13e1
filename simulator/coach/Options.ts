import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** What controllers of these types, or with these names, say of the power in place of options that are fixed. */
const followers: Record<string, (coach: Coach) => number[]> = {
  e210power: automaticStart,
  triggers: automaticStart,
  quiettime: automaticStart,
  emsDisable: ({ variables }) => [1, 1, 1, 1, 1, 1, variables.get('managesEnergy')],
  shoreBreakerSize: ({ variables }) => [1, 1, 1, 1, 1, 1, variables.get('shoreBreaker')],
  generatorInput: ({ generator }) => [Number(generator.isRunning)],
}

/** Whether it is on, and not quiet; and what it starts for: climate, battery, shore power. */
function automaticStart({ automaticStart, variables }: Coach): number[] {
  const reasons = (['startsForClimate', 'startsForBattery', 'startsForShore'] as const).map(name => variables.get(name))
  return [Number(automaticStart.isOn), 0, 0, variables.get('isLoud'), ...reasons]
}

/** The section of a configuration with these controllers, by their numbers. */
export const optionsOf = (circuits: object) => ({ name: 'Options', statusPGN: '0x19E21000', selected: true, circuits })

/** Controllers that tell in option frames what the coach has: each byte is an option, or eight of them. All are on at first. */
export class Options implements Family {
  readonly address = 0x83
  readonly #frames: { number: number; options: number[]; follow?: (coach: Coach) => number[] }[]

  readonly messages: Message[] = [
    {
      dgn: DGN.OPTION_STATUS,
      every: 10,
      onChange: true,
      data: () =>
        this.#frames.map(({ number, options, follow }) => [number, ...(follow ? follow(this.coach) : options)]),
    },
  ]

  constructor(readonly coach: Coach) {
    this.#frames = coach.circuits('E210').map(({ number, refName, type = '' }) => {
      return { number, options: [1, 1, 1, 1, 1, 1, 1], follow: followers[type] ?? followers[refName] }
    })
  }

  set(controller: number, byte: number, value: number): void {
    const frame = this.#frames.find(({ number }) => number === controller)
    if (!frame || !(byte - 1 in frame.options)) {
      throw new Error(`There are options 1 to 7 of ${this.#frames.map(({ number }) => number)}`)
    }
    frame.options[byte - 1] = value
    this.coach.tell(`option ${controller} ${byte} is ${value}`)
  }
}
