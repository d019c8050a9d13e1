import type { CommandList } from '../../../common/can'
import { isRecord } from '../../../common/records'
import type { CircuitEvent } from '../../core/gestures'

declare module '../../../common/circuit' {
  interface Circuit {
    /** The name of the shade that it moves. */
    shade?: unknown
  }
}

/** A window may have two of them: one that dims and one that darkens, or a shade and a blind. */
export type Side = 'dayCircuit' | 'nightCircuit'

export type Way = 'up' | 'down' | 'open' | 'close'
export type ShadeCommand = Way | 'stop'

export const opposites = { up: 'down', down: 'up', open: 'close', close: 'open' } as const
/** What a configuration may call a direction instead. */
const synonyms = { up: 'open', down: 'close', open: 'up', close: 'down' } as const

/** By which the numbers of what moves a shade are known: instances of its controllers, or dimmer outputs. */
export type Wiring = 'shade' | 'z4'

/** What moves one side of a shade: instances of shade controllers, or parts by their wiring; 0 where there is no such side. */
type Drive = number[] | 0 | DriveParts

type Outputs = Partial<Record<Way, number[]>>

interface DriveParts {
  /** The dimmer outputs of each direction. */
  z4?: Outputs
  /** The instances of controllers that run as long as they are told to. */
  joggable?: number[]
  /** The instances of controllers that run by themselves. */
  shade?: number[]
  /** What a master sends to all of its shades at once. */
  canMessages?: Partial<Record<'upMessages' | 'downMessages', Partial<Record<CircuitEvent, CommandList>>>>
  /** "shadeModel" and the like are as "shade". */
  [model: string]: unknown
}

/** Commands by name, in which "{shadeCircuits}" stands for the number of each shade. */
export type ShadeTexts = Record<string, CommandList>

/** A shade of the configuration, or a master of several, and what was reported of it last. */
export interface Shade {
  shadeName?: string
  room?: string
  /** The wiring, where that is not a controller that runs by itself: "z4", "joggable", "mixed" or "masterJog". */
  location?: string
  dayCircuit?: Drive
  nightCircuit?: Drive
  canMessages?: ShadeTexts
  /** The same for the dimmer outputs of a mixed shade. */
  z4CanMessages?: ShadeTexts
  /** Which release stops it: "holdstop", "touchstop" or "stop"; with "day" or "night" behind that only on this side. */
  stopType?: string
  hasGroupCommands?: boolean
  ignorePress?: boolean
  sendMotorZero?: boolean
  /** The instances that never move that way. Where such a list is, the lock of that way doesn't count. */
  ignoreUp?: number[]
  ignoreDown?: number[]
  /** Whether each way is locked while the interlock fails, and for which numbers; for all unless given. */
  lockOutShadeUp?: boolean
  lockOutShadeDown?: boolean
  lockOutCircuits?: number[]

  hide?: boolean
  hideDay?: boolean
  hideNight?: boolean
  /** The first part of the names of its output circuits. */
  shade?: string
  ignoreUpMaster?: boolean
  /** What the keys of a blind say instead of showing arrows. */
  nightUpperText?: string
  nightLowerText?: string

  dayUpState?: boolean
  dayDownState?: boolean
  nightUpState?: boolean
  nightDownState?: boolean
  /** Whatever it is: up and down are reported the wrong way round. */
  invertShadeState?: unknown
}

/** What the table of the shades says of all of them. */
export interface ShadeLabels {
  /** "dayNight" or "shadeBlind". */
  label?: string[]
  /** The names of a blind, and of the blinds of a master. */
  labelDisplayName?: string[]
  labelMasterDisplayName?: string[]
  /** Masters move only the night side. */
  nightMasterOnly?: boolean
}

/** The parts of a side by their wiring. */
export function partsOf(drive: Drive | undefined): DriveParts {
  if (Array.isArray(drive)) return { shade: drive }
  return isRecord(drive) ? drive : {}
}

/** What the outputs of a shade call a direction. */
export function wayIn(outputs: Outputs, way: Way): Way {
  return !outputs[way] && outputs[synonyms[way]] ? synonyms[way] : way
}

/** The numbers of all that moves a shade, on both of its sides. */
export function numbersOf({ dayCircuit, nightCircuit }: Shade, wiring: Wiring): number[] {
  return [dayCircuit, nightCircuit].flatMap(drive => {
    const { z4 = {}, ...parts } = partsOf(drive)
    return Object.values(wiring === 'z4' ? z4 : parts)
      .filter(Array.isArray)
      .flat()
  })
}
