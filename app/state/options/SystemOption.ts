import type { CommandList } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'

/** A variable that says whether the coach has a system, or which variant of it. */
export interface SystemOption extends CvCircuit {
  /** The refNames of what it concerns. */
  system?: string | string[]
  hideDay?: boolean
  hideNight?: boolean
  subType?: string
  /** Circuits to the names that they may get. */
  NameChanges?: Record<string, object>
  /** What the hydronic heater feeds instead of the zones' own heaters. */
  specialOptTarget?: string
  specialOptTargetOptions?: string[]
  /** Fans to the attributes that they have while the option is on, and while it is off. */
  fansOptOn?: FanAttributes
  fansOptOff?: FanAttributes
  /** Fans that blow in while the option is on, and out while it is off. */
  systems?: string[]
  /** Sets of awnings by their number. */
  bitValues?: Record<string, string[]>
  /** The value at which a tank gets another name, and whether another tank goes. */
  canState?: number
  target?: string
  targetDisplayName?: string
  setHide?: boolean
  /** The makes of the solar chargers, by the value that tells them. */
  controls?: Record<string, string[]>
  /** What a radio has: a volume zone, or sources with the commands that choose them. */
  zone?: string
  source?: string[]
  sourceCommand?: CommandList[]
}

type FanAttributes = Record<string, Record<string, boolean>>

export function systemsOf({ system = [] }: SystemOption): string[] {
  return [system].flat()
}
