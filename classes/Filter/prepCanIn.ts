import { bits, u16, u32 } from '../../common/bytes'
import type { CanRxFrame } from '../../common/can'
import { filterFile } from './filterFile'
import { FLAGS } from './messageDefinitions'

/** DGN ("1FEDA") to a byte whose bit i is set when data byte i is sent. */
type CanMasks = Record<string, number>

/** The bits of a policy that say for which link it is. Below them are its two periods, 9 bits each. */
const linkBits = { local: 18, remote: 19 }

/** These come whole from every module, whatever its filter: the configuration variables and which coach this is. */
const neverShortened = ['15FCE', '1FACF']
export const isNeverShortened = ({ DGN }: CanRxFrame): boolean => neverShortened.includes(DGN)

/** Puts back the data bytes that the module leaves out of its frames, and knows for how long it may leave out a frame. */
export class prepCanIn {
  /** How a message is forwarded, by its DGN; there may be several ways for its circuits and for each link. */
  readonly #policies = new Map<string, number[]>()

  constructor(readonly masks: CanMasks) {}

  /** The masks of a module without a filter file. */
  static nullMasks(): CanMasks {
    return Object.assign(Object.create(null), Object.fromEntries(neverShortened.map(DGN => [DGN, 0xff])))
  }

  /** By the filter file that the module works with. One of a later version counts as none; a damaged one fails. */
  static createFromBinary(bytes: Uint8Array): prepCanIn {
    const masks = prepCanIn.nullMasks()
    const result = new prepCanIn(masks)
    const [magic, version] = bytes
    if (magic !== filterFile.FILTER_FILE_MAGIC_ID) throw new Error('This is no filter file')
    if (version < 2 || version > 6) {
      console.warn('Unknown filter file')
      return result
    }
    const size = filterFile.MESSAGE_DEFINITION_STRUCT_SIZE
    let at = filterFile.FILTER_FILE_HEADER_SIZE
    for (let slots = u16(bytes, 6); slots > 0; at += size, slots--) {
      const [flags, low, high, , typeLow, typeHigh] = bytes.subarray(at, at + size)
      const dgn = ((flags & FLAGS.dataPage) << 16) | (high << 8) | low
      const type = typeLow | (typeHigh << 8)
      const mask = bytes[type]
      const name = dgn.toString(16).toUpperCase().padStart(5, '0')
      if (mask !== undefined) masks[name] = mask
      if (version > 2 && type > 0) result.#notePolicy(name, u32(bytes, type + 1))
      if (version >= 4 && flags & FLAGS.extended) {
        at += size
        if (version === 6) slots--
      }
    }
    if (at > bytes.length) throw new Error('The filter file is cut off')
    return result
  }

  #notePolicy(DGN: string, policy: number): void {
    this.#policies.set(DGN, [...(this.#policies.get(DGN) ?? []), policy])
  }

  /** The longest time, in seconds, for which a message may be held back on a link; undefined if the filter doesn't tell. */
  pauseOf(DGN: string, link: keyof typeof linkBits): number | undefined {
    const policies = this.#policies.get(DGN)?.filter(policy => bits(policy, linkBits[link], 1))
    return policies?.length
      ? Math.max(...policies.flatMap(policy => [bits(policy, 0, 9), bits(policy, 9, 9)]))
      : undefined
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
