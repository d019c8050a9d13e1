import type { AvData } from '../AV/AvData'
import type { IrCodeFile } from '../AV/IrCodeFile'

/** What the panel keeps of the coach's audio-video installation, for the module to get its own form of it. */
export interface StoredInstallation extends AvData {
  /** Reads the command file of a model. */
  getIRCodes(file: string | undefined): Promise<IrCodeFile | undefined>
}
