import { isRecord } from '../../common/records'
import { Utilities } from '../../common/Utilities'

/** One file of the module as the panel knows it. It never changes: new content means a new one. */
export class VardaneFile {
  constructor(
    /** Names the file on the module: 0x86 is the filter. */
    readonly id: number,
    /** As the module tells it. */
    readonly version: string,
    readonly bytes: Uint8Array,
  ) {}

  /** The text in which it is kept between two starts. */
  stringify(): string {
    const { id, version } = this
    return JSON.stringify({ stringifyVersion: 1, id, version, bytes: Utilities.bytesToEncodedString(this.bytes) })
  }

  /** Null for a text that `stringify` did not make. */
  static parse(text: string): VardaneFile | null {
    try {
      const file: unknown = JSON.parse(text)
      if (isRecord(file) && file.stringifyVersion === 1) {
        const { id, version, bytes } = file
        if (typeof id === 'number' && typeof version === 'string' && typeof bytes === 'string') {
          return new VardaneFile(id, version, Utilities.encodedStringToBytes(bytes))
        }
      }
    } catch {
      // Not JSON, or bytes that are not Base64: an unknown form like any other.
    }
    console.warn('Unknown file object')
    return null
  }
}
