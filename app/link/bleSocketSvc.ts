import { Service } from '../core/Service'
import type { CanCommand, CanRxFrame, CanTxFrame } from '../rvc/can'
import type { Link, LinkHandler, ServerConnection } from './Link'

/** The link to the module over BLE. So far it never connects. */
export class BleSocketSvc extends Service implements Link {
  active = false
  isConnected = false
  isAuthenticated = false
  isSynced = false
  authenticating = false
  processCAN: (frames: CanRxFrame[]) => void = () => {}
  #handlers = new Map<string, LinkHandler[]>()

  get isReady(): boolean {
    return this.isConnected && this.isAuthenticated && this.isSynced
  }

  on(event: string, handler: LinkHandler): void {
    this.#handlers.set(event, [...(this.#handlers.get(event) ?? []), handler])
  }

  emit(_event: string): void {}
  emitUnchanged(_event: string): void {}
  setActive(active: boolean): void {
    this.active = active
  }
  closeConnection(): void {}
  pair(): void {}
  unPair(): void {}
  sendCAN(_frame: CanTxFrame): void {}
  delayedCAN(_command: CanCommand): void {}
  requestCurrentState(): void {}
  requestCurrentStateByDgn(_dgn: string): void {}
  getHardwareVersion(): string {
    return '01.00'
  }
  getServerConnectionStatus(): ServerConnection {
    return { status: 'disconnected', transport: 'none' }
  }
}
