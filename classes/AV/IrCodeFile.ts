import type { AvAddresses } from './AvDeviceRecord'

/** The commands of one model of device, for each way in which it can be controlled. */
export interface IrCodeFile {
  IR?: CommandSection
  IP?: CommandSection
  CAN?: CommandSection
}

/** Its commands, by names such as "powerOn", "hdmi1" or "row4-1": `commandIn` finds them. */
export interface CommandSection {
  type: {
    control?: 'IRControl' | 'IPControl' | 'CANControl'
    /** The event in which its commands leave: "tcpAV". */
    protocol?: string
    /** How a device that gets infrared codes reports over the network. */
    ipProtocol?: string
    /** How one on the CAN bus does, and from which address. */
    feedbackProtocol?: string
    feedbackAddress?: string
  }
  /** A line over the remote. */
  displayText?: string
  /** False: the remote never has keys that turn only this device on and off. */
  deviceMode?: boolean
  extraTvVolume?: string[]
  [command: string]: unknown
}

export interface AvCommand {
  /** As the key of the remote is labelled. */
  title?: string
  /** One text or several steps; an empty one sends nothing. In infrared codes "{{frequency}}" is the number of repeats. */
  command?: string | string[]
  /** In ms between the steps. */
  irSpacing?: number
  /** In ms between two commands while the key is held, and the repeats in each of them. */
  repeat?: number
  frequency?: number
  /** In ms that a device takes to be turned on. */
  delay?: number
}

export function commandIn(section: CommandSection | undefined, name: string): AvCommand | undefined {
  return section && Object.hasOwn(section, name) ? (section[name] as AvCommand) : undefined
}

/** The section by which a device is controlled. */
export function sectionFor(
  file: IrCodeFile,
  { GCAddress, networkAddr, controlDeviceAddress }: AvAddresses,
): CommandSection | undefined {
  if (GCAddress !== '') return file.IR
  if (networkAddr) return file.IP
  return controlDeviceAddress?.deviceControl === 'CAN' ? file.CAN : file.IR
}
