/*
 * Reads and changes the network settings of a module over its Bluetooth connection. The operations
 * are plain functions that take the connection as `this`; the mixin copies them onto a connection
 * object, whose own send and read methods they then call. Each request is paired through
 * `exchange` with the event that answers it, and the steps of one operation run one after another
 * under the same ticket. The choice between Ethernet and WiFi has its own pair of messages, so its
 * two functions are exported and also work without the mixin.
 */
import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants } from '../BLE/BleConstants'
import { exchange } from './exchange'
import { isIpAddress } from './ipAddress'
import type { LinkEventArgs } from './LinkEvents'
import { lastAddresses } from './messageIoReaders'
import type { StaticEthernetSettings } from './messageIoRequests'
import type { Ticket } from './TicketDispenser'

/** The dynamic addresses are those that the module got by DHCP. */
export interface EthernetSettingsRecord {
  macAddress: string
  dhcp: boolean
  dynamicSubnetMask: string
  dynamicGateway: string
  dynamicIpAddress: string
  staticSubnetMask: string
  staticGateway: string
  staticIpAddress: string
  preferEthernet: boolean
}

type EthernetConfiguration = LinkEventArgs<'ethernetConfigurationUpdated'>

const operations = {
  /** Gives the module's whole message, whose byte 4 is 0 where nothing is wrong. */
  getEthernetStatus(this: BleConnection, ticket: Ticket): Promise<Uint8Array> {
    return exchange(this, 1, () => this.sendStmGetEthernetStatus(ticket), 'ethernetStatus')
  },

  async getEthernetSettings(this: BleConnection, ticket: Ticket): Promise<EthernetSettingsRecord> {
    const mac = await this.fileRead(ticket, BleConstants.BULK_FILE_ID_MAC_ADDRESS)
    const request = () => this.sendStmGetEthernetConfiguration(ticket)
    const configuration = await exchange(this, 5, request, 'ethernetConfiguration')
    // The order of the names is the order of the addresses in the reply: three static ones, then
    // three dynamic ones, each as address, gateway, mask. Swapping two names would mix up settings
    // without a type error.
    const [staticIpAddress, staticGateway, staticSubnetMask, dynamicIpAddress, dynamicGateway, dynamicSubnetMask] =
      lastAddresses(configuration, 6)
    const preferEthernet = await getEthernetWifiPriority(this, ticket)
    return {
      macAddress: Utilities.intToHex([...mac])
        .join(':')
        .toUpperCase(),
      dhcp: configuration[4] === 1,
      dynamicSubnetMask,
      dynamicGateway,
      dynamicIpAddress,
      staticSubnetMask,
      staticGateway,
      staticIpAddress,
      preferEthernet,
    }
  },

  /** Fails with the module's answer when it refuses the settings. */
  async setEthernetSettings(
    this: BleConnection,
    ticket: Ticket,
    settings: StaticEthernetSettings,
  ): Promise<EthernetConfiguration & { preferEthernet: boolean }> {
    const { ipaddress, gateway, netmask } = settings
    // Checked before anything is sent, so one malformed address leaves both the preference and the
    // configuration untouched.
    if (![ipaddress, gateway, netmask].every(isIpAddress)) throw new Error('Invalid Ethernet Settings')
    // The preference is settled before the addresses are sent, so a refusal of the addresses comes
    // after this exchange has already completed.
    const preferEthernet = await setEthernetWifiPriority(this, ticket, settings.preferEthernet)
    const request = () => this.sendStmSetEthernetConfiguration(ticket, settings)
    const configuration = await exchange(this, 5, request, 'ethernetConfigurationUpdated')
    if (configuration.error) throw configuration
    return { preferEthernet, ...configuration }
  },
}

export async function getEthernetWifiPriority(link: BleConnection, ticket: Ticket, patience = 5): Promise<boolean> {
  const request = () => link.sendStmGetEthernetWifiPriority(ticket)
  return (await exchange(link, patience, request, 'ethernetSettings')).preferEthernet
}

/** Gives what the module then prefers, if it says so. */
export async function setEthernetWifiPriority(
  link: BleConnection,
  ticket: Ticket,
  preferEthernet: boolean,
  patience = 5,
): Promise<boolean> {
  const request = () => link.sendStmSetEthernetWifiPriority(ticket, preferEthernet)
  const settings = await exchange(link, patience, request, 'ethernetSettingsUpdated')
  // Only a missing value falls back on the one asked for: asked for true and told false gives
  // false, told nothing gives true.
  return Boolean(settings.preferEthernet ?? preferEthernet)
}

export type EthernetApi = typeof operations

/** The settings of the module's Ethernet port. */
export const EthernetApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations)
  },
}
