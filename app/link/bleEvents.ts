import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { LinkEventName } from '../../classes/ReadAndWrite/LinkEvents'
import type { BleSocketSvc } from './bleSocketSvc'
import type { LinkHandler, ServerConnection } from './Link'
import { moduleRequests } from './moduleRequests'

/** What the module tells is told to the app as it is. */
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
] as const satisfies LinkEventName[]

/** The fields of requests that nobody but the module may learn. */
const secrets = new Set(['passphrase', 'username', 'password'])
const withoutSecrets = (field: string, value: unknown) => (secrets.has(field) ? '***' : value)

/** What the app asks of the module by name, and what it hears from it. */
export const bleEvents = {
  on(this: BleSocketSvc, event: string, handler: LinkHandler): void {
    console.log(`bleSocketSvc on: ${event}`)
    this.listeners.on(event, handler)
  },

  off(this: BleSocketSvc, event: string, handler: LinkHandler): void {
    console.log(`bleSocketSvc off: ${event}`)
    this.listeners.off(event, handler)
  },

  /** Hands a request to the module. One that this link does not know is dropped. */
  emit(this: BleSocketSvc, event: string, data?: unknown): void {
    console.log(`bleSocketSvc emit: ${event} ${JSON.stringify(data, withoutSecrets) ?? ''}`)
    if (Object.hasOwn(moduleRequests, event)) moduleRequests[event](this, data)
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
    for (const event of passedOn) connection.on(event, ({ args }) => this.listeners.raise(event, args))
  },

  /** Kept up to date as long as the link is open. */
  getServerConnectionStatus(this: BleSocketSvc): ServerConnection {
    return this.serverConnection
  },
}
