import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import type { Variables } from './Variables'

/** The variable that an option of each type tells, in lower case. Any other option is on. */
const variables: Record<string, Parameters<Variables['get']>[0] | undefined> = {
  agspower: 'startsByItself',
  hvacload: 'startsForClimate',
  lowbattery: 'startsForBattery',
  insfshore: 'startsForShore',
  quiettime: 'isLoud',
  dalwynemsoverride: 'managesEnergy',
}

/** A controller that tells its options in messages of their maker: by its number, the types of its bytes. */
type Controllers = Record<string, Record<string, { type: string }>>

/** Options in which the coach tells how its power is set up. */
export class TovrikOptions implements Family {
  readonly address = 0x85

  readonly messages: Message[] = [
    {
      dgn: DGN.TOVRIK_OPTIONS,
      every: 10,
      onChange: true,
      data: () => Object.entries(this.#controllers).map(([number, bytes]) => [Number(number), ...this.#options(bytes)]),
    },
  ]

  constructor(readonly coach: Coach) {}

  get #controllers(): Controllers {
    const { tovrikOptions } = this.coach.configuration.circuits as { tovrikOptions?: { circuits: Controllers } }
    return tovrikOptions?.circuits ?? {}
  }

  #options(bytes: Controllers[string]): number[] {
    return [1, 2, 3, 4, 5, 6, 7].map(byte => {
      const variable = variables[bytes[`byte${byte}`]?.type.toLowerCase()]
      return variable ? this.coach.variables.get(variable) : 1
    })
  }
}
