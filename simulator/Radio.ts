import { BleConstants } from '../classes/BLE/BleConstants'
import { fromText } from './bytes'
import type { Module } from './module/Module'
import type { Session } from './module/Session'

const { halvornService, halvornServiceAdvForward, secureUartRxCharacteristic, secureUartTxCharacteristic } =
  BleConstants

/** What a phone asks of its Bluetooth adapter. */
export interface Request {
  type: string
  message?: { address: string; characteristic?: string; value?: string }
}

/** An answer goes to whatever waits under the name `type`. */
export type Answer = (type: string, message: Record<string, unknown>) => void

/** In the raw form in which Android has it: flags, the service that marks a module, and its name. */
function advertisementOf({ name }: Module): string {
  const uuid = Buffer.from(halvornServiceAdvForward.replaceAll('-', ''), 'hex').reverse()
  const structures = [
    [1, 6],
    [7, ...uuid],
    [9, ...fromText(name)],
  ]
  return Buffer.from(structures.flatMap(structure => [structure.length, ...structure])).toString('base64')
}

/** The air between one phone and the module. */
export class Radio {
  #session: Session | undefined
  /** The phone listens to the module. */
  #isSubscribed = false

  constructor(
    readonly module: Module,
    readonly answer: Answer,
  ) {}

  receive({ type, message }: Request): void {
    const { module, answer } = this
    if (type === 'scan') {
      const { name, address } = module
      const found = { status: 'scanResult', address, name, rssi: -50, advertisement: advertisementOf(module) }
      if (module.isInReach) answer('_scanResult', found)
      return
    }
    if (!message || message.address !== module.address || !module.isInReach) return
    const { address, characteristic } = message
    switch (type) {
      case 'connect':
        this.#connect(address)
        break
      case 'disconnect':
      case 'close':
        this.close()
        answer(`_${type}Result`, { status: type === 'close' ? 'closed' : 'disconnected', address })
        break
      case 'subscribe':
      case 'unsubscribe':
        this.#isSubscribed = type === 'subscribe' && characteristic === secureUartRxCharacteristic
        this.#answerLinked(`_${type}Result[${characteristic}]`, type, { status: `${type}d`, address, characteristic })
        break
      case 'discover':
        this.#answerLinked('_discoverResult', type, { status: 'discovered', address, services })
        break
      case 'write':
        this.#answerLinked('_writeResult', type, { status: 'written', address, characteristic })
        if (characteristic === secureUartTxCharacteristic) this.#write(Buffer.from(message.value ?? '', 'base64'))
        break
      default:
        this.#answerLinked(`_${type}Result`, type, { status: type, address, rssi: -50 })
    }
  }

  /** The phone is gone, or lets go. */
  close(): void {
    if (this.#session) this.module.unlink(this.#session)
    this.#session = undefined
    this.#isSubscribed = false
  }

  #connect(address: string): void {
    this.close()
    this.#session = this.module.link(
      packet => this.#notify(packet),
      () => {
        this.#session = undefined
        this.answer('_disconnectResult', { status: 'disconnected', address })
      },
    )
    if (this.#session) this.answer('_connectResult', { status: 'connected', address })
    else
      this.answer('_connectResult', { error: 'connect', message: 'As many phones are connected as the module takes' })
  }

  #notify(packet: Uint8Array): void {
    if (!this.#isSubscribed) return
    const value = Buffer.from(packet).toString('base64')
    this.answer(`_subscribeResult[${secureUartRxCharacteristic}]`, { status: 'subscribedResult', value })
  }

  #answerLinked(slot: string, operation: string, result: Record<string, unknown>): void {
    this.answer(slot, this.#session ? result : { error: operation, message: 'The module is not connected' })
  }

  #write(packet: Uint8Array): void {
    try {
      this.#session?.receive(packet)
    } catch (error) {
      // The module cannot make sense of this phone any more.
      this.module.tell(String(error))
      this.module.dropLink()
    }
  }
}

const services = [
  {
    uuid: halvornService,
    characteristics: [{ uuid: secureUartRxCharacteristic }, { uuid: secureUartTxCharacteristic }],
  },
]
