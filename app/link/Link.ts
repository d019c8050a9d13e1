import type { CanCommand, CanRxFrame, CanTxFrame } from '../../common/can'
import type { Listener } from '../../common/Listeners'
import type { DeviceInformation } from '../../platform/Platform'

export type LinkKind = 'local' | 'remote'

/** One way to the module: over BLE (`bleSocketSvc`) or through the relay server (`webSocketSvc`). */
export interface Link {
  active: boolean
  readonly isConnected: boolean
  readonly isAuthenticated: boolean
  readonly isSynced: boolean
  readonly isReady: boolean
  /** What begins something can leave: no phone keeps the module locked. */
  readonly takesCommands: boolean
  readonly authenticating: boolean
  readonly connecting?: boolean
  readonly isPaired?: boolean
  readonly authenticationLastError?: string | null
  showCoachIdError?: boolean

  /** Receives every list of frames from the module; installed by `SocketSvc`. */
  processCAN: (frames: CanRxFrame[]) => void

  setActive(active: boolean): void
  /** Frames that were handed over before still get out: the last one may be what stops a slide. */
  closeConnection(): void
  // biome-ignore lint/suspicious/noExplicitAny: module name and address on one link, coach id and PIN on the other
  pair(...args: any[]): void
  unPair(): void

  /**
   * A listener gets what the event tells, without its name.
   *
   * A link is "open" as soon as a stop can go out, and then "ready" for everything else.
   */
  on(event: string, listener: Listener): void
  emit(event: string, data?: unknown, callback?: (answer: unknown) => void): void
  emitUnchanged(event: string, data?: unknown, callback?: (answer: unknown) => void): void

  /**
   * Fulfilled when the frame has left. One that cannot leave now fails and never leaves: later it could do harm.
   *
   * A stop waits neither for the sync nor for a lock of the module. What waits for others to leave goes only if it is still
   * wanted then.
   */
  sendCAN(frame: CanTxFrame, isStop?: boolean, isWanted?: () => boolean): Promise<void>
  /** Sends what nobody waits for, each frame when the one before has left: a touch never waits for all of them. */
  sendOneByOne(frames: CanTxFrame[]): Promise<void>
  delayedCAN(command: CanCommand): void
  requestCurrentState(): void
  requestCurrentStateByDgn(dgn: string): void
  getHardwareVersion(): string
  /** The address of this panel, where a link knows it. */
  getIP?(): string
  getServerConnectionStatus(): ServerConnection

  // The local link alone carries the configuration.
  writeConfig?(envelope: string, done: () => void, failed: (error: unknown) => void): void
  requestConfig?(done: (envelope: { data: unknown }) => void, failed: (error: unknown) => void): void
  requestConfigVersion?(done: (onBoard: OnBoard) => void, failed: (error: unknown) => void): void
}

/** What the module has of a configuration. */
export interface OnBoard {
  /** Empty when it has no document. */
  version: string
  /** The filter that belongs to the document is there too, and can be read. */
  hasFilter: boolean
}

export interface ServerConnection {
  status: string
  transport: string
}

/** The phone as the module and the relay server know it. */
export interface PhoneIdentity extends DeviceInformation {
  /** Made once per installation; it outlasts a pairing. */
  deviceUUIDKey: string
  /** The coach at the relay server, once the phone was paired there. */
  coachID: string | null
}
