import type { AvData } from '../AV/AvData'
import type { IrCodeFile } from '../AV/IrCodeFile'
import type { AvZoneDevices } from './ZoneDeviceMap'

/** What the panel keeps of the coach's audio-video installation, for the module to get its own form of it. */
export interface StoredInstallation extends AvData {
  /** Reads the command file of a model. */
  getIRCodes(file: string | undefined): Promise<IrCodeFile | undefined>
  /**
   * The map that an update of its database has taken from the module, until it is written back. Neither a lost link nor a
   * restart of the panel may cost it.
   */
  withdrawnMap: AvZoneDevices | undefined
}
