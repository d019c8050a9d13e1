import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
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
      await this.inTurn((ticket, connection) => this.syncInTurn(ticket, connection))
    } catch (error) {
      console.error(`Failed to sync: ${messageOf(error)}`)
      if (connection === this.connection) this.closeConnection()
    }
  },

  async syncInTurn(this: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
    const { Settings, RootState } = this.services
    this.hearModule(connection)
    // The versions come first: what the connection can do depends on them.
    Settings.bleVersion = await connection.getBleVersion(ticket)
    Settings.stmVersion = await connection.getStmVersion(ticket)
    Settings.wifiVersion = await connection.getWifiVersion(ticket)
    if (connection.isHwVersionSupported) {
      this.hwVersion = await connection.getHwVersion(ticket)
      Settings.hwVersion = this.hwVersion
    }
    this.setServerVersion()
    if (connection.isRegisterGuidSupported) await this.registerPhone(ticket, connection)
    await this.syncFilter(ticket, connection)
    await this.syncAvDataVersion(ticket, connection)
    if (connection.isAuthenticationLoggingSupported) await connection.getAuthenticationLog(ticket)
    this.gcSyncDeviceList(await connection.getGlobalCacheDeviceList(ticket))

    // The link may have been given up meanwhile.
    if (!this.isAuthenticated) throw 'Disconnected'
    this.isSynced = true
    RootState.requestCvs()
    RootState.requestDcLoadStatus2()
    this.emit('getServerConnectionStatus')
    this.listeners.raise('ready', {})
    RootState.apply()
  },

  async registerPhone(this: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
    const { model, deviceUUIDKey } = this.services.SocketSvc.getDevice()
    try {
      await connection.registerGuid(ticket, model, deviceUUIDKey)
      this.tooManyDevices = false
    } catch (refusal) {
      const reason = isRecord(refusal) ? refusal.status : refusal
      if (reason === SLOTS_FULL) {
        this.tooManyDevices = true
        this.deviceRemoved = false
      }
      throw reason
    }
  },
}
