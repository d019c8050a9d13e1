import type { CommandList } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'

declare module '../../../common/circuit' {
  interface Circuit {
    dimmable?: boolean
    lightName?: string
    /** Its brightness in percent. */
    value?: unknown
    stateChange?: boolean
    /** The master of its room leaves it alone. */
    notInRoomMaster?: boolean
  }
}

/** The commands that lights take: a dimmer's, also where none is configured, and a DC load's. */
export const DIMMER = '0x19FEDB00'
export const DC_LOAD = '0x19FFBC00'

/** A circuit that is a light, with what its status frames said last. */
export interface Light extends Circuit {
  circuit: number
  /** The name on view, which may differ from floor plan to floor plan. */
  lightName?: string
  /** Its brightness in percent. */
  value: number
  state?: boolean
  /** Its place on the light screen. */
  priority?: number
  dimmable?: boolean
  /** The CAN identifier of its command. */
  messagePGN?: string
  /** Another light that is on whenever this one is. */
  matchingRefName?: string
  /** The colours of a light that has them, in percent. */
  RGBStatus?: { redLevel: number; greenLevel: number; blueLevel: number; whiteLevel: number }
}

/** Group number, or "dcLoad", to the refNames of its lights. */
export type LightGroups = Record<string, string[]>

/** The lights that are switched together. */
export interface LightMasterGroups {
  room: Record<string, LightGroups>
  location: Record<string, LightGroups>
  other: Record<string, LightGroups>
}

export type MasterState = 'on' | 'off'

/** The circuits that a master drives after its lights: refName to action. */
export type MasterAdditions = Partial<Record<MasterState, Record<string, string>>>

/** What the master of a room leaves alone. */
export interface RoomExclusions {
  lights: string[]
}

/** What the light master sends in place of commands to its lights, by how it is touched. */
export type CustomLightMaster = Partial<Record<MasterState, Partial<Record<'hold' | 'pressRelease', CommandLists>>>>
type CommandLists = Record<string, CommandList> | CommandList[]

/** A circuit that dims the coach as a whole, to one of several levels. */
export interface LightDimmer extends Circuit {
  dimmerOptions: Record<string, DimLevel>
}

interface DimLevel {
  /** The circuit that tells whether the coach has this level. */
  state: string
  pressRelease?: CommandList
  holdRelease?: CommandList
}

/** A button of the home screen that switches several things at once. */
export interface ActionItem {
  displayName: string
  on?: CommandList
  off?: CommandList
  conditionals?: Record<string, BrightnessRule> | BrightnessRule[]
  /** It was switched on last. */
  state?: boolean
}

/** Under the refName "customBrightness": the lights that get another level when the button is switched. */
type BrightnessRule = { refName: string } & {
  [state in MasterState]?: { lightCircuits: number[] /** "50%" */; brightness: string }
}

/** An RGB zone whose colours are made by dimmer circuits, or by an RGB controller that takes commands by colour. */
export interface RgbZone {
  /** The circuit whose `hide` hides the zone. */
  refName: string
  name: string
  /** The circuits of its colours, and the one that tells whether it is on. */
  rgbCircuits?: Record<Primary | 'power', number>
  /** The CAN identifier of the commands to them. */
  messagePGN?: string
  colors: Record<string, RgbColor>
  strips?: Record<string, RgbStrip>
  power?: CommandList
  show?: CommandList
  /** Another circuit that can light the zone. */
  alternatePower?: string
  /** Its strips can be lit while the zone is off. */
  unlockedOn?: boolean

  // What its status said last
  state?: boolean
  lastColor?: string
  showRunning?: boolean
  altState?: unknown
}

export type Primary = 'red' | 'green' | 'blue'

interface RgbColor {
  buttonColor: string
  rgbPercentage?: Record<Primary, number>
  message?: CommandList
}

export interface RgbStrip {
  /** The circuit that powers it. */
  refName: string
  name: string
  state?: boolean
  on?: CommandList
  off?: CommandList
  hold?: CommandList
  holdRelease?: CommandList
}

/** The RGB zones that the module's own controller drives. */
export interface ModuleRgbSet<Zone> {
  zones: Record<string, Zone>
  isP8RGB: true
}

export function isModuleSet<Zone>(set: object | ModuleRgbSet<Zone> | null | undefined): set is ModuleRgbSet<Zone> {
  return (set as ModuleRgbSet<Zone> | undefined)?.isP8RGB === true
}
