import { u16 } from '../../common/bytes'
import type { CanRxFrame } from '../../common/can'
import { filterFile } from './filterFile'
import { FLAGS } from './messageDefinitions'

/** DGN ("1FEDA") to a byte whose bit i is set when data byte i is sent. */
type CanMasks = Record<string, number>

/** Puts back the data bytes that the module leaves out of its frames. */
export class prepCanIn {
  constructor(readonly masks: CanMasks) {}

  /** The masks of a module without a filter file. */
  static nullMasks(): CanMasks {
    return Object.assign(Object.create(null), { '15FCE': 0xff, '1FACF': 0xff })
  }

  /** By the filter file that the module works with. */
  static createFromBinary(bytes: Uint8Array): prepCanIn {
    const masks = prepCanIn.nullMasks()
    const [magic, version] = bytes
    if (magic !== filterFile.FILTER_FILE_MAGIC_ID || version < 2 || version > 6) {
      console.warn('Unknown filter file')
      return new prepCanIn(masks)
    }
    const size = filterFile.MESSAGE_DEFINITION_STRUCT_SIZE
    let slots = u16(bytes, 6)
    for (let at = filterFile.FILTER_FILE_HEADER_SIZE; slots > 0 && at + size <= bytes.length; at += size, slots--) {
      const [flags, low, high, , typeLow, typeHigh] = bytes.subarray(at, at + size)
      const dgn = ((flags & FLAGS.dataPage) << 16) | (high << 8) | low
      const mask = bytes[typeLow | (typeHigh << 8)]
      if (mask !== undefined) masks[dgn.toString(16).toUpperCase().padStart(5, '0')] = mask
      if (version >= 4 && flags & FLAGS.extended) {
        at += size
        if (version === 6) slots--
      }
    }
    return new prepCanIn(masks)
  }

  /** Restores a frame in place. Of a masked frame only the first bytes are real; those left out become 0xFF. */
  prepCanFromObj(frame: CanRxFrame): CanRxFrame {
    frame.DGN = frame.DGN.padStart(5, '0')
    const mask = this.masks[frame.DGN]
    if (mask === undefined) console.log(`unknown ${frame.DGN}`)
    else if (mask !== 0xff) frame.data = unmasked(frame.data, mask)
    return frame
  }
}

function unmasked(received: number[], mask: number): number[] {
  const data = [0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff]
  let next = 0
  for (let byte = 0; byte < 8; byte++) if (mask & (1 << byte)) data[byte] = received[next++] ?? 0xff
  return data
}
