import { BleConstants } from '../../classes/BLE/BleConstants'
import { readU16, twoBytes } from '../bytes'
import type { Session } from './Session'

/** Does what a message asks, whose content comes without its type. */
export type Handler = (phone: Session, content: Uint8Array) => void

/** A value that phones read and write. */
export interface Property {
  get?(): number[]
  /** Answers with what the phone is told of the change; with nothing where it is told nothing. */
  set?(value: Uint8Array): number[] | undefined
}

// All three processors have the same messages for their properties.
const {
  MESSAGE_IO_TYPE_STM_GET_PROPERTY: GET,
  MESSAGE_IO_TYPE_STM_GET_PROPERTY_REPLY: VALUE,
  MESSAGE_IO_TYPE_STM_SET_PROPERTY: SET,
  MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED: UPDATED,
} = BleConstants

/** One of the module's processors, which phones send messages to. */
export class Processor {
  constructor(
    readonly endpoint: number,
    readonly handlers: Record<number, Handler>,
    readonly properties: Record<number, Property>,
  ) {}

  receive(phone: Session, message: Uint8Array): void {
    const type = readU16(message)
    const content = message.subarray(2)
    if (type === GET) this.#get(phone, readU16(content))
    else if (type === SET) this.#set(phone, readU16(content), content.subarray(2))
    else this.handlers[type]?.(phone, content)
  }

  #get(phone: Session, id: number): void {
    const value = this.properties[id]?.get?.()
    if (value) phone.send(this.endpoint, [...twoBytes(VALUE), ...twoBytes(id), ...value])
  }

  #set(phone: Session, id: number, value: Uint8Array): void {
    const change = this.properties[id]?.set?.(value)
    if (change) phone.send(this.endpoint, [...twoBytes(UPDATED), ...twoBytes(id), ...change])
  }
}
