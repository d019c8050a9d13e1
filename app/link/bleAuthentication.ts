import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { LockOutTime } from '../../classes/ReadAndWrite/LinkEvents'
import { messageOf } from '../../common/errors'
import type { BleSocketSvc } from './bleSocketSvc'

/** The PIN by which the module knows its owner. It never gets into the log. */
export const bleAuthentication = {
  /**
   * Proves to the module that the phone knows its PIN, six digits, and then syncs.
   *
   * It never fails: `isAuthenticated` and `authenticationLastError` tell the result.
   */
  async bleAuthenticatePin(this: BleSocketSvc, pin: string): Promise<void> {
    // A second attempt with the same PIN would count as another wrong one.
    if (this.authenticating) return
    this.authenticationLastError = 'none'
    if (this.isAuthenticated) return
    const connection = this.openConnection()
    if (!connection) {
      this.authenticationLastError = 'Disconnected'
      return
    }
    this.authenticating = true
    this.authenticationLastError = ''
    try {
      await connection.authenticate(pin)
      if (connection === this.connection) this.pinAccepted(connection, pin)
    } catch (error) {
      if (connection === this.connection) this.authenticationFailed(messageOf(error))
    }
    if (connection !== this.connection) return
    this.authenticating = false
    this.services.RootState.apply()
    if (this.isAuthenticated && !this.isSynced) await this.sync()
  },

  /** The module is paired from now on. */
  pinAccepted(this: BleSocketSvc, { name, address }: BleConnection, pin: string): void {
    const { Settings, RootState } = this.services
    this.lockOut.stop()
    Settings.blePairedDeviceName = name
    Settings.blePairedDevice = address
    Settings.blePinCode = pin
    Settings.coachId = name.toUpperCase().replace('VARD-', 'VARDANE-')
    // `closeConnection` was called while the module checked the PIN. If the link is in use again, it connects anew.
    if (!this.authenticating) {
      if (this.active && RootState.appState) this.connectPaired()
      return
    }
    this.listeners.raise('pinAuthPass', pin)
    this.isAuthenticated = true
    RootState.checkConnectionsForFwPage()
  },

  authenticationFailed(this: BleSocketSvc, error: string): void {
    this.authenticationLastError = error
    this.lockOut.stop()
    if (error === 'Invalid Pin' || error === 'Reject Pin') this.startLockOut()
    else this.closeConnection()
  },

  /** Counts down the time until the module takes another PIN. */
  startLockOut(this: BleSocketSvc): void {
    this.pinCountdownMinutes = this.lockOutTime.minutes
    this.pinCountdownSeconds = this.lockOutTime.seconds
    this.lockOut.every(1000, () => {
      if (this.pinCountdownSeconds > 0) {
        this.pinCountdownSeconds--
      } else if (this.pinCountdownSeconds === 0 && this.pinCountdownMinutes > 0) {
        this.pinCountdownMinutes--
        this.pinCountdownSeconds = 59
      } else {
        this.lockOut.stop()
      }
    })
  },

  forgetRefusal(this: BleSocketSvc): void {
    this.lockOut.stop()
    this.pinCountdownMinutes = 0
    this.pinCountdownSeconds = 0
    this.authenticationLastError = ''
  },

  /** To be called once for each connection. */
  listenForRefusals(this: BleSocketSvc, connection: BleConnection): void {
    connection.on('pinAuthFail', ({ args }) => this.pinRefused(args))
    connection.on('pinAuthDeny', ({ args }) => this.pinRefused(args))
  },

  /** The module is no longer paired: it wants the PIN from its owner. */
  pinRefused(this: BleSocketSvc, time: LockOutTime | undefined): void {
    const { Settings, RootState } = this.services
    const number = (digits = '-1') => Number.parseInt(digits, 10)
    this.lockOutTime = { minutes: number(time?.minutes), seconds: number(time?.seconds) }
    Settings.blePinCode = null
    this.isAuthenticated = false
    this.authenticating = false
    this.authenticationLastError = ''
    RootState.apply()
  },

  /** Gives the module a new PIN. `changed` is called once the module has confirmed it. */
  async bleSetPin(this: BleSocketSvc, pin: string, changed?: (pin: string) => void): Promise<void> {
    await this.inTurn((ticket, connection) => connection.setPin(ticket, pin))
    changed?.(pin)
  },
}
