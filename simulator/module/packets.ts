import { BleConstants } from '../../classes/BLE/BleConstants'

const { BLE_MESSAGE_LENGTH: PACKET } = BleConstants

/** What is arriving in several packets: its bytes so far, how many it will have, and what is then done with them. */
export interface Incoming {
  bytes: number[]
  length: number
  arrived: (bytes: number[]) => void
}

/** Adds a packet; gives what is still arriving. */
export function take(incoming: Incoming | undefined, packet: Uint8Array): Incoming | undefined {
  if (!incoming) return undefined
  incoming.bytes.push(...packet)
  if (incoming.bytes.length < incoming.length) return incoming
  incoming.arrived(incoming.bytes)
  return undefined
}

export function* cut(bytes: number[]): Iterable<number[]> {
  for (let at = 0; at < bytes.length; at += PACKET) yield bytes.slice(at, at + PACKET)
}
