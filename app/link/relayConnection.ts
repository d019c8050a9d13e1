import type { OwnListeners } from './relayEvents'
import { awaitEntry } from './relayPairing'
import type { WebSocketSvc } from './webSocketSvc'

/** So many connections are opened in a row before the next one waits. */
const BURST = 15
/** In ms. Each wait is longer than the one before, up to the long one: without internet, a phone may try for hours. */
const PAUSE = 1000
const LONG_PAUSE = 10_000

/** From an address to an open connection, and back. */
export const relayConnection = {
  setActive(this: WebSocketSvc, active: boolean): void {
    this.active = active
    if (active) {
      this.openings = 0
      this.refusedPins.clear()
      this.unreadySince = performance.now()
      // What this link has to tell ends with a way to reconnect, not with an update.
      this.moduleNotConnectedToCloud = false
    } else {
      this.lookout.stop()
      this.alertFunction(this.moduleAlertMessage)
      this.closeConnection()
    }
    this.resetSocketRemote()
  },

  /** Connects anew, as long as the app uses this link or has something to say. */
  resetSocketRemote(this: WebSocketSvc): void {
    if (this.active) {
      this.peace.after(PAUSE, () => {
        if (this.isConnected) this.openings = 0
      })
      const pause = PAUSE * Math.max(0, this.openings - BURST + 1)
      this.opening.after(Math.min(pause, LONG_PAUSE), () => this.openConnection())
    } else if (this.unsaid) {
      this.opening.after(LONG_PAUSE, () => this.openConnection())
    }
  },

  openConnection(this: WebSocketSvc): void {
    const { RootState, build, platform } = this.services
    this.closeConnection()
    this.openings++
    const server = RootState.serverSelection === 'dev' ? build.developmentRelayServer : build.relayServer
    // What is lost is opened here again, not by the socket: that would send late what it could not send in time.
    this.socket = platform.openSocket(server, { forceNew: true })
    for (const event of this.heard) this.hear(event)
  },

  /** Frames that wait leave first, if they can. */
  closeConnection(this: WebSocketSvc): void {
    const { RootState, Settings } = this.services
    const { socket } = this
    this.opening.stop()
    this.pairingRetry.stop()
    for (const pump of Object.values(this.pumps)) {
      if (socket?.connected) pump.flush()
      else pump.drop('Disconnected')
    }
    if (socket?.connected) this.leave(Settings.coachId)
    socket?.off()
    socket?.close()
    this.socket = undefined
    RootState.vardaneServerConnection = false
    this.isConnected = false
    this.authenticating = false
    if (this.isSynced) this.unreadySince = performance.now()
    this.isAuthenticated = false
    this.isSynced = false
    // Another connection knows nothing of a lock.
    this.foreignLock.stop()
    this.messageIoApi.writeLocked = false
    this.bleVersion = ''
    this.stmVersion = ''
    this.wifiVersion = ''
    this.hwVersion = ''
    this.avDataVersion = ''
    this.gcDeviceList.clear()
    for (const fail of this.unanswered) fail('Disconnected')
  },

  /** Shows a text to the owner, or takes the last one away. */
  alertFunction(this: WebSocketSvc, message = ''): void {
    this.moduleAlertMessage = message
    this.moduleAlert = message !== ''
  },
}

function lost(link: WebSocketSvc): void {
  link.closeConnection()
  link.resetSocketRemote()
}

export const connectionListeners: OwnListeners = {
  connect(link) {
    link.services.RootState.vardaneServerConnection = true
    if (link.active) link.alertFunction()
    link.isConnected = true
    awaitEntry(link)
  },
  connect_error: lost,
  disconnect: lost,
}
