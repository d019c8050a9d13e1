import type { Style } from '../core/colorSvc'
import type { ActionItem, CustomLightMaster, MasterAdditions, RgbZone, RoomExclusions } from '../devices/lighting/Light'
import type { CanData, CommandList } from '../rvc/can'
import type { Override } from '../state/overrides'

/** A value of the configuration whose form is known only to the device family that reads it. */
export type ConfigRecord = Record<string, unknown>

/** An expression over the live state, or a plain true or false. */
export type Condition = string | boolean

/** Writes the result of its expression into a field of the record that carries it. */
export interface ConditionRule {
  conditional: string
  _key?: string
  _target?: string
  [branch: string]: unknown
}

/** One configured circuit: what the coach calls it, what it does when touched, and what its status frames said last. */
export interface Circuit {
  refName: string
  type?: string | string[]
  name?: string
  circuit?: number
  room?: string
  location?: string
  hide?: boolean
  /** Usually whether it is on; some circuits keep a number or a text here. */
  state?: unknown
  conditional?: Condition
  condition?: ConditionRule | ConditionRule[]
  disable?: Condition
  /** The circuits whose conditions read this one; filled a few seconds after a configuration was applied. */
  refNameTargets?: string[]
  /** Actions (`press`, `on`, `off` ...) and whatever else the device family reads. */
  [field: string]: unknown
}

/** The command lists of a circuit's action, or nothing. */
export function actionOf(circuit: Circuit | undefined, action: string): CommandList | undefined {
  return circuit && Object.hasOwn(circuit, action) ? (circuit[action] as CommandList) : undefined
}

/** A configuration variable of the module, reported in DGN 5FCE. */
export interface CvCircuit extends Circuit {
  /** The bank it must come from, one hex digit. */
  cvBank?: string
  waitForInitCvStatus?: boolean
  /** It acts only when it is on: `opposite`, and an `oppositeCondition` that holds, each turn that round. */
  noOff?: boolean
  opposite?: boolean
  oppositeCondition?: Condition
  /** The messages that depend on it. */
  processWarning?: string[]
  /** The field that takes the value of `altOpt2`, `altOpt3` ... when an option frame reports that number. */
  replace?: string
  /** What the bus reported last, and whether that means on. */
  currentCan?: CanData
  currentState?: unknown
  /** The variable that hears nothing while this one is on. */
  lockCV?: string
  /** What it puts in place of other values while it is on. */
  override?: Override | Override[]
  /** Its value to that of the park brake, or to the fan speeds of its room. */
  parkBrakeStatus?: Record<string, number>
  options?: Record<string, unknown>
}

/** One section of the document's circuits: the circuits that one status message reports. */
export interface CircuitSection {
  name?: string
  /** The CAN identifier of the status message, "0x19FEDA00". */
  statusPGN?: string
  selected?: boolean
  requestOnStart?: boolean
  filterType?: string
  circuits: Record<string, Circuit>
}

/** Circuit number to circuit, one table per section. */
export type CircuitTable = Record<string, Circuit>

/** An option byte, or some bits of one, of an E210 option frame. */
export interface OptionByte {
  refName: string
  byte: number
  circuits: number
  bitmask?: string
  bitshift?: number
  cv?: CvCircuit
  [field: string]: unknown
}

export interface Coach {
  year?: string
  manufacturer?: string
  make?: string
  model?: string | null
  minorVer?: string | number
  ver?: string | number
}

export interface RoomRecord {
  name: string
  refName: string
  displayName: string
  hide: boolean
  [field: string]: unknown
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
  power: { acPower: { generator: { genStatusBar?: unknown } } }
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
  options?: unknown[]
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
  /** RGB zones: on dimmer circuits, or on either version of the module's own controller. */
  rgb?: Record<string, RgbZone>
  p8rgbv1?: Record<string, ConfigRecord>
  p8rgbv2?: Record<string, ConfigRecord>
  shades?: Record<string, { conditional?: Condition; [field: string]: unknown }>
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
  validSlides?: { slides: ConfigRecord[]; hide?: boolean }
  leveling?: ConfigRecord

  rero?: RadioCommands
  fusionRadio?: RadioCommands
  audio?: ConfigRecord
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

export interface RadioCommands {
  /** The CAN identifier of the radio's commands. */
  volumeDgn?: string
  volumeZones?: string[]
  [name: string]: unknown
}

/** How a document travels between the file store, the cache, the module and the relay server. */
export interface ConfigEnvelope {
  data: CoachConfig
  [member: string]: unknown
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
