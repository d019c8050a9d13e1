/** Which CAN traffic the module forwards, and how: the form in which it is kept and filled before it is encoded. */
export interface FilterDefinition {
  Settings: { CacheResetSeconds: number }
  MessageTypes: MessageType[]
  Messages: FilterMessage[]
}

/** How the messages of one kind are forwarded. */
export interface MessageType {
  type: string
  txOverLocal: boolean
  txOverRemote: boolean
  saveToSdCard: boolean
  /** "0x5F": bit i is set when data byte i travels. */
  byteMask: string
  blackoutPeriodSeconds: number
  changesOnlyPeriodSeconds: number
  thresholds: Threshold[]
}

/** The smallest change of a field that counts. */
export interface Threshold {
  name: string
  /** "delta" is the only kind. */
  type: string
  /** The data byte where the field starts. */
  byteOffset: number
  dataType: string
  delta: number
  byteOrientation?: string
}

export interface FilterMessage {
  /** Five hex digits, the first being the data page. */
  DGN: string
  /** Circuit numbers, or one; "N/A" (-1) where the message has none, "dynamic" (-2) for whichever come. */
  circuit: number | string | (number | string)[]
  type: string
  /** The commands that this message answers. */
  commandDGNs?: string[]
  circuitIndex?: number
  extension?: { dgnRange?: number }
  _note?: string
}
