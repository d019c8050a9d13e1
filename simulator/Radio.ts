import { BleConstants } from '../classes/BLE/BleConstants'
import { fromText } from './bytes'
import type { Module } from './module/Module'
import type { Session } from './module/Session'

const { halvornService, halvornServiceAdvForward, secureUartRxCharacteristic, secureUartTxCharacteristic } =
  BleConstants

/** What a phone asks of its Bluetooth adapter. */
export interface BleRequest {
  type: string
  message?: { address: string; characteristic?: string; value?: string }
}

const services = [
  {
    uuid: halvornService,
    characteristics: [{ uuid: secureUartRxCharacteristic }, { uuid: secureUartTxCharacteristic }],
  },
]

/** The air between one phone and the module. */
export class Radio {
  #session: Session | undefined
  /** The phone listens to the module. */
  #isSubscribed = false

  constructor(
    readonly module: Module,
    /** Takes an answer, for whatever on the phone waits under the name `type`. */
    readonly answer: (type: string, message: Record<string, unknown>) => void,
  ) {}

  receive({ type, message }: BleRequest): void {
    const { name, address, isInReach } = this.module
    if (!isInReach) return
    if (type === 'scan') {
      const advertisement = advertisementOf(name)
      this.answer('_scanResult', { status: 'scanResult', address, name, rssi: -50, advertisement })
      return
    }
    if (message?.address !== address) return
    const { characteristic, value = '' } = message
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
        this.#confirm(type, { services })
        break
      case 'subscribe':
      case 'unsubscribe':
        this.#isSubscribed = type === 'subscribe' && characteristic === secureUartRxCharacteristic
        this.#confirm(type, { status: `${type}d` }, `[${characteristic}]`)
        break
      case 'write':
        this.#confirm(type)
        if (characteristic === secureUartTxCharacteristic) this.#write(Buffer.from(value, 'base64'))
        break
      default:
        this.#confirm(type)
    }
  }

  /** The phone is gone, or lets go. */
  close(): void {
    if (this.#session) this.module.unlink(this.#session)
    this.#session = undefined
    this.#isSubscribed = false
  }

  #connect(): void {
    const { address } = this.module
    this.close()
    this.#session = this.module.link(
      packet => this.#notify(packet),
      () => this.#lose(),
    )
    const result = this.#session ? { status: 'connected', address } : { error: 'connect', message: 'Too many phones' }
    this.answer('_connectResult', result)
  }

  #lose(): void {
    this.close()
    this.answer('_disconnectResult', { status: 'disconnected', address: this.module.address })
  }

  #notify(packet: Uint8Array): void {
    if (!this.#isSubscribed) return
    const value = Buffer.from(packet).toString('base64')
    this.answer(`_subscribeResult[${secureUartRxCharacteristic}]`, { status: 'subscribedResult', value })
  }

  /** Answers what takes a link. */
  #confirm(type: string, result: Record<string, unknown> = { status: type }, place = ''): void {
    const { address } = this.module
    const failure = { error: type, message: 'Not connected' }
    this.answer(`_${type}Result${place}`, this.#session ? { ...result, address } : failure)
  }

  #write(packet: Uint8Array): void {
    try {
      this.#session?.receive(packet)
    } catch (error) {
      this.module.tell(`a phone loses its link: ${error}`)
      this.#lose()
    }
  }
}

/** In the raw form that Android has: flags, the service that marks a module, and its name. */
function advertisementOf(name: string): string {
  const uuid = Buffer.from(halvornServiceAdvForward.replaceAll('-', ''), 'hex').reverse()
  const structures = [
    [1, 6],
    [7, ...uuid],
    [9, ...fromText(name)],
  ]
  return Buffer.from(structures.flatMap(structure => [structure.length, ...structure])).toString('base64')
}
