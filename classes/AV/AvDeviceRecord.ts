import type { AvPorts } from './AvPorts'

/** How a device gets its commands. What it doesn't have is empty. */
export interface AvAddresses {
  /** The IR gateway that sends its codes, and the port of it that points at the device: "1" to "3". */
  GCAddress?: string
  GCPort?: string
  /** Its own address in the coach's network. */
  networkAddr?: string
  /** Both addresses again, and "IR", "IR w/ IP Feedback", "IP Control/Feedback" or "CAN". */
  controlDeviceAddress?: { GCAddress?: string; networkAddr?: string; deviceControl?: string }
}

/** The circuits, by refName, that go on and off with a device. */
export interface AvCircuits {
  on?: string[]
  off?: string[]
}

/** One device of the coach's audio-video installation. */
export interface AvDeviceRecord extends AvAddresses {
  /** Its name and when it was added, in ms. */
  deviceKey: string
  deviceName: string
  /** The name without the make. */
  displayName?: string
  /** Under these the catalogue has it. */
  deviceMake?: string
  deviceModel?: string
  /** "display", "switch", "satellite" ... */
  type?: string
  /** Its command file, "Integra Zone 1 1v1.json"; "none.json" where the owner has yet to choose what stands there. */
  irCodeLocation?: string
  /** The zone that it stands in, in lower case. */
  deviceLocation?: string
  /** The zones that may choose it while it is behind a switch; all if there are none. */
  allowedZones?: string[]
  /** "Yes": to choose it leaves the display of the zone alone. */
  doNotControlTv?: string
  /** False: to choose it neither turns on nor switches over the display. */
  turnOnTv?: boolean
  /** To choose it sends only its power key. */
  displayForPowerToggle?: boolean
  /** A receiver or a sound bar that can be chosen by itself. */
  receiverAct?: boolean
  ipProtocol?: string
  input?: AvPorts
  output?: AvPorts
  audioConnection?: AvPorts
  /** The second zone that a receiver plays in: its port "Out". */
  zone2?: AvPorts
  circuits?: AvCircuits
  inmotionCircuit?: boolean
  extraTvVolume?: string[]
  /** The zones in which its icon tells where it stands. */
  specificIcon?: string[]
  /** The kind of its icon where that isn't its type: "soundBar". */
  image?: string
  imageType?: string
  devicePort?: string
}

/** By their keys. */
export type AvDeviceList = Record<string, AvDeviceRecord>
