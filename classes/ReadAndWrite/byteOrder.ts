import { u16 } from '../../common/bytes'

type Bytes = ArrayLike<number>
type WritableBytes = number[] | Uint8Array

/** How a link's messages hold their 16-bit fields. Those of 32 bits come low byte first on every link: `u32` reads them. */
export interface ByteOrder {
  readUInt16(bytes: Bytes, offset?: number): number
  writeUInt16(bytes: WritableBytes, value: number, offset: number): void
}

export const littleEndian: ByteOrder = {
  readUInt16: (bytes, offset = 0) => u16(bytes, offset),
  writeUInt16(bytes, value, offset) {
    bytes[offset] = value & 0xff
    bytes[offset + 1] = (value >> 8) & 0xff
  },
}

export const bigEndian: ByteOrder = {
  readUInt16: (bytes, offset = 0) => (bytes[offset] << 8) | bytes[offset + 1],
  writeUInt16(bytes, value, offset) {
    bytes[offset] = (value >> 8) & 0xff
    bytes[offset + 1] = value & 0xff
  },
}
