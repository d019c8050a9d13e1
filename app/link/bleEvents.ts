import { authenticationLogUpdated } from '../../classes/BLE/BleAuthenticationLogMixin'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { LinkEventName } from '../../classes/ReadAndWrite/LinkEvents'
import type { WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import type { Listener } from '../../common/Listeners'
import { namedRequests } from './bleRequests'
import type { BleSocketSvc } from './bleSocketSvc'
import type { ServerConnection } from './Link'
import { LOCK_TIME } from './LinkSvc'

/** The events of the connection that the app gets unchanged. */
const passedOn = [
  'fwUpdateStatus',
  'writeLocked',
  'writeLockGranted',
  'writeUnlocked',
  'wifiScanResult',
  'wifiScanDone',
  'wifiStatus',
  'authenticationLogUpdated',
  'authenticationLogCleared',
  'getCurrentStateDone',
  'avDeviceUpdated',
] as const satisfies LinkEventName[]

/** The fields of requests that must not be logged. */
const secrets = new Set(['passphrase', 'username', 'password'])
const withoutSecrets = (field: string, value: unknown) => (secrets.has(field) ? '***' : value)

/** What the app asks of the module by name, and what it hears from it. */
export const bleEvents = {
  on(this: BleSocketSvc, event: string, listener: Listener): void {
    console.log(`bleSocketSvc on: ${event}`)
    this.listeners.on(event, listener)
  },

  off(this: BleSocketSvc, event: string, listener: Listener): void {
    console.log(`bleSocketSvc off: ${event}`)
    this.listeners.off(event, listener)
  },

  /** Hands a request to the module. One that this link does not know is dropped. */
  emit(this: BleSocketSvc, event: string, data?: unknown): void {
    console.log(`bleSocketSvc emit: ${event} ${JSON.stringify(data, withoutSecrets) ?? ''}`)
    if (Object.hasOwn(namedRequests, event)) namedRequests[event](this, data)
  },

  emitUnchanged(this: BleSocketSvc, event: string, data?: unknown): void {
    this.emit(event, data)
  },

  /** Listens to the module, once for each connection however often it is synced. */
  hearModule(this: BleSocketSvc, connection: BleConnection): void {
    if (this.heard === connection) return
    this.heard = connection
    connection.on('canRx', ({ args }) => this.handleCanRx(args))
    connection.on('serverConnectionStatus', ({ args: { status, transport } }) => {
      Object.assign(this.serverConnection, { status, transport })
    })
    connection.on('authenticationLog', ({ args }) => console.warn(args))
    connection.on('bleBroadcastIn', ({ args }) => console.warn(args))
    connection.on('authenticationLogUpdated', ({ args }) => {
      if (connection.isAuthenticationLoggingSupported) authenticationLogUpdated(connection, args)
    })
    const { SocketSvc } = this.services
    connection.on('writeLocked', () => {
      SocketSvc.endTouch()
      // Nobody can use a key until the other phone is done. Another connection knows nothing of a lock.
      this.foreignLock.after(LOCK_TIME, () => connection.disconnect())
    })
    connection.on('writeLockGranted', () => SocketSvc.endTouch())
    connection.on('writeUnlocked', () => this.foreignLock.stop())
    connection.on('writeLocked', ({ args }) => this.avDataLocked(args))
    connection.on('writeUnlocked', ({ args }) => this.avDataUnlocked(args))
    connection.on('writeUnlocked', ({ args }) => this.configUnlocked(args))
    connection.on('wifiPriorityListChanged', () => {
      // What another client has changed, the connection has just forgotten.
      if (!connection._wifiSavedNetworks) this.listeners.raise('savedNetworksChanged')
    })
    for (const event of passedOn) connection.on(event, ({ args }) => this.listeners.raise(event, args))
  },

  /** Names the module's way to the internet. */
  showNetwork(this: BleSocketSvc, networks: WifiNetwork[]): void {
    this.connectedNetwork = networks.find(network => network.connected) ?? this.connectedNetwork
    const isWired = this.serverConnection.transport === 'ethernet'
    this.networkConnection = isWired ? 'Ethernet' : (this.connectedNetwork.ssid ?? 'Unknown')
  },

  /** Kept up to date as long as the link is open. */
  getServerConnectionStatus(this: BleSocketSvc): ServerConnection {
    return this.serverConnection
  },
}
