import { bits, u16 } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'

/** A frame whose sender is known. */
export type AddressedFrame = CanRxFrame & { SA: number }

/** One node of the CAN bus, as its configuration status (FED8) describes it. */
export class Device {
  readonly sourceAddress: number
  type: string | undefined = 'unknown'
  readonly typeByte: number
  readonly manufacturerCode: number
  name: string | undefined
  /** The name that the configuration has for it, else `name`. */
  displayName: string | undefined
  /** The position of its DIP switches. */
  readonly dipBank: number
  readonly dipInst: number
  /** The latest transport packet of each sequence number. */
  readonly PimCan: CanData[] = []

  /** When its status was last refreshed; unset for a node seen only once. */
  lastModified: number | undefined
  /** The instance on which it reports as a climate device, in hex. */
  canInstance: string | undefined
  caution = false
  cautionReason = ''
  /** Its details are open on the device list. */
  expanded = false

  constructor({ SA, data }: AddressedFrame) {
    this.sourceAddress = SA
    this.manufacturerCode = Device.calculateManufacturerCode(data)
    this.typeByte = data[2]
    this.dipBank = bits(data[5], 5, 1) + 1
    this.dipInst = bits(data[5], 0, 5)
  }

  static calculateManufacturerCode(data: CanData): number {
    return u16(data, 0) & 0x7ff
  }

  updatePimCan(packet: CanData): void {
    this.PimCan[packet[0]] = packet
  }
}
