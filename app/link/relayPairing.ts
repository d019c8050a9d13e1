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
    const password = pin || this.services.Settings.blePinCode
    if (!coachId || !this.isConnected) return
    this.authenticating = true
    const coachPassword = password ? sixDigits(password) : undefined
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
    link.pair(Settings.coachId, Settings.blePinCode)
  }
  if (link.active) awaitEntry(link)
  else if (!Settings.blockedCoach) link.closeConnection()
}

/** Has the phone introduce itself again, asked or not, unless it is let in before. */
export function awaitEntry(link: WebSocketSvc): void {
  link.pairingRetry.after(PATIENCE, () => identify(link))
}

function accepted(link: WebSocketSvc, coachID: unknown): void {
  link.pairingRetry.stop()
  link.authenticating = false
  if (link.isAuthenticated) return
  link.connectionBlockedDueToFWUpdate = false
  if (coachID && typeof coachID === 'string') link.services.Settings.coachId = coachID
  if (link.triesOtherPin) link.services.Settings.unconfirmedPin = null
  link.triesOtherPin = false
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
    const { blePinCode, unconfirmedPin } = Settings
    link.triesOtherPin = unconfirmedPin !== null && !link.triesOtherPin
    if (unconfirmedPin) {
      // Both stay: the relay server may refuse a phone whatever its PIN.
      Settings.blePinCode = unconfirmedPin
      Settings.unconfirmedPin = blePinCode
    }
    if (link.triesOtherPin) {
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
