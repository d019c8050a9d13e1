import type { CommandList } from '../rvc/can'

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
  cvBank?: string
  waitForInitCvStatus?: boolean
  currentCan?: number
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
  /** Sections that one device family each reads: views, tanks, power, Hvac, shades ... */
  [section: string]: unknown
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
