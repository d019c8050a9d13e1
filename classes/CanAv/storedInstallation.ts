import { isRecord } from '../../common/records'
import type { AvData } from '../AV/AvData'
import type { IrCodeFile } from '../AV/IrCodeFile'

/** What the panel keeps of the coach's audio-video installation, for the module to get its own form of it. */
export interface StoredInstallation {
  /** As JSON; the record itself or what it is kept in. */
  avData: string | null
  /** Reads the command file of a model. */
  getIRCodes(file: string | undefined): Promise<IrCodeFile | undefined>
}

/** Finds the zones and devices in what is stored: those from the file store come first. */
export function installationIn({ avData }: StoredInstallation): AvData | undefined {
  const stored: unknown = JSON.parse(avData || '{}')
  if (!isRecord(stored)) return undefined
  const { data } = stored
  return [stored.avData, isRecord(data) && data.avData, stored].filter(isRecord).find(record => record.deviceList)
}
