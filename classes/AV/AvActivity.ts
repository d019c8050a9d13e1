import type { CommandSection } from './IrCodeFile'

/** What the panel has done with a device. */
export interface AvActivity {
  /** It was turned on, and not off since. */
  state: boolean
  /** The zones that use it. */
  rooms: string[]
  remoteIR?: CommandSection
  /** The commands of its second zone. */
  remoteIR2?: CommandSection
}

/** The device that the remote of a zone controls. */
export interface ZoneRemote {
  key?: string
  remoteIR?: CommandSection
  /** The remote has a key for a satellite dish that works on the road. */
  showInMoButton?: object
}

/** Which satellite service each zone receives: the name of its command file without ".json", or "none". */
export interface SatelliteSelection {
  zones: Record<string, string>
  inmotion: boolean
}
