import type { ConfigRecord } from '../../common/circuit'

/** What the audio-video service gets of the file store and of the phone. So far that is nothing. */
export const avData = {
  /** Gets the catalogue of the devices that an owner can add. */
  getAVConfig(_address: string): void {},
  /** Gets the devices of this coach, hands them over and keeps them. */
  getAVData(_address: string): void {},
  /** Picks the record of the current floor plan out of a document, given as text or as an HTTP answer. */
  saveAV(_source: string | ConfigRecord | null): ConfigRecord | undefined {
    return undefined
  },
  /** Hands a picked record to the audio-video service. */
  populateAVData(_record: ConfigRecord | undefined): void {},
  /** Keeps a picked record on the phone. */
  updateCachedObj(_record: ConfigRecord | undefined): void {},
}
