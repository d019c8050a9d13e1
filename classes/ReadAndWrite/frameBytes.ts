import type { CanTxFrame } from '../../common/can'

/**
 * A frame as a message to the module holds it: the identifier, low byte first, and the eight data bytes.
 *
 * The source address is left out: the module fills in its own. A byte that is missing is 0.
 */
export function frameBytes({ id, data }: Pick<CanTxFrame, 'id' | 'data'>): number[] {
  const identifier = Number.parseInt(id, 16)
  const bytes = Array.from({ length: 8 }, (_, i) => Number(data[i]))
  return [...Uint8Array.of(identifier >> 8, identifier >> 16, identifier >> 24, ...bytes)]
}
