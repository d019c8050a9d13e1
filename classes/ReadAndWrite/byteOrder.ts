type Bytes = ArrayLike<number>
type WritableBytes = number[] | Uint8Array

/** How a link's messages hold their 16-bit fields. A byte past the end reads as 0. */
export interface ByteOrder {
  readUInt16(bytes: Bytes, offset?: number): number
  writeUInt16(bytes: WritableBytes, value: number, offset: number): void
}

export const littleEndian: ByteOrder = {
  readUInt16: (bytes, offset = 0) => bytes[offset] | (bytes[offset + 1] << 8),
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

/** A 32-bit field of a message: low byte first on every link. */
export function readUInt32(bytes: Bytes, offset = 0): number {
  return (littleEndian.readUInt16(bytes, offset) | (littleEndian.readUInt16(bytes, offset + 2) << 16)) >>> 0
}
