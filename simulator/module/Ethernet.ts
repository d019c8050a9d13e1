import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Property } from './Processor'

const { STATUS_OK: OK } = BleConstants

/** What a router gives by DHCP: address, gateway and mask. */
const given = [192, 168, 8, 77, 192, 168, 8, 1, 255, 255, 255, 0]
const nothing = given.map(() => 0)

/** Address, gateway and mask that the module has without DHCP, until somebody gives it others. */
export const fixedAddresses = [192, 168, 1, 50, 192, 168, 1, 1, 255, 255, 255, 0]

/** What the test of the port finds. */
const [FINE, NO_CABLE] = [0, 1]

/** The module's Ethernet port. */
export class Ethernet {
  /** A cable leads to a router. */
  isPlugged = false
  isPreferred = 0
  dhcp = 1
  fixed = fixedAddresses

  readonly properties: Record<number, Property> = {
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY]: {
      get: () => [this.isPreferred],
      set: ([isPreferred]) => {
        this.isPreferred = isPreferred
        return [OK, isPreferred]
      },
    },
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION]: {
      get: () => [this.dhcp, ...this.fixed, ...(this.isPlugged && this.dhcp ? given : nothing)],
      set: ([dhcp, ...addresses]) => {
        const isRefused = addresses.length !== this.fixed.length
        if (!isRefused) Object.assign(this, { dhcp, fixed: addresses })
        return [Number(isRefused), this.dhcp, ...this.fixed]
      },
    },
    [BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_STATUS]: {
      get: () => [this.isPlugged ? FINE : NO_CABLE],
    },
  }
}
