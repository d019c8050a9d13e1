import type { CanCommand, CanRxFrame, CanTxFrame } from '../../common/can'
import { type Listener, Listeners } from '../../common/Listeners'
import { Service } from '../core/Service'
import type { Link, ServerConnection } from './Link'

/** The link to the module through the relay server. So far it never connects. */
export class WebSocketSvc extends Service implements Link {
  active = false
  isConnected = false
  isAuthenticated = false
  isSynced = false
  authenticating = false
  /** The relay server keeps this phone out while the module updates its firmware. */
  connectionBlockedDueToFWUpdate = false
  /** The phone's push registration. */
  registrationId: string | undefined
  processCAN: (frames: CanRxFrame[]) => void = () => {}
  readonly listeners = new Listeners()

  get isReady(): boolean {
    return this.isConnected && this.isAuthenticated && this.isSynced
  }

  on(event: string, listener: Listener): void {
    this.listeners.on(event, listener)
  }

  emit(_event: string): void {}
  emitUnchanged(_event: string): void {}
  setActive(active: boolean): void {
    this.active = active
  }
  closeConnection(): void {}
  pair(): void {}
  unPair(): void {}
  async sendCAN(_frame: CanTxFrame): Promise<void> {
    throw 'No connection to the relay server'
  }
  delayedCAN(_command: CanCommand): void {}
  requestCurrentState(): void {}
  requestCurrentStateByDgn(_dgn: string): void {}
  /** Looks at intervals whether the paired module is in reach over BLE, and goes back to the local link if so. */
  recheckForPairedDevice(): void {}
  /** Keeps other phones off the relay server, as while the module updates its firmware. */
  blockRemoteConnection(): void {}
  unblockRemoteConnection(): void {}
  /** Asks for the module's record of log-ins; it comes as an event. */
  getAuthenticationLog(): void {}
  clearAuthenticationLog(): void {}
  getHardwareVersion(): string {
    return '01.00'
  }
  getServerConnectionStatus(): ServerConnection {
    return { status: 'disconnected', transport: 'none' }
  }
}
