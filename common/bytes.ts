type Bytes = ArrayLike<number>

/*
 * The fields of RV-C messages, low byte first: `volts: u16(data, 2) / 20`. A field of all ones says "no data"; what stands
 * for that is up to the device, since scales and texts differ.
 */

export const u16 = (data: Bytes, at: number): number => data[at] | (data[at + 1] << 8)

/** What one byte counts; undefined without data. Its last five codes say that there is none, or why. */
export const countIn = (byte: number): number | undefined => countUpTo(250, byte)

/** What two bytes count, as `countIn` does. */
export const countAt = (data: Bytes, at: number): number | undefined => countUpTo(65_530, u16(data, at))

export const i16 = (data: Bytes, at: number): number => (u16(data, at) << 16) >> 16

export const i32 = (data: Bytes, at: number): number => u16(data, at) | (u16(data, at + 2) << 16)

export const u32 = (data: Bytes, at: number): number => i32(data, at) >>> 0

/** What four bytes count, as `countAt` does. */
export const longCountAt = (data: Bytes, at: number): number | undefined => countUpTo(4_294_967_290, u32(data, at))

const countUpTo = (most: number, count: number) => (count <= most ? count : undefined)

/** `count` bits of a byte, the lowest of them being bit `first`: `bits(data[3], 2, 2)` is the second pair. */
export const bits = (byte: number, first: number, count: number): number => (byte >> first) & ((1 << count) - 1)

/** A field of two bytes as it is sent: `sendCAN(['0x19FEF900', zone, ...twoBytes(count)])`. */
export const twoBytes = (value: number): [low: number, high: number] => [value & 0xff, (value >> 8) & 0xff]
