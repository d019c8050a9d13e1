import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants } from '../BLE/BleConstants'
import { exchange } from './exchange'
import type { LinkEventArgs } from './LinkEvents'
import { twoTexts } from './messageIoRequests'
import type { Ticket } from './TicketDispenser'

const { MESSAGE_IO_ESP_WIFI_PROPERTY_PRIORITY_LIST: PRIORITY_LIST, MESSAGE_IO_ESP_WIFI_PROPERTY_WIFI_CONFIG: SLOTS } =
  BleConstants

/** A network as far as the app knows it, with what the module last told of its connection. */
export interface WifiNetwork {
  /** Its slot among the saved networks of the module, 1 to 20; 0 for none. */
  index?: number
  ssid?: string
  passphrase?: string
  isSavedNetwork?: boolean
  connected?: boolean
  status?: string
  reason?: string
  code?: string
}

/** A network that the module has saved. */
export interface SavedWifiNetwork extends WifiNetwork {
  index: number
  isSavedNetwork: true
}

class WifiState {
  _wifiScanActive = false
  /** The saved network that the module was last on, or -1. */
  _wifiConnectedNetworkIndex = -1
  /** In the order in which the module tries them. There is no list until it has been read. */
  _wifiSavedNetworks: SavedWifiNetwork[] | null = null
  /** The network that the module was last told to join, until it is on the list. It has an index once the module named one. */
  _wifiConnectInfo: WifiNetwork | null = null
  /** This phone is writing the order of the networks. */
  _settingWifiPriority = false
}

/** The network that a status is about; `index` is what the status says of it. */
function networkOf(link: BleConnection, index: number | undefined): WifiNetwork {
  const { _wifiSavedNetworks: list, _wifiConnectInfo: asked } = link
  const saved = list?.find(network => network.index === (index ?? link._wifiConnectedNetworkIndex))
  if (index === undefined) return saved ?? { ssid: 'Unknown' }
  link._wifiConnectedNetworkIndex = index
  if (saved) {
    if (saved.ssid === asked?.ssid) {
      saved.passphrase = asked?.passphrase
      link._wifiConnectInfo = null
    }
    return saved
  }
  if (!list) link._emitEvent('getWifiSavedNetworks')
  const joined = asked && (asked.index ?? index) === index ? asked : undefined
  if (index === 0) return { ...joined, index }
  const network = Object.assign(joined ?? {}, { index, isSavedNetwork: true } as const)
  if (!joined) {
    // Another client has added it.
    link._wifiSavedNetworks = null
  } else if (list) {
    list.push(network)
    link._wifiConnectInfo = null
  }
  return network
}

const operations = {
  /** What the scan finds comes as events. */
  async wifiScanStart(this: BleConnection, ticket: Ticket): Promise<void> {
    if (!this._wifiScanActive) await exchange(this, 1, () => this.sendEspWifiScanMessage(ticket), 'wifiScanStart')
  },

  async wifiConnectNew(this: BleConnection, ticket: Ticket, ssid: string, passphrase: string): Promise<void> {
    await this.sendEspWifiConnectNew(ticket, ssid, passphrase)
    this._wifiConnectInfo = { ssid, passphrase }
  },

  wifiConnectManual(this: BleConnection, ticket: Ticket, index: number): Promise<void> {
    return this.sendEspWifiConnectManual(ticket, index)
  },

  getWifiStatus(this: BleConnection, ticket: Ticket): Promise<WifiNetwork> {
    return exchange(this, 1, () => this.sendEspWifiGetStatus(ticket), 'wifiStatus')
  },

  /** The slots of the saved networks, in the order in which the module tries them; 0 for none. */
  getWifiPriorityListIndices(this: BleConnection, ticket: Ticket): Promise<Uint8Array> {
    return exchange(this, 1, () => this.sendEspWifiGetProperty(ticket, PRIORITY_LIST), 'wifiPriorityList')
  },

  async setWifiPriorityListIndices(this: BleConnection, ticket: Ticket, indices: Iterable<number>): Promise<void> {
    this._settingWifiPriority = true
    try {
      const request = () => this.sendEspWifiSetProperty(ticket, PRIORITY_LIST, indices)
      await exchange(this, 1, request, 'wifiPriorityListChanged')
    } finally {
      this._settingWifiPriority = false
    }
  },

  getWifiConfig(this: BleConnection, ticket: Ticket, index: number): Promise<LinkEventArgs<'wifiConfig'>> {
    const request = () => this.sendEspWifiGetProperty(ticket, SLOTS[index])
    return exchange(this, 1, request, 'wifiConfig', network => network.index === index)
  },

  async setWifiConfig(
    this: BleConnection,
    ticket: Ticket,
    index: number,
    ssid: string,
    passphrase: string,
  ): Promise<void> {
    const request = () => this.sendEspWifiSetProperty(ticket, SLOTS[index], twoTexts(ssid, passphrase))
    await exchange(this, 1, request, 'wifiConfigChanged')
  },

  /** Asks the module only when another client may have changed the list. */
  async getWifiSavedNetworks(this: BleConnection, ticket: Ticket): Promise<SavedWifiNetwork[]> {
    if (this._wifiSavedNetworks) return this._wifiSavedNetworks
    const networks: SavedWifiNetwork[] = []
    for (const index of await this.getWifiPriorityListIndices(ticket)) {
      if (index === 0) continue
      const config = await this.getWifiConfig(ticket, index)
      networks.push({ ...config, isSavedNetwork: true, connected: false, status: 'none' })
    }
    this._wifiSavedNetworks = networks
    if (this._wifiConnectInfo?.index !== undefined) this._wifiConnectInfo = null
    await this.getWifiStatus(ticket)
    return networks
  },
}

/** Keeps what the module says of a network, and tells it of that one. */
function wifiStatusReported(
  link: BleConnection,
  { status, index, reason = 'no reason', code = 'unknown' }: LinkEventArgs<'_wifiStatus'>,
): void {
  const network = networkOf(link, index)
  const connected = status !== 'disconnected'
  if (!connected) link._wifiConnectedNetworkIndex = -1
  Object.assign(network, { connected, status, reason, code })
  for (const saved of link._wifiSavedNetworks ?? []) if (saved.ssid !== network.ssid) saved.connected = false
  link._emitEvent('wifiStatus', network)
}

export type WifiApi = typeof operations & WifiState

/** The networks of the module's Wi-Fi processor: those it sees, those it has saved, and the one it is on. */
export const WifiApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new WifiState())
    connection.on('wifiScanStart', () => {
      connection._wifiScanActive = true
    })
    connection.on('wifiScanDone', () => {
      connection._wifiScanActive = false
    })
    connection.on('_wifiStatus', ({ args }) => wifiStatusReported(connection, args))
    connection.on('wifiPriorityListChanged', () => {
      if (!connection._wifiConnectInfo && !connection._settingWifiPriority) connection._wifiSavedNetworks = null
    })
  },
}
