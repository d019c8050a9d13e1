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
interface EthernetSettingsRecord {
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
  /** Gives the module's whole message. */
  getEthernetConfiguration(this: BleConnection, ticket: Ticket): Promise<Uint8Array> {
    return exchange(this, 5, () => this.sendStmGetEthernetConfiguration(ticket), 'ethernetConfiguration')
  },

  /** Gives the module's whole message, whose byte 4 is 0 where nothing is wrong. */
  getEthernetStatus(this: BleConnection, ticket: Ticket): Promise<Uint8Array> {
    return exchange(this, 1, () => this.sendStmGetEthernetStatus(ticket), 'ethernetStatus')
  },

  /** Fails with the module's answer when it refuses the settings. */
  async setEthernetConfiguration(
    this: BleConnection,
    ticket: Ticket,
    settings: StaticEthernetSettings,
  ): Promise<EthernetConfiguration> {
    const request = () => this.sendStmSetEthernetConfiguration(ticket, settings)
    const configuration = await exchange(this, 5, request, 'ethernetConfigurationUpdated')
    if (configuration.error) throw configuration
    return configuration
  },

  async getEthernetWifiPriority(this: BleConnection, ticket: Ticket): Promise<boolean> {
    const settings = await exchange(this, 5, () => this.sendStmGetEthernetWifiPriority(ticket), 'ethernetSettings')
    return settings.preferEthernet
  },

  /** Gives what the module then prefers, if it says so. */
  async setEthernetWifiPriority(this: BleConnection, ticket: Ticket, preferEthernet: boolean): Promise<boolean> {
    const request = () => this.sendStmSetEthernetWifiPriority(ticket, preferEthernet)
    const settings = await exchange(this, 5, request, 'ethernetSettingsUpdated')
    return Boolean(settings.preferEthernet ?? preferEthernet)
  },

  async getEthernetSettings(this: BleConnection, ticket: Ticket): Promise<EthernetSettingsRecord> {
    const mac = await this.fileRead(ticket, BleConstants.BULK_FILE_ID_MAC_ADDRESS)
    const configuration = await this.getEthernetConfiguration(ticket)
    const [staticIpAddress, staticGateway, staticSubnetMask, dynamicIpAddress, dynamicGateway, dynamicSubnetMask] =
      lastAddresses(configuration, 6)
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
      preferEthernet: await this.getEthernetWifiPriority(ticket),
    }
  },

  async validateEthernetSettings({ ipaddress, gateway, netmask }: StaticEthernetSettings): Promise<void> {
    if (![ipaddress, gateway, netmask].every(isIpAddress)) throw new Error('Invalid Ethernet Settings')
  },

  async setEthernetSettings(
    this: BleConnection,
    ticket: Ticket,
    settings: StaticEthernetSettings,
  ): Promise<EthernetConfiguration & { preferEthernet: boolean }> {
    await this.validateEthernetSettings(settings)
    const preferEthernet = await this.setEthernetWifiPriority(ticket, settings.preferEthernet)
    return { preferEthernet, ...(await this.setEthernetConfiguration(ticket, settings)) }
  },
}

export type EthernetApi = typeof operations

/** The settings of the module's Ethernet port. */
export const EthernetApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations)
  },
}
