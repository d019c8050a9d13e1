import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants } from '../BLE/BleConstants'
import { getEthernetWifiPriority, setEthernetWifiPriority } from './EthernetApiMixin'
import { generalActions } from './GeneralActionsMixin'
import { isIpAddress } from './ipAddress'
import { MessageIoApiMixin } from './MessageIoApiMixin'
import type { StaticEthernetSettings } from './messageIoRequests'
import type { Ticket } from './TicketDispenser'
import { underWriteLock } from './underWriteLock'

const { BULK_FILE_ID_MAC_ADDRESS: MAC_ADDRESS, BULK_FILE_ID_ETHERNET_SETTINGS: SETTINGS } = BleConstants
const { ETHERNET_SETTINGS: LOCK } = BleConstants.WRITE_LOCK_TYPE

/** A second, as a multiple of the usual time-out. */
const SECOND = 0.5
/** In ms: what the module needs to use its new addresses. */
const RESTART = 7000

type EthernetSettings = Omit<StaticEthernetSettings, 'dhcp'>

const ethernetOperations = {
  async getEthernetSettings(this: BleConnection, ticket: Ticket): Promise<EthernetSettings & { macaddress: string }> {
    const mac = await this.fileRead(ticket, MAC_ADDRESS)
    const addresses = await this.fileRead(ticket, SETTINGS)
    const [ipaddress, gateway, netmask] = [0, 4, 8].map(at => addresses.subarray(at, at + 4).join('.'))
    const preferEthernet = await getEthernetWifiPriority(this, ticket, SECOND)
    return { macaddress: Utilities.intToHex([...mac]).join(':'), ipaddress, gateway, netmask, preferEthernet }
  },

  async setEthernetSettings(this: BleConnection, ticket: Ticket, settings: EthernetSettings): Promise<void> {
    const addresses = [settings.ipaddress, settings.gateway, settings.netmask]
    if (!addresses.every(isIpAddress)) throw new Error('Invalid Ethernet Settings')
    await setEthernetWifiPriority(this, ticket, settings.preferEthernet, SECOND)
    await underWriteLock(this, ticket, LOCK, async () => {
      const bytes = Uint8Array.from(addresses.join('.').split('.'), Number)
      await this.fileWrite(ticket, SETTINGS, bytes, String(Date.now()))
    })
    await new Promise<void>(done => this.timers.after(RESTART, done))
  },
}

/**
 * What the first modules do otherwise: they keep their Ethernet settings in a file, and answer within a second.
 *
 * No connection has these by itself: `firstGeneration.EthernetApiMixin.mixin(connection)` gives them to one.
 */
export const firstGeneration = {
  MessageIoApiMixin,
  GeneralActionsMixin: generalActions({ value: SECOND, registration: 2 * SECOND, state: 5 * SECOND }),
  EthernetApiMixin: {
    mixin(connection: BleConnection): void {
      Object.assign(connection, ethernetOperations)
    },
  },
}
