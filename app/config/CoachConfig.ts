import type { LevelingRecord } from '../../classes/Leveling/LevelingSystem'
import type { Power } from '../../classes/Power/Power'
import type { FusionCommands } from '../../classes/Radios/FusionRadio'
import type { AudioSystem } from '../../classes/Radios/JLAudio'
import type { ReroCommands } from '../../classes/Radios/ReroRadio'
import type { ValidSlideConfig } from '../../classes/Slide/ValidSystem'
import type { CommandList } from '../../common/can'
import type { CircuitSection, Condition, ConfigRecord } from '../../common/circuit'
import type { Style } from '../core/colorSvc'
import type { CircuitEvent } from '../core/gestures'
import type { ActionItem, CustomLightMaster, MasterAdditions, RgbZone, RoomExclusions } from '../devices/lighting/Light'

export interface Coach {
  year?: string
  manufacturer?: string
  make?: string
  model?: string | null
  minorVer?: string | number
  ver?: string | number
  /** Which of the coaches built to order it is: "CSTM: 61457". */
  customCoach?: string
}

export interface RoomRecord {
  name: string
  refName: string
  displayName: string
  hide: boolean
  [field: string]: unknown
}

/** An entry of the options page. */
export interface CoachOption {
  /** "selection", "checkBox" or "value". */
  type: string
  name: string
  /** What can be selected: when it counts as chosen, and what a touch on it sends. */
  values?: ({ name: string; state?: Condition } & { [step in CircuitEvent]?: CommandList })[]
}

/** The configuration document: everything that is particular to one coach. */
export interface CoachConfig {
  /** Model and date, "V2-102918" for 29 October 2018. */
  version?: string
  floorPlan?: string | Record<string, string>
  coach?: Coach
  DGN: { command: Record<string, string>; status: Record<string, string> }
  circuits: Record<string, CircuitSection>
  /** Which screens the coach has. */
  views: Record<string, boolean>
  power: Power & { acPower: { generator: object } }
  /** The CAN instance of the coach's main controller module in hex digits. */
  QMDInstance?: string | number
  style?: Style
  displayMake?: boolean
  waitForStatus?: boolean
  /** Screen to the path of its picture under img/. */
  iconOverride?: Record<string, string>
  appOptions?: { lightpage?: ConfigRecord }
  canVariables?: ConfigRecord
  systemInfo?: ConfigRecord
  actionItems?: ActionItem[]
  /** The theater modes and the like. */
  action?: ActionModes
  options?: CoachOption[]
  nameArray?: ConfigRecord
  messageCenter?: { present?: boolean; additionalMessages?: ConfigRecord; removeMessages?: string[] }

  tanks?: ConfigRecord
  tankHeater?: boolean
  aquaGo?: unknown
  aquaGoNoAntiFreeze?: boolean
  aquaHot?: { commands?: Record<string, AquaHotCommand> }
  /** The title of the machines' page. */
  machineName?: string

  /** Rooms by name or as records. */
  lightButtons?: (string | Partial<RoomRecord>)[]
  lightMasterAdditions?: MasterAdditions
  roomMasterAdditions?: Record<string, MasterAdditions>
  roomMasterExclusions?: Record<string, RoomExclusions>
  customLightMaster?: CustomLightMaster
  /** RGB zones on dimmer circuits. */
  rgb?: Record<string, RgbZone>
  /** RGB zones on the first version of the module's own controller. */
  p8rgbv1?: Record<string, ConfigRecord>
  /** RGB zones on the second version of that controller. */
  p8rgbv2?: Record<string, ConfigRecord>
  /** The shades and their masters by name, and what is said of all of them. */
  shades?: Record<string, unknown>
  shadeButtons?: string[]

  /** Machinery to the text that the owner acknowledges before it moves. */
  acknowledgementMessages?: Record<string, string>
  /** The choice of a warning, and what must hold before each kind of machinery may move. */
  warningMessages?: {
    operatorsWarning?: string
    userWarning?: string
    customPopupWarning?: string
    [machinery: string]: unknown
  }
  constantIgnitionWarning?: boolean
  constantParkingWarning?: boolean
  dependentIgnitionWarning?: boolean
  dependentParkingWarning?: boolean
  validSlides?: { slides: ValidSlideConfig[]; hide?: boolean }
  leveling?: LevelingRecord

  rero?: ReroCommands
  fusionRadio?: FusionCommands
  audio?: AudioSystem
  avZones?: string[]

  goPowerOneBattery?: boolean
  forceBrekHeatPump?: boolean
  wifiRanger?: boolean
  ignoreSecondaryCoachID?: boolean
  requestSolarConfigStatus?: boolean
  /** What one device family reads by itself, and sections for one floor plan, as `Lviews`. */
  [section: string]: unknown
}

/** Circuits that bring the coach into a mode, by refName. They are offered only with `enable`. */
export type ActionModes = { enable?: boolean } & {
  [refName in 'theaterModeLounge' | 'theaterModeBed' | 'stow' | 'away']?: unknown
}

export interface AquaHotCommand {
  hide?: boolean
  [action: string]: CommandList | boolean | undefined
}

/** How a document travels between the file store, the cache, the module and the relay server. */
export interface ConfigEnvelope {
  data: CoachConfig
  /** The floor plan that it is applied for, where that is not the cached one. */
  floorPlan?: string
}

/** Something wrong with a configuration, with its weight. */
export interface ConfigFinding {
  /** A background colour by weight. */
  severity: string
  object: unknown
  type: string | undefined
  error: string
  score: number
}
