/** One icon in the activity bar of a zone: something to watch or hear. */
export interface AvNavigationEntry {
  /** Of the device. */
  key: string
  type?: string
  image?: string
  /** It was chosen last. */
  state?: boolean
  /** Of the display: what is plugged into it, by the keys of the devices, with the names of its ports. */
  inputs?: Record<string, string>
  /** What plays the sound: the port of the display for each device. */
  audio?: Record<string, string>
  // Behind a switch
  switchKey?: string
  devicePort?: string
  switchInputPort?: string
  /** The output of the switch for each device that it feeds. */
  switchOutputPort?: Record<string, string>
}

/** By the key of the device; the display of the zone is "TV". */
export type AvActivityBar = Record<string, AvNavigationEntry>
