import type { Timer, Timers } from '../../common/timers'
import { Utilities } from '../../common/Utilities'
import type { BleError, BleService, Platform } from '../../platform/Platform'
import {
  type ConnectionEvent,
  connectionEvents,
  type LinkEventArgs,
  type LinkEventHandler,
  type LinkEventName,
  LinkEvents,
} from '../ReadAndWrite/LinkEvents'
import type { ModuleLink } from '../ReadAndWrite/ModuleLink'
import { PromiseHelper } from '../ReadAndWrite/PromiseHelper'
import { type Ticket, TicketDispenser, type TicketHolder } from '../ReadAndWrite/TicketDispenser'
import { BleConstants, type WriteLockType } from './BleConstants'
import { ask, logged } from './central'
import type { Capabilities, ConnectionType } from './connectionTypes'
import { PhoneInfo } from './PhoneInfo'
import type { Packet } from './packets'
import { loadSodium, type Sodium } from './sodium'

/** What the link takes from the device that the panel runs on. */
export type LinkPlatform = Pick<Platform, 'ble' | 'device' | 'storage' | 'dialogs'>

export interface BleConnection extends Capabilities {}

/** In ms. */
const CONNECT_TIMEOUT = 5000
const DISCOVER_TIMEOUT = 2000
const SUBSCRIBE_TIMEOUT = 1000

const ignore = () => {}

/** One BLE link to one module, from its first attempt to connect until it is disconnected, which is for good. */
export class BleConnection implements ModuleLink {
  static readonly STATE_INITIALIZED = 'STATE_INITIALIZED'
  static readonly STATE_CONNECTING = 'STATE_CONNECTING'
  static readonly STATE_CONNECTED = 'STATE_CONNECTED'
  static readonly STATE_DISCONNECTING = 'STATE_DISCONNECTING'
  static readonly STATE_DISCONNECTED = 'STATE_DISCONNECTED'
  static readonly EVENT_CONNECTED = 'event.connected'
  static readonly EVENT_DISCONNECTED = 'event.disconnected'
  static readonly CONNECTION_TYPE_UNKNOWN = 'connectionTypeUnknown'
  static readonly CONNECTION_TYPE_LEGACY = 'connectionTypeLegacy'
  static readonly CONNECTION_TYPE_ENCRYPTED = 'connectionTypeEncrypted'

  type: 'connectionTypeUnknown' | ConnectionType['name'] = BleConnection.CONNECTION_TYPE_UNKNOWN
  /** By characteristic: what takes its notifications. */
  rxHandlers = new Map<string, (bytes: Uint8Array) => void>()
  /** There from the first attempt to connect. */
  sodium!: Sodium

  _bleVersion = Number.NaN
  _stmVersion = Number.NaN
  _hwVersion = Number.NaN
  _wifiVersion = Number.NaN
  writeLocked = false
  writeLockGranted = false
  writeLockType: WriteLockType | null = null

  #state: string = BleConnection.STATE_INITIALIZED
  #events = new LinkEvents(Object.keys(connectionEvents))
  #tickets: TicketDispenser
  #phone: PhoneInfo
  /** Fulfilled once connected, however many attempts that takes. */
  #connection: Promise<BleConnection>
  #connected!: (connection: BleConnection) => void
  #givenUp!: (reason: unknown) => void
  /** Fulfilled when the link is closed. */
  #closed = Promise.resolve()
  /** There once somebody has asked to disconnect; fulfilled when the link is closed. */
  #goodbye: Promise<void> | undefined
  /** What the central was asked last. It may never answer once the link is lost. */
  #running: { reject(error: unknown): void } | undefined
  #retry: Timer
  /** The system may remember what services the module had before an update. */
  #clearCache = true

  constructor(
    readonly platform: LinkPlatform,
    readonly timers: Timers,
    readonly name: string,
    readonly address: string,
  ) {
    this.#tickets = new TicketDispenser(timers)
    this.#phone = new PhoneInfo(platform.device)
    this.#retry = timers.create()
    this.#connection = new Promise((resolve, reject) => {
      this.#connected = resolve
      this.#givenUp = reject
    })
    this.#connection.catch(() => {})
  }

  get isInitialized(): boolean {
    return this.#state === BleConnection.STATE_INITIALIZED
  }

  get isConnecting(): boolean {
    return this.#state === BleConnection.STATE_CONNECTING
  }

  get isConnected(): boolean {
    return this.#state === BleConnection.STATE_CONNECTED
  }

  get isDisconnected(): boolean {
    return this.#state === BleConnection.STATE_DISCONNECTED
  }

  /** Connects, and tries again until it has. Fails with "Cancelled" when the link is disconnected first. */
  connect(): Promise<BleConnection> {
    if (this.isInitialized || this.#retry.running) this.#start()
    return this.#connection
  }

  /** Ends the link behind the frames that were handed over before: the last one may be what stops a slide. */
  disconnect(): Promise<void> {
    const close = () => this._disconnectAndClose('Cancelled')
    this.#goodbye ??= this.takeTicket(ticket => this.#tickets.sendLast(ticket, close), true)
    return this.#goodbye
  }

  /** A listener to a connection event that has already happened is called at once, too. */
  on(event: 'event.connected' | 'event.disconnected', handler: (event: ConnectionEvent) => void): void
  on<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  on(event: RegExp, handler: LinkEventHandler): void
  // biome-ignore lint/suspicious/noExplicitAny: the declarations above tell what each event carries
  on(event: string | RegExp, handler: (event: any) => void): void {
    const happened =
      (event === BleConnection.EVENT_CONNECTED && this.isConnected) ||
      (event === BleConnection.EVENT_DISCONNECTED && this.isDisconnected)
    if (happened) handler({ type: event, connection: this })
    this.#events.on(event, handler)
  }

  off(event: 'event.connected' | 'event.disconnected', handler: (event: ConnectionEvent) => void): void
  off<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  off(event: RegExp, handler: LinkEventHandler): void
  // biome-ignore lint/suspicious/noExplicitAny: the declarations above tell what each event carries
  off(event: string | RegExp, handler: (event: any) => void): void {
    this.#events.off(event, handler)
  }

  _emitEvent<Name extends LinkEventName>(name: Name, args?: LinkEventArgs<Name>): void {
    this.#events.raise(name, args)
  }

  /**
   * Runs `holder` when the link is free, or at once if it is urgent. It must not wait for another turn, such as that of
   * `authenticate`.
   */
  takeTicket<Result>(holder: TicketHolder<Result>, isUrgent?: boolean): Promise<Result> {
    return this.#tickets.takeTicket(holder, isUrgent)
  }

  /**
   * Sends a message, packet by packet, as soon as no other one is going out. It needs its turn only to begin with.
   *
   * Each packet is taken from `packets` right before it is written.
   */
  async _send(ticket: Ticket, packets: Iterable<Packet>): Promise<void> {
    if (!this.#tickets.isValidTicket(ticket)) {
      console.error('Invalid Ticket')
      throw 'Invalid Ticket'
    }
    await this.#tickets.sendMessage(ticket, async () => {
      for (const packet of packets) await this.#write(packet)
    })
  }

  /** Ends the link at once. A `connect` that is still waiting fails with the reason. */
  _disconnectAndClose(reason: unknown): Promise<void> {
    if (this.isInitialized || this.isConnecting || this.isConnected) {
      this.#end(() => this.#disconnectAtCentral(), reason)
    }
    return this.#closed
  }

  #start(): void {
    this.#state = BleConnection.STATE_CONNECTING
    this.#retry.stop()
    console.log(`Connecting to ${this.address}`)
    this.#attempt().catch(error => this.#attemptFailed(error))
  }

  async #attempt(): Promise<void> {
    const { ble } = this.platform
    const { address } = this
    const { isAndroid, majorVersion } = this.#phone
    // Much that no panel needs to draw, so the first connection fetches it.
    const [{ findConnectionType }, sodium] = await Promise.all([import('./connectionTypes'), loadSodium()])
    this.sodium = sodium
    await this.#step(CONNECT_TIMEOUT, (done, failed) => {
      ble.connect(report => (report.status === 'connected' ? done(report) : this.#linkLost()), failed, { address })
    })
    if (isAndroid && majorVersion >= 5) {
      await this.#step(null, (done, failed) => {
        ble.requestConnectionPriority(done, failed, { address, connectionPriority: 'high' })
      })
    }
    const clearCache = this.#clearCache && !(isAndroid && majorVersion < 9)
    const { services } = await this.#step<{ services: BleService[] }>(DISCOVER_TIMEOUT, (done, failed) => {
      ble.discover(done, failed, { address, clearCache })
    })
    this.#clearCache = false

    const type = findConnectionType(services)
    this.type = type?.name ?? BleConnection.CONNECTION_TYPE_UNKNOWN
    if (!type) throw 'Unknown Vardane type'
    console.log(type.found)
    this.rxHandlers = new Map(
      type.receives.map(([characteristic, hook]) => [characteristic, bytes => this[hook](bytes)]),
    )
    for (const [characteristic, receive] of this.rxHandlers) await this.#subscribe(characteristic, receive)

    this.#checkConnecting()
    for (const capability of type.mixins) capability.mixin(this)
    this.#state = BleConnection.STATE_CONNECTED
    this.#connected(this)
    this.#events.emit({ type: BleConnection.EVENT_CONNECTED, connection: this })
  }

  async #subscribe(characteristic: string, receive: (bytes: Uint8Array) => void): Promise<void> {
    const { ble } = this.platform
    const where = { address: this.address, service: BleConstants.halvornService, characteristic }
    await this.#step(SUBSCRIBE_TIMEOUT, done => ble.unsubscribe(done, done, where))
    await this.#step(SUBSCRIBE_TIMEOUT, (done, failed) => {
      const report: Parameters<typeof ble.subscribe>[0] = result => {
        if (result.status === 'subscribed') done(result)
        // Before the link is connected, nothing has been asked of the module.
        else if (this.isConnected) receive(Utilities.encodedStringToBytes(result.value))
      }
      ble.subscribe(report, failed, where)
    })
  }

  /** Asks the central for one thing, which has to be there within `ms`. */
  #step<Result>(
    ms: number | null,
    question: (done: (result: Result) => void, failed: (error: BleError) => void) => void,
  ): Promise<Result> {
    this.#checkConnecting()
    const step = new PromiseHelper<BleConnection, Result>(this)
    this.#running = step
    return step.newOrPendingPromise(
      () =>
        new Promise((resolve, reject) => {
          step.keep(resolve, reject)
          if (ms !== null) step.setTimeout(ms)
          question(resolve, error => reject(logged(error)))
        }),
    )
  }

  #checkConnecting(): void {
    if (!this.isConnecting) throw 'disconnected'
  }

  async #attemptFailed(error: unknown): Promise<void> {
    if (!this.isConnecting) return
    console.error(error)
    await this.#disconnectAtCentral()
    if (!this.isConnecting || this.platform.storage.get('activeSvc') === 'remote') return
    this.#retry.after(this.#retryDelay(), () => this.#start())
  }

  /** A phone does not connect again before it has noticed that the link before is gone. */
  #retryDelay(): number {
    const { isAndroid, majorVersion } = this.#phone
    if (isAndroid && majorVersion < 10) return 20_000
    return isAndroid && majorVersion >= 10 ? 5000 : 750
  }

  #linkLost(): void {
    console.log(`Link lost: ${this.address}`)
    if (this.isConnected) this.#end(() => this.#closeAtCentral(), 'Disconnected')
  }

  #end(close: () => Promise<void>, reason: unknown): void {
    this.#state = BleConnection.STATE_DISCONNECTING
    this.#retry.stop()
    this.#running?.reject('disconnected')
    this.#closed = close().then(() => {
      this.#state = BleConnection.STATE_DISCONNECTED
      this.#givenUp(reason)
      this.#events.emit({ type: BleConnection.EVENT_DISCONNECTED, connection: this })
    })
  }

  async #disconnectAtCentral(): Promise<void> {
    const { ble } = this.platform
    await ask(done => ble.disconnect(done, done, { address: this.address }))
    await this.#closeAtCentral()
  }

  async #closeAtCentral(): Promise<void> {
    const { ble } = this.platform
    await ask(done => ble.close(done, done, { address: this.address }))
    await new Promise<void>(done => this.timers.after(Utilities.getRandomIntInclusive(250, 500), done))
  }

  async #write({ characteristic, bytes, isUnconfirmed }: Packet): Promise<void> {
    // By now there may be another connection to the same module, which a packet of this one would confuse.
    if (!this.isConnected) throw 'Disconnected'
    const { ble } = this.platform
    const value = Utilities.bytesToEncodedString(bytes)
    const what = { address: this.address, service: BleConstants.halvornService, characteristic, value }
    if (isUnconfirmed) {
      ble.write(ignore, ignore, { ...what, type: 'noResponse' })
      return
    }
    const written = new Promise((resolve, reject) => {
      this.#running = { reject }
      ble.write(resolve, error => reject(logged(error)), what)
    })
    await written.catch(error => {
      // The module would take the next message for the rest of this one.
      this._disconnectAndClose(error)
      throw new Error(error)
    })
  }
}
