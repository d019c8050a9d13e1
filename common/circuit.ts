import type { CanData, CommandList } from './can'
import { fieldOf } from './records'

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

/**
 * One configured circuit: what the coach calls it, what it does when touched, and what its status frames said last.
 *
 * Here is what everybody reads. Each family declares the other fields that it reads beside its code, as `VentFan.ts` does.
 */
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
  /** The circuits whose conditions read this one. */
  refNameTargets?: string[]
  /** The messages of the configuration that depend on it. */
  processWarning?: string[]

  // What it sends, by how it is touched or by what is wanted of it: see `actionOf`
  press?: unknown
  pressRelease?: unknown
  hold?: unknown
  holdRelease?: unknown
  on?: unknown
  off?: unknown
  /** What it sends, or whether a key that has only this sends "on" or "off" next. */
  toggle?: unknown
  /** The CAN identifier of its command, and that of its status where its section doesn't tell it. */
  messagePGN?: string
  statusPGN?: string

  // How it is shown
  displayName?: string
  /** The text on its key, where several belong together. */
  buttonName?: string
  /** Its name in the diagnostics. */
  diagName?: string
  image?: unknown
  /** Its place among its like, the lowest first. */
  priority?: number
  color?: unknown

  // What its output reports
  circuitLocked?: boolean
  overCurrent?: boolean
  /** It can be dimmed. */
  isPWM?: boolean
  /** Its two outputs have changed places. */
  revPol?: unknown
  /** The data of its last status. */
  currentCan?: CanData
}

/** The command lists of a circuit's action, or nothing. */
export function actionOf(circuit: Circuit | undefined, action: string): CommandList | undefined {
  return circuit && (fieldOf(circuit, action) as CommandList | undefined)
}

/** Whether there is anything in it to send: a configuration may have an empty list. */
export const hasCommands = (commands: unknown): commands is CommandList => Object.keys(commands ?? {}).length > 0

/** A configuration variable of the module, reported in DGN 5FCE. */
export interface CvCircuit extends Circuit {
  /** The bank it must come from, one hex digit. */
  cvBank?: string
  waitForInitCvStatus?: boolean
  /** The variable acts only when it is on. */
  noOff?: boolean
  /** The variable is on at the value 0 and off at all others. */
  opposite?: boolean
  /** While it holds, on and off change places, also those of `opposite`. */
  oppositeCondition?: Condition
  /** The field that takes the value of `altOpt2`, `altOpt3` ... when an option frame reports that number. */
  replace?: string
  /** What the bus reported last. */
  currentCan?: CanData
  /** Whether what the bus reported last means on. */
  currentState?: unknown
  /** The variable that hears nothing while this one is on. */
  lockCV?: string
  /** What it puts in place of other values while it is on. */
  override?: Override | Override[]
  /** The value of the variable to that of the park brake. */
  parkBrakeStatus?: Record<string, number>
  /** The value of the variable to the fan speeds of its room. */
  options?: Record<string, unknown>
}

/** What a configuration variable puts in place of a target's own values while it is on. */
export interface Override {
  /** The path of the target; the name of a circuit is one. */
  destRefName: string
  /** Makes what is missing of the path. */
  _setupCircuit?: boolean
  /** A single field and its value. Without them, all other fields of this record go to the target. */
  _key?: string
  _value?: unknown
  /** Of two whole overrides of one target, that with the lower number counts. */
  priority?: number
  [field: string]: unknown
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

/** What a configuration document says of its circuits: section to circuits. */
export interface ConfiguredCircuits {
  circuits: Record<string, CircuitSection>
}

/** Circuit number to circuit, one table per section. */
export type CircuitTable = Record<string, Circuit | undefined>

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
