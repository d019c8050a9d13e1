import crc32 from 'crc-32'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { prepCanIn } from '../../classes/Filter/prepCanIn'
import { VardaneFile } from '../../classes/Filter/VardaneFile'
import { messageOf } from '../../common/errors'
import type { LinkSvc } from './LinkSvc'

const { BULK_FILE_ID_FILTER: ID } = BleConstants

/** How a link gets at the files of the module. */
interface ModuleFiles {
  getVersion(id: number): Promise<string>
  getChecksum(id: number): Promise<number>
  read(id: number): Promise<Uint8Array>
}

/**
 * The filter by which the module forwards frames, if it has one. It is read only where the phone has another one.
 *
 * Its version is that of the configuration, for which a newer panel may have made another filter: the checksum tells.
 */
export async function readFilter(link: LinkSvc, files: ModuleFiles): Promise<VardaneFile | undefined> {
  const { Settings, configLoaderSvc } = link.services
  const version = await files.getVersion(ID)
  if (version.trim() === '') return undefined
  const { filterFile } = Settings
  const isSame = filterFile?.id === ID && filterFile.version === version
  if (isSame && crc32.buf(filterFile.bytes) >>> 0 === (await files.getChecksum(ID))) return filterFile
  // By this one, nobody can read frames any more.
  Settings.filterFile = null
  link.canPrep = undefined
  // The document that it belongs to may be another coach's.
  configLoaderSvc.isReadDue = true
  return new VardaneFile(ID, version, await files.read(ID))
}

/** Restores frames by a filter from now on, or as a module without one forwards them. By a damaged one, nobody can. */
export function useFilter(link: LinkSvc, filter: VardaneFile | undefined): void {
  const { Settings } = link.services
  try {
    // Modules with another kind of filter leave out no bytes.
    const hasMasks = filter?.id === ID
    link.canPrep = hasMasks ? prepCanIn.createFromBinary(filter.bytes) : new prepCanIn(prepCanIn.nullMasks())
    if (filter) Settings.filterFile = filter
  } catch (error) {
    console.error(`The filter of the module is damaged: ${messageOf(error)}`)
    link.canPrep = undefined
    Settings.filterFile = null
  }
}
