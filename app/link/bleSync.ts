import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
import { isRefusal } from './bleFiles'
import type { BleSocketSvc } from './bleSocketSvc'

/** What the module answers to a phone that finds all its phone slots taken. */
const SLOTS_FULL = 'failed [1]'

/** Brings the panel in step with the module, before anything else may use the link. */
export const bleSync = {
  /** Starts again after a phone slot has become free. */
  async retrySync(this: BleSocketSvc): Promise<void> {
    const { blePinCode } = this.services.Settings
    if (this.isSynced) return
    if (this.isAuthenticated) {
      await this.sync()
    } else if (this.connection?.isConnected && blePinCode) {
      // `closeConnection` has reset the flags, while the connection itself has stayed open.
      this.isConnected = true
      this.idle.stop()
      await this.bleAuthenticatePin(blePinCode)
    }
  },

  /** Ends with the event "ready", or with a closed link. */
  async sync(this: BleSocketSvc): Promise<void> {
    const { connection } = this
    try {
      await this.inTurn((ticket, connection) => syncInTurn(this, ticket, connection))
    } catch (error) {
      console.error(`Failed to sync: ${messageOf(error)}`)
      if (connection === this.connection) this.dropConnection()
    }
  },
}

async function syncInTurn(link: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
  const { Settings, configLoaderSvc } = link.services
  const isRefused = (error: unknown) => isRefusal(connection, error)
  // The module may have got another filter since the last connection.
  link.canPrep = undefined
  link.hearModule(connection)
  // The versions come first: what the connection can do depends on them.
  Settings.bleVersion = await connection.getBleVersion(ticket)
  Settings.stmVersion = await connection.getStmVersion(ticket)
  // The Wi-Fi chip may be broken, and say nothing, while all the rest is well.
  const wifiVersion = await unless(() => connection.isConnected, connection.getWifiVersion(ticket))
  Settings.wifiVersion = wifiVersion ?? Settings.wifiVersion
  if (connection.isHwVersionSupported) {
    link.hwVersion = await connection.getHwVersion(ticket)
    Settings.hwVersion = link.hwVersion
  }
  link.setServerVersion()
  if (connection.isRegisterGuidSupported) await registerPhone(link, ticket, connection)
  await link.syncFilter(ticket, connection)
  await unless(isRefused, link.syncAvDataVersion(ticket, connection))
  if (connection.isAuthenticationLoggingSupported) await unless(isRefused, connection.getAuthenticationLog(ticket))
  const irGateways = await unless(isRefused, connection.getGlobalCacheDeviceList(ticket))

  // The link may have been given up meanwhile.
  if (!link.isAuthenticated) throw 'Disconnected'
  link.isSynced = true
  link.listeners.raise('synced')
  // By now this link has taken over from the remote one, unless something is under way there.
  if (!link.active) return
  link.connectionsInVain = 0
  if (irGateways) link.gcSyncDeviceList(irGateways)
  configLoaderSvc.requestCvs()
  configLoaderSvc.requestDcLoadStatus2()
  link.emit('getServerConnectionStatus')
  link.listeners.raise('ready', {})
}

/** The answer, or nothing where it fails with an error that the panel can live with: what was known then stays. */
async function unless<Result>(
  isBearable: (error: unknown) => boolean,
  answer: Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await answer
  } catch (error) {
    if (!isBearable(error)) throw error
    console.error(`The module does not tell all: ${messageOf(error)}`)
    return undefined
  }
}

async function registerPhone(link: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
  const { model, deviceUUIDKey } = link.services.SocketSvc.getDevice()
  try {
    await connection.registerGuid(ticket, model, deviceUUIDKey)
    link.tooManyDevices = false
  } catch (refusal) {
    const reason = isRecord(refusal) ? refusal.status : refusal
    if (reason === SLOTS_FULL) link.tooManyDevices = link.active
    throw reason
  }
}
