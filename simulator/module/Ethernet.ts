import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Property } from './Processor'

const { STATUS_OK: OK } = BleConstants

const none = [0, 0, 0, 0]

/** The module's Ethernet port. Nothing is plugged in. */
export class Ethernet {
  isPreferred = 0
  dhcp = 1
  /** Address, gateway and mask: those that were set, and those that the port got. */
  fixed = [192, 168, 1, 50, 192, 168, 1, 1, 255, 255, 255, 0]
  dynamic = [...none, ...none, ...none]

  readonly properties: Record<number, Property> = {
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY]: {
      get: () => [this.isPreferred],
      set: ([isPreferred]) => {
        this.isPreferred = isPreferred
        return [OK, isPreferred]
      },
    },
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION]: {
      get: () => [this.dhcp, ...this.fixed, ...this.dynamic],
      set: ([dhcp, ...addresses]) => {
        const isRefused = addresses.length !== this.fixed.length
        if (!isRefused) Object.assign(this, { dhcp, fixed: addresses })
        return [Number(isRefused), this.dhcp, ...this.fixed]
      },
    },
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_STATUS]: { get: () => [1] },
  }
}
