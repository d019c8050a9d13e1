import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { LockOutTime } from '../../classes/ReadAndWrite/LinkEvents'
import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { messageOf } from '../../common/errors'
import { Moment } from '../../common/Moment'
import type { BleSocketSvc } from './bleSocketSvc'

/** The id by which the relay server reaches the coach of a module: "Vard-0042" gives "VARDANE-0042". */
export const coachIdOf = (name: string) => name.toUpperCase().replace('VARD-', 'VARDANE-')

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
      if (connection === this.connection) pinAccepted(this, connection, pin)
    } catch (error) {
      if (connection === this.connection) authenticationFailed(this, messageOf(error), pin)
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

  /**
   * Gives the module a new PIN. `changed` is called once the module has confirmed it.
   *
   * That it still has the old one comes as "pinNotChanged", after a lost link with the next one.
   */
  async bleSetPin(this: BleSocketSvc, pin: string, changed?: (pin: string) => void): Promise<void> {
    const { Settings } = this.services
    // Whatever becomes of the answer, one of the two gets this phone in. Over a lost link, an earlier one may be in doubt.
    Settings.unconfirmedPin ??= sixDigits(pin)
    await this.inTurn(async (ticket, connection) => {
      if (connection.isConnected) Settings.unconfirmedPin = sixDigits(pin)
      try {
        await connection.setPin(ticket, pin)
      } catch (error) {
        // The module may have taken it all the same.
        if (error === 'Timeout' && (await pinOf(connection, ticket)) === sixDigits(pin)) return
        if (connection.isConnected) notChanged(this)
        throw error
      }
    })
    changed?.(pin)
  },
}

function notChanged({ listeners, services }: BleSocketSvc): void {
  services.Settings.unconfirmedPin = null
  listeners.raise('pinNotChanged')
}

/** A module that doesn't tell has to show it at the next handshake. */
async function pinOf(connection: BleConnection, ticket: Ticket): Promise<string> {
  try {
    return await connection.getPin(ticket)
  } catch (error) {
    connection.disconnect()
    throw error
  }
}

/** The module is paired from now on. */
function pinAccepted(link: BleSocketSvc, { name, address }: BleConnection, pin: string): void {
  const { Settings, RootState, configLoaderSvc } = link.services
  link.forgetRefusal()
  Settings.blePairedDeviceName = name
  Settings.blePairedDevice = address
  // Setting it would end the doubt about a new PIN, which is settled below.
  if (Settings.blePinCode !== pin) Settings.blePinCode = pin
  Settings.coachId = coachIdOf(name)
  configLoaderSvc.enterCoach()
  // `closeConnection` was called while the module checked the PIN. If the link is in use again, it connects anew.
  if (!link.authenticating) {
    if (link.active && RootState.appState) link.connectPaired()
    return
  }
  link.isAuthenticated = true
  link.listeners.raise('open')
  link.listeners.raise('pinAuthPass', pin)
  if (Settings.unconfirmedPin) notChanged(link)
  link.checkConnectionsForFwPage()
}

function authenticationFailed(link: BleSocketSvc, error: string, pin: string): void {
  const isRefused = error === 'Invalid Pin' || error === 'Reject Pin'
  if (isRefused) startLockOut(link)
  link.authenticationLastError = error
  // The owner has not entered it. That the module has another one now shows in `hasOtherPin`.
  if (error === 'Invalid Pin' && pin === link.services.Settings.blePinCode) giveUpPin(link)
  // What the owner enters goes over this connection. A PIN that the phone has is tried with the next one, as soon as the
  // module takes any.
  if (!isRefused || link.isPaired) link.dropConnection()
}

/** The module counts on while the phone sleeps. Should the wait end too early, the next refusal tells what is left. */
function startLockOut(link: BleSocketSvc): void {
  const { minutes, seconds } = link.lockOutTime
  link.pinCountdownMinutes = minutes
  link.pinCountdownSeconds = seconds
  link.lockOut.stop()
  const time = 60 * minutes + seconds
  if (!(time > 0)) return
  const since = new Moment()
  link.lockOut.every(1000, () => {
    const left = Math.max(0, time - Math.round(since.atMost / 1000))
    link.pinCountdownMinutes = Math.floor(left / 60)
    link.pinCountdownSeconds = left % 60
    if (left === 0) link.lockOut.stop()
  })
}

/** Comes with every wrong PIN, and also when the module no longer takes the one that it has accepted. */
function pinRefused(link: BleSocketSvc, time: LockOutTime | undefined): void {
  noteLockOut(link, time)
  if (!link.isAuthenticated) return
  link.isAuthenticated = false
  link.isSynced = false
  giveUpPin(link)
  if (link.isPaired) link.dropConnection()
}

/** Unless the phone has another PIN, the module is no longer paired: it wants the PIN from its owner. */
function giveUpPin(link: BleSocketSvc): void {
  const { Settings } = link.services
  Settings.blePinCode = Settings.unconfirmedPin
  link.authenticationLastError = ''
}

function noteLockOut(link: BleSocketSvc, time: LockOutTime | undefined): void {
  const number = (digits = '-1') => Number.parseInt(digits, 10)
  link.lockOutTime = { minutes: number(time?.minutes), seconds: number(time?.seconds) }
}
