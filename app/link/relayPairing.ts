import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
import type { OwnListeners } from './relayEvents'
import type { WebSocketSvc } from './webSocketSvc'

/** In ms: how long a phone waits to be let in before it introduces itself again. */
const PATIENCE = 10_000

const messages = {
  // The two blanks are in the text.
  refused:
    "Your devices credentials don't match what the server was expecting.  To verify your device is authorized please connect locally. (Go to Settings, Network Settings, then Configure Paired Devices)",
  notFound:
    "The module you are paired with is not connected to the cloud server. Please connect locally and verify your module's internet connection.",
  offline: 'Your module was disconnected from the server.',
}

/** The relay server lets a phone in that knows the coach's id and PIN. */
export const relayPairing = {
  /** Without a PIN, that of the paired module is taken. */
  pair(this: WebSocketSvc, coachId: string | null, pin?: string | null): void {
    if (!coachId || !this.isConnected) return
    this.authenticating = true
    this.offeredCoachId = coachId
    this.offeredPin = pin || this.services.Settings.blePinCode
    const coachPassword = this.offeredPin ? sixDigits(this.offeredPin) : undefined
    this.emit('attemptPairing', { channel: coachId.toUpperCase(), coachPassword })
  },

  /** Has the relay server forget this phone. */
  unPair(this: WebSocketSvc): void {
    this.emit('ackRemovePair', { deviceKey: this.services.SocketSvc.getDevice().deviceUUIDKey })
    removed(this)
  },

  /** Keeps other phones out while the module updates its firmware. */
  blockRemoteConnection(this: WebSocketSvc): void {
    say(this, 'blockRemoteConnection')
  },

  /** Lets them in again: as soon as there is a way to the relay server, even if the panel was restarted meanwhile. */
  unblockRemoteConnection(this: WebSocketSvc): void {
    say(this, 'unblockRemoteConnection')
  },
}

function say(link: WebSocketSvc, request: WebSocketSvc['unsaid']): void {
  const { Settings } = link.services
  Settings.blockedCoach ??= Settings.coachId
  if (!Settings.blockedCoach) return
  link.unsaid = request
  link.openConnection()
}

/** Answers who is there. What this phone has to say comes first; only then does it want to be let in. */
function identify(link: WebSocketSvc): void {
  const { Settings } = link.services
  const { unsaid } = link
  if (unsaid) {
    link.emit(unsaid, { channel: Settings.blockedCoach })
    link.unsaid = undefined
    if (unsaid === 'unblockRemoteConnection') Settings.blockedCoach = null
  } else if (link.active) {
    link.emit('ackIdentity')
    link.pair(Settings.coachId, nextPin(link))
  }
  if (link.active) awaitEntry(link)
  else if (!Settings.blockedCoach) link.closeConnection()
}

/** Has the phone introduce itself again, asked or not, unless it is let in before. */
export function awaitEntry(link: WebSocketSvc): void {
  link.pairingRetry.after(PATIENCE, () => identify(link))
}

/** The phone may have two, of which the module takes one. */
function nextPin({ refusedPins, services }: WebSocketSvc): string | null | undefined {
  const { blePinCode, unconfirmedPin } = services.Settings
  return [blePinCode, unconfirmedPin].find(pin => pin && !refusedPins.has(pin))
}

function accepted(link: WebSocketSvc, coachID: unknown): void {
  link.pairingRetry.stop()
  link.authenticating = false
  if (link.isAuthenticated) return
  link.connectionBlockedDueToFWUpdate = false
  const { Settings, configLoaderSvc } = link.services
  // The relay server need not say which coach it is.
  Settings.coachId = (typeof coachID === 'string' && coachID) || link.offeredCoachId || Settings.coachId
  configLoaderSvc.enterCoach()
  if (link.offeredPin && link.offeredPin === Settings.unconfirmedPin) Settings.blePinCode = link.offeredPin
  link.isAuthenticated = true
  link.listeners.raise('open')
  link.sync()
}

/** The phone connects again and waits for its owner to enter a coach id. */
function removed(link: WebSocketSvc): void {
  const { Settings, backendSvc } = link.services
  link.closeConnection()
  Settings.coachId = null
  backendSvc.errorList = {}
  link.resetSocketRemote()
}

/** Ends the connection. The owner is told why as soon as the link is left. */
function giveUp(link: WebSocketSvc, message: string): void {
  link.moduleAlertMessage = message
  link.moduleNotConnectedToCloud = false
  link.closeConnection()
}

/** Only the local link can help. */
function coachLost(link: WebSocketSvc, message: string): void {
  giveUp(link, message)
  link.services.SocketSvc.setActiveSocket('local')
}

export const pairingListeners: OwnListeners = {
  reqIdentity: identify,
  ackAuthorizationAccepted: (link, { coachID }) => accepted(link, coachID),
  ackAuthorizationRefused(link) {
    const { Settings } = link.services
    // The PIN stays: the relay server may refuse a phone whatever its PIN.
    link.refusedPins.add(link.offeredPin)
    if (Settings.coachId && nextPin(link)) {
      link.closeConnection()
      link.resetSocketRemote()
    } else {
      giveUp(link, messages.refused)
      Settings.coachId = null
    }
  },
  ackRemovePair(link, { deviceKey }) {
    if (deviceKey === link.services.SocketSvc.getDevice().deviceUUIDKey) removed(link)
  },
  coachNotFound: link => coachLost(link, messages.notFound),
  coachOffline: link => coachLost(link, messages.offline),
  connectionBlocked(link) {
    link.connectionBlockedDueToFWUpdate = true
  },
}
