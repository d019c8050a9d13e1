/** The current of a DC source, as the bus has it: out of the battery, in milliamperes from -2,000,000,000 on. */
export function current(milliamperes: number): number[] {
  const count = 2_000_000_000 + milliamperes
  return [0, 8, 16, 24].map(shift => Math.floor(count / 2 ** shift) % 256)
}

/** A count of all ones: no data. */
export const NO_CURRENT = [255, 255, 255, 255]
