import { BleConstants } from './BleConstants'

/** One write to the module. */
export interface Packet {
  characteristic: string
  bytes: Uint8Array
  /** The module does not confirm it, and nobody learns whether it arrived. */
  isUnconfirmed?: boolean
}

/** Cuts bytes for a characteristic into packets. */
export function* packetsOf(characteristic: string, bytes: Uint8Array): Generator<Packet> {
  const { BLE_MESSAGE_LENGTH: length } = BleConstants
  for (let at = 0; at < bytes.length; at += length) yield { characteristic, bytes: bytes.subarray(at, at + length) }
}
