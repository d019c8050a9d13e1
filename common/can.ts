import type { Timer } from './timers'

/** The eight data bytes of a frame. Frames that the panel makes up for itself may hold null where a byte says nothing. */
export type CanData = number[]

/**
 * What a command is for, which says when it may still leave.
 *
 * - "begin": it begins something, at once or never, since later it could do harm.
 * - "move": it moves machinery under a finger. The same, and never after what ends that.
 * - "goOn": it goes on with what has begun, such as the pulse that locks a door: past every lock, but never late.
 * - "end": it ends something: past every lock, and again for two minutes until it has left.
 * - "stop": it stops what moves by itself. The same, for as long as that takes.
 */
export type Purpose = 'begin' | 'move' | 'goOn' | 'end' | 'stop'

/** A received frame. */
export interface CanRxFrame {
  /** The data group number: five hex digits from a link, four after the receive router has cut the data page. */
  DGN: string
  /** The source address; old modules do not tell it. */
  SA?: number
  data: CanData
  /** When it came, in ms of `performance.now()`, and how many had come before it. */
  at?: number
  count?: number
}

/** A frame handed to the active link. */
export interface CanTxFrame {
  /** The 29-bit identifier, "0x19FEDB00"; the module fills in the source address. */
  id: string
  ext: true
  /** Eight texts, each of "0x" and one or two hex digits, or of three decimal ones. */
  data: string[]
  /** The data must not be logged. */
  isSecret?: boolean
}

/** What a device takes of the coach's bus. */
export interface Bus {
  /** Sends at once. */
  sendCAN(command: CanCommand): void
  /**
   * Runs `action` once the message that is being read was not heard again for so many ms, or for longer where the module may
   * hold it back. While there is no link, that doesn't count.
   */
  awaitSilence(timer: Timer, ms: number, action: () => void): void
}

export type CanByte = number | string

/**
 * A command as services write it: `{ canID: '0x19FEDB00', byte0: 1, ... byte7: 255 }`, or a list of the identifier and
 * the bytes. A text is hex: '10' is 0x10, the number 10 is 0x0a.
 */
export type CanCommand = CanCommandRecord | CanByte[]

export interface CanCommandRecord {
  canID?: string
  CANID?: string
  byte0?: CanByte
  byte1?: CanByte
  byte2?: CanByte
  byte3?: CanByte
  byte4?: CanByte
  byte5?: CanByte
  byte6?: CanByte
  byte7?: CanByte
  /** The bytes must not be logged. */
  isSecret?: boolean
}

/** "can,0x19FEDB00,0x01,0xFF,0xFA,0x05,0xFF,0x00,0xFF,0xFF"; a byte may be a variable, "{{name}}". */
export type CanCommandText = string

/** What a configured action sends: commands in order, a choice by condition, or groups with delays. */
export type CommandList = CanCommandText | CanCommandText[] | ConditionalCommands | MessageGroups

export interface ConditionalCommands {
  /** An expression and the names of the fields to choose from: "$rootScope.ignition::moving::parked". */
  conditional: string
  [branch: string]: CommandList
}

export type MessageGroups = Record<string, { delay?: number; message?: CommandList; messages?: CommandList }>
