import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { LockOutTime } from '../../classes/ReadAndWrite/LinkEvents'
import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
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
    const isStored = pin === this.services.Settings.blePinCode
    this.authenticating = true
    this.authenticationLastError = ''
    try {
      await connection.authenticate(pin)
      if (connection === this.connection) pinAccepted(this, connection, pin)
    } catch (error) {
      if (connection === this.connection) authenticationFailed(this, messageOf(error), isStored)
    }
    if (connection !== this.connection) return
    this.authenticating = false
    if (this.isAuthenticated && !this.isSynced) await this.sync()
  },

  forgetRefusal(this: BleSocketSvc): void {
    this.lockOut.stop()
    this.pinCountdownMinutes = 0
    this.pinCountdownSeconds = 0
    this.authenticationLastError = ''
  },

  /** To be called once for each connection. */
  listenForRefusals(this: BleSocketSvc, connection: BleConnection): void {
    connection.on('pinAuthFail', ({ args }) => pinRefused(this, args))
    connection.on('pinAuthDeny', ({ args }) => noteLockOut(this, args))
  },

  /** Gives the module a new PIN. `changed` is called once the module has confirmed it. */
  async bleSetPin(this: BleSocketSvc, pin: string, changed?: (pin: string) => void): Promise<void> {
    await this.inTurn(async (ticket, connection) => {
      try {
        await connection.setPin(ticket, pin)
      } catch (error) {
        // The module may have taken it all the same: then no phone would get in with the old one.
        if (error !== 'Timeout' || (await connection.getPin(ticket)) !== sixDigits(pin)) throw error
      }
    })
    changed?.(pin)
  },
}

/** The module is paired from now on. */
function pinAccepted(link: BleSocketSvc, { name, address }: BleConnection, pin: string): void {
  const { Settings, RootState } = link.services
  link.forgetRefusal()
  Settings.blePairedDeviceName = name
  Settings.blePairedDevice = address
  Settings.blePinCode = pin
  Settings.coachId = name.toUpperCase().replace('VARD-', 'VARDANE-')
  // `closeConnection` was called while the module checked the PIN. If the link is in use again, it connects anew.
  if (!link.authenticating) {
    if (link.active && RootState.appState) link.connectPaired()
    return
  }
  link.isAuthenticated = true
  link.listeners.raise('open')
  link.listeners.raise('pinAuthPass', pin)
  link.checkConnectionsForFwPage()
}

function authenticationFailed(link: BleSocketSvc, error: string, isStored: boolean): void {
  link.authenticationLastError = error
  if (error === 'Invalid Pin') {
    startLockOut(link)
    // The owner has not entered it. That the module has another one now shows in `hasOtherPin`.
    if (isStored) link.authenticationLastError = ''
  } else if (error === 'Reject Pin') {
    startLockOut(link)
    // The module takes no PIN for a while, not even the right one.
    if (isStored) link.dropConnection()
  } else {
    link.dropConnection()
  }
}

function startLockOut(link: BleSocketSvc): void {
  link.pinCountdownMinutes = link.lockOutTime.minutes
  link.pinCountdownSeconds = link.lockOutTime.seconds
  link.lockOut.every(1000, () => {
    if (link.pinCountdownSeconds > 0) {
      link.pinCountdownSeconds--
    } else if (link.pinCountdownSeconds === 0 && link.pinCountdownMinutes > 0) {
      link.pinCountdownMinutes--
      link.pinCountdownSeconds = 59
    } else {
      link.lockOut.stop()
    }
  })
}

/** The module is no longer paired: it wants the PIN from its owner. */
function pinRefused(link: BleSocketSvc, time: LockOutTime | undefined): void {
  noteLockOut(link, time)
  link.services.Settings.blePinCode = null
  link.isAuthenticated = false
  link.authenticating = false
  link.authenticationLastError = ''
}

function noteLockOut(link: BleSocketSvc, time: LockOutTime | undefined): void {
  const number = (digits = '-1') => Number.parseInt(digits, 10)
  link.lockOutTime = { minutes: number(time?.minutes), seconds: number(time?.seconds) }
}
