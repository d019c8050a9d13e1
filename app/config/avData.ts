import { type AvData, readCatalog } from '../../classes/AV/AvData'
import type { ConfigRecord } from '../../common/circuit'
import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { download } from './downloads'

/** What the audio-video service gets of the file store and of the phone. */
export const avData = {
  /** Gets the catalogue of the devices that an owner can add. */
  async getAVConfig(this: ConfigLoaderSvc, address: string): Promise<void> {
    const { av_qv_Svc } = this.services
    try {
      av_qv_Svc.makeAndModel = readCatalog(await download(this.services, address))
      av_qv_Svc.makes = Object.keys(av_qv_Svc.makeAndModel)
      this.wanted.avCatalog.end()
    } catch (error) {
      console.error(`Error getting av config ${messageOf(error)}`)
      this.wanted.avCatalog.askAgain(() => this.getAVConfig(address))
    }
  },

  /** Gets the devices of this coach, hands them over and keeps them, unless they are the ones that it has. */
  async getAVData(this: ConfigLoaderSvc, address: string): Promise<void> {
    const { inForce } = this
    // By the time of the answer the panel may be in another coach, or somebody may have set up the devices.
    const isWanted = () => this.inForce === inForce && !this.ownAV()
    try {
      const document = (await download(this.services, address)) as ConfigRecord
      if (!isWanted()) return
      const record = this.saveAV(document)
      if (!record) throw new Error('There are no devices in it')
      this.wanted.avData.end()
      if (JSON.stringify(record) === JSON.stringify(this.storedAV())) return
      this.populateAVData(record)
      this.updateCachedObj(record)
    } catch (error) {
      console.error(`AV Data Download Error. ${messageOf(error)}`)
      if (isWanted()) this.wanted.avData.askAgain(() => this.getAVData(address))
    }
  },

  /** The devices that the phone has: those from the file store, if it knows others as well. */
  storedAV(this: ConfigLoaderSvc): AvRecord | undefined {
    const stored = parsed(this.services.Settings.avData ?? '{}')
    return this.saveAV({ ...stored, data: undefined }) ?? this.saveAV(stored)
  },

  /** The devices as the owner or another phone has set them up, if anybody has. */
  ownAV(this: ConfigLoaderSvc): AvRecord | undefined {
    const { Settings, platform } = this.services
    return platform.storage.get('customAV') === 'true' ? this.saveAV(Settings.avData) : undefined
  },

  /** The devices in a document of the file store, or in what the phone has stored; those of the floor plan, if it has any. */
  saveAV(this: ConfigLoaderSvc, source: string | ConfigRecord | null | undefined): AvRecord | undefined {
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
    if (record) this.services.av_qv_Svc.takeAvData(record.avData)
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
