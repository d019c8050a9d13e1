import type { ConfigRecord } from '../../common/circuit'
import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
import type { AvData } from '../devices/av/av_qv_Svc'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { download } from './downloads'

/** What the audio-video service gets of the file store and of the phone. */
export const avData = {
  /** Gets the catalogue of the devices that an owner can add. */
  async getAVConfig(this: ConfigLoaderSvc, address: string): Promise<void> {
    const { av_qv_Svc } = this.services
    try {
      const catalogue = await download(this.services, address)
      if (!isRecord(catalogue)) throw new Error('This is no catalogue')
      av_qv_Svc.makes = Object.keys(catalogue)
      av_qv_Svc.makeAndModel = catalogue
    } catch (error) {
      console.error(`Error getting av config ${messageOf(error)}`)
    }
  },

  /** Gets the devices of this coach, hands them over and keeps them. */
  async getAVData(this: ConfigLoaderSvc, address: string): Promise<void> {
    try {
      const record = this.saveAV((await download(this.services, address)) as ConfigRecord)
      this.populateAVData(record)
      this.updateCachedObj(record)
    } catch (error) {
      console.error(`AV Data Download Error. ${messageOf(error)}`)
    }
  },

  /** The devices in a document of the file store, or in what the phone has stored; those of the floor plan, if it has any. */
  saveAV(this: ConfigLoaderSvc, source: string | ConfigRecord | null): AvRecord | undefined {
    const stored = typeof source === 'string' ? parsed(source) : source
    const inPlan = `${this.services.RootState.selectedFloorPlan}avData`
    for (const record of [stored?.data, stored].filter(isRecord)) {
      const avData = record[inPlan] ?? record.avData ?? (record.zones && record)
      if (isRecord(avData)) return { avData }
    }
    return undefined
  },

  /** Hands them to the audio-video service. */
  populateAVData(this: ConfigLoaderSvc, record: AvRecord | undefined): void {
    const { av_qv_Svc } = this.services
    if (record) av_qv_Svc.avData = { ...record.avData, customAV: av_qv_Svc.customAV }
  },

  /** Keeps them on the phone, next to what is stored there. */
  updateCachedObj(this: ConfigLoaderSvc, record: AvRecord | undefined): void {
    const { Settings } = this.services
    if (record) Settings.avData = JSON.stringify({ ...parsed(Settings.avData ?? '{}'), ...record })
  },
}

interface AvRecord {
  avData: AvData
}

/** Nothing for a text that is no record. */
function parsed(text: string): ConfigRecord | undefined {
  try {
    const value = JSON.parse(text)
    return isRecord(value) ? value : undefined
  } catch {
    return undefined
  }
}
