/** Numbers on the coach's bus and on the link go low byte first, also those below 0; fractions are rounded. */
const bytesOf = (value: number, count: number) =>
  Array.from({ length: count }, (_, i) => Math.floor(Math.round(value) / 256 ** i) & 255)

export const twoBytes = (value: number): number[] => bytesOf(value, 2)
export const fourBytes = (value: number): number[] => bytesOf(value, 4)

export const readU16 = (bytes: ArrayLike<number>, place = 0): number => bytes[place] | (bytes[place + 1] << 8)
export const readU32 = (bytes: ArrayLike<number>, place = 0): number =>
  readU16(bytes, place) + 65536 * readU16(bytes, place + 2)

/** A character is a byte. */
export const fromText = (text: string): number[] => [...Buffer.from(text, 'latin1')]
export const toText = (bytes: ArrayLike<number>): string => Buffer.from(bytes).toString('latin1')

export const hex = (value: number, digits = 2): string => value.toString(16).toUpperCase().padStart(digits, '0')
