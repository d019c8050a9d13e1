/*
 * Plays a phone's Bluetooth adapter towards one simulated module. A request comes in through
 * `receive`, and its outcome goes out through `answer` under a name made from the request's type,
 * such as "_connectResult". Connecting opens a session with the module, which takes the packets
 * that the phone writes. Packets from the module reach the phone only on characteristics it has
 * subscribed to. Session and subscriptions end together.
 */
import { BleConstants } from '../classes/BLE/BleConstants'
import { fromText } from './bytes'
import type { Module } from './module/Module'

const { halvornService, halvornServiceAdvForward } = BleConstants

/** What a phone asks of its Bluetooth adapter. */
export interface BleRequest {
  type: string
  message?: { address: string; characteristic?: string; value?: string }
}

/** The ways to and from a module, the one that it answers on first. */
const encrypted = [BleConstants.secureUartRxCharacteristic, BleConstants.secureUartTxCharacteristic]
const plain = [
  BleConstants.uartRxCharacteristic,
  BleConstants.uartTxCharacteristic,
  BleConstants.bulkDataCommandCharacteristic,
  BleConstants.bulkDataDataCharacteristic,
]

/** The air between one phone and the module. */
export class Radio {
  #session: ReturnType<Module['link']>
  /** Where the phone listens to the module. */
  #subscribed = new Set<string>()

  constructor(
    readonly module: Module,
    /** Takes an answer, for whatever on the phone waits under the name `type`. */
    readonly answer: (type: string, message: Record<string, unknown>) => void,
  ) {}

  receive({ type, message }: BleRequest): void {
    const { name, address, isInReach } = this.module
    // Out of reach, a request gets no answer at all, not even a failure.
    if (!isInReach) return
    if (type === 'scan') {
      const advertisement = advertisementOf(name)
      this.answer('_scanResult', { status: 'scanResult', address, name, rssi: -50, advertisement })
      return
    }
    // A scan is dealt with before this check, as it needs no address. Other requests for a
    // different address are dropped silently.
    if (message?.address !== address) return
    const { characteristic = '', value = '' } = message
    switch (type) {
      case 'connect':
        this.#connect()
        break
      case 'disconnect':
      case 'close':
        this.close()
        this.answer(`_${type}Result`, { status: type === 'close' ? 'closed' : 'disconnected', address })
        break
      case 'discover':
        this.#confirm(type, { services: [{ uuid: halvornService, characteristics: this.#characteristics }] })
        break
      case 'subscribe':
      case 'unsubscribe':
        if (type === 'subscribe') this.#subscribed.add(characteristic)
        else this.#subscribed.delete(characteristic)
        // Subscribing to X is answered as "_subscribeResult[X]", the same name under which
        // `#notify` later delivers the packets of X.
        this.#confirm(type, { status: `${type}d` }, `[${characteristic}]`)
        break
      case 'write':
        // Confirmed before the module gets the packet, so that this answer precedes whatever the
        // packet sets off, even the loss of the link.
        this.#confirm(type)
        this.#write(Buffer.from(value, 'base64'), characteristic)
        break
      default:
        this.#confirm(type)
    }
  }

  /** The phone is gone, or lets go. */
  close(): void {
    if (this.#session) this.module.unlink(this.#session)
    this.#session = undefined
    this.#subscribed.clear()
  }

  get #characteristics(): { uuid: string }[] {
    return (this.module.isPlain ? plain : encrypted).map(uuid => ({ uuid }))
  }

  #connect(): void {
    const { address } = this.module
    // A repeated connect gives up the old session before it asks for another, and starts without
    // subscriptions.
    this.close()
    this.#session = this.module.link(
      (packet, characteristic = encrypted[0]) => this.#notify(packet, characteristic),
      () => this.#lose(),
    )
    const result = this.#session ? { status: 'connected', address } : { error: 'connect', message: 'Too many phones' }
    this.answer('_connectResult', result)
  }

  #lose(): void {
    this.close()
    this.answer('_disconnectResult', { status: 'disconnected', address: this.module.address })
  }

  #notify(packet: Uint8Array, characteristic: string): void {
    // Nothing is kept for later: a packet that comes before the phone subscribes is lost.
    if (!this.#subscribed.has(characteristic)) return
    const value = Buffer.from(packet).toString('base64')
    this.answer(`_subscribeResult[${characteristic}]`, { status: 'subscribedResult', value })
  }

  /** Answers what takes a link. */
  #confirm(type: string, result: Record<string, unknown> = { status: type }, place = ''): void {
    const { address } = this.module
    const failure = { error: type, message: 'Not connected' }
    this.answer(`_${type}Result${place}`, this.#session ? { ...result, address } : failure)
  }

  #write(packet: Uint8Array, characteristic: string): void {
    try {
      this.#session?.receive(packet, characteristic)
    } catch (error) {
      // An error while the module takes a packet costs this phone its link, but doesn't reach the
      // caller of `receive`.
      this.module.tell(`a phone loses its link: ${error}`)
      this.#lose()
    }
  }
}

/** In the raw form that Android has: flags, the service that marks a module, and its name. */
function advertisementOf(name: string): string {
  // Bluetooth sends a UUID with its lowest byte first, the reverse of how it is written.
  const uuid = Buffer.from(halvornServiceAdvForward.replaceAll('-', ''), 'hex').reverse()
  const structures = [
    [1, 6],
    [7, ...uuid],
    [9, ...fromText(name)],
  ]
  // Each length counts the type byte and the content but not itself, so [1, 6] becomes 2, 1, 6.
  return Buffer.from(structures.flatMap(structure => [structure.length, ...structure])).toString('base64')
}
