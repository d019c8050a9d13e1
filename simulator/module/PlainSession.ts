import { BleConstants as C } from '../../classes/BLE/BleConstants'
import { fromText, readU16, toText, twoBytes } from '../bytes'
import type { Module } from './Module'
import { PlainFiles } from './PlainFiles'
import { cut, Incoming } from './packets'
import type { Session } from './Session'

const { MESSAGE_IO_ENDPOINT_STM: STM, MESSAGE_IO_ENDPOINT_NRF: NRF, uartRxCharacteristic: UART } = C

const DELIMITER = C.MESSAGE_IO_DELIMITER_BYTE
/** Of a message. */
const start = fromText('Z:')

/** The Bluetooth chip from which on a frame says who has sent it. */
const SENDER_SINCE = 2.07

const lockTypes = Object.values(C.WRITE_LOCK_TYPE)
/** Phones name none to the first modules, whose only lock is that of the configuration. */
const lockId = (name: string) => (lockTypes.find(type => type.name === name) ?? C.WRITE_LOCK_TYPE.CONFIG).id
const lockName = (id: number) => lockTypes.find(type => type.id === id)?.name

/** Messages with the id of a property behind their type. */
const aboutProperties: number[] = [
  C.MESSAGE_IO_TYPE_STM_GET_PROPERTY,
  C.MESSAGE_IO_TYPE_STM_GET_PROPERTY_REPLY,
  C.MESSAGE_IO_TYPE_STM_SET_PROPERTY,
  C.MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED,
]

/** What a phone asks in words. */
const requests: Record<string, (phone: PlainSession, argument: string) => void> = {
  GET_BLE_VERSION: ({ module, say }) => say(`BLE:${module.firmware.ble};`),
  GET_STM_VERSION: ({ module, say }) => say(`STM:${module.firmware.stm};`),
  GET_CURRENT_STATE: ({ ask }) => ask(STM, [...twoBytes(C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER)]),
  DEVICE_LIST({ module, say }) {
    say('DEVICE_LIST_START;')
    for (const address of module.network.irGateways) say(`DEV:${address};`)
    say('DEVICE_LIST_END;')
  },
  WRITE_LOCK: ({ ask }, type) => ask(STM, [...twoBytes(C.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK), lockId(type)]),
  WRITE_UNLOCK: ({ ask }, type) => ask(STM, [...twoBytes(C.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK), lockId(type)]),
  GET_PIN: ({ module, say }) => say(`PIN:${module.guard.pin};`),
  SET_PIN({ module, say }, pin) {
    module.guard.pin = pin
    module.tell(`the PIN is now ${pin}`)
    say(`PIN:${pin};`)
  },
  RESET_DEVICE: ({ ask }) => ask(NRF, [...twoBytes(C.MESSAGE_IO_TYPE_NRF_RESET_DEVICE)]),
}

/** What the main controller says that has a word of its own. */
const words: Record<number, (phone: PlainSession, content: number[]) => void> = {
  [C.MESSAGE_IO_TYPE_STM_CAN_RX]({ module, say }, [low, high, page, sender, ...data]) {
    const from = Number.parseFloat(module.firmware.ble) >= SENDER_SINCE ? [sender] : []
    say(`RX:${toText(Uint8Array.of(page, high, low, ...from, ...data))};`)
  },
  [C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_DONE]: ({ say }) => say('CURRENT_STATE_DONE;'),
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK_REPLY]({ say }, [type, status]) {
    const isGranted = status === C.MESSAGE_IO_STM_WRITE_LOCK_STATUS_LOCK_GRANTED
    say(isGranted ? 'WRITE_LOCK_GRANTED;' : `WRITE_LOCKED:${lockName(type)};`)
  },
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK_REPLY]: ({ say }, [type]) => say(`WRITE_UNLOCKED:${lockName(type)};`),
}

/**
 * The link of a phone to a module with old firmware: words, frames and files, none of it encrypted.
 *
 * The processors behind it are those of every module: words become messages to them, and their messages become words.
 */
export class PlainSession implements Session {
  isOpen = false
  readonly #files = new PlainFiles(
    (packet, characteristic) => this.notify(Uint8Array.from(packet), characteristic),
    message => this.ask(STM, message),
  )
  /** The message that is being received. */
  readonly #message = new Incoming()

  constructor(
    /** The phone's. */
    readonly endpoint: number,
    readonly module: Module,
    readonly notify: (packet: Uint8Array, characteristic: string) => void,
    readonly deliver: (destination: number, message: Uint8Array) => void,
    /** Asked for everything that the phone says: whether the module takes it. */
    readonly isHeard: () => boolean,
  ) {}

  /** Takes a packet that the phone wrote. */
  receive(packet: Uint8Array, characteristic: string = C.uartTxCharacteristic): void {
    if (characteristic === C.bulkDataDataCharacteristic) this.#files.data(packet)
    else if (this.#message.isArriving) this.#message.take(packet)
    else if (!this.isHeard()) this.module.tell('the module ignores a phone')
    else if (characteristic === C.bulkDataCommandCharacteristic) this.#files.command(packet)
    else this.#hear(packet)
  }

  /** The phone gets the 16-bit numbers of a message high byte first. */
  send(source: number, message: number[]): void {
    if (!this.isOpen) return
    const [type, content] = [readU16(message), message.slice(2)]
    if (source === STM && words[type]) {
      words[type](this, content)
    } else if (source !== STM || !this.#files.answer(type, content)) {
      const { length } = message
      this.notify(
        Uint8Array.of(...start, source, DELIMITER, this.endpoint, DELIMITER, length >> 8, length, DELIMITER),
        UART,
      )
      for (const packet of cut(turned(message, aboutProperties.includes(type)))) {
        this.notify(Uint8Array.from(packet), UART)
      }
    }
  }

  say = (text: string): void => this.notify(Uint8Array.from(fromText(text)), UART)

  /** Without the PIN, nobody gets at a processor. */
  ask = (processor: number, message: number[]): void => {
    if (this.isOpen) this.deliver(processor, Uint8Array.from(message))
  }

  #hear(packet: Uint8Array): void {
    const [word, argument = ''] = toText(packet).replace(/;$/, '').split(':')
    if (word === 'Z') {
      const [destination, length] = [packet[4], (packet[6] << 8) | packet[7]]
      if (!length) return
      this.#message.expect(length, bytes => {
        const isAboutProperty = aboutProperties.includes((bytes[0] << 8) | bytes[1])
        this.ask(destination, turned(bytes, isAboutProperty))
      })
    } else if (word === 'TX') {
      const [high, middle, low, ...data] = packet.subarray(3, 14)
      this.ask(STM, [...twoBytes(C.MESSAGE_IO_TYPE_STM_CAN_TX), low, middle, high, ...data])
    } else if (word === 'AUTH_PIN') {
      this.#checkPin(argument)
    } else if (this.isOpen) {
      requests[word]?.(this, argument)
    }
  }

  #checkPin(pin: string): void {
    const { guard } = this.module
    const isRefused = guard.refusal() !== undefined
    this.isOpen = !isRefused && pin === guard.pin
    if (this.isOpen) guard.right()
    else if (!isRefused) guard.wrong(this.endpoint)
    this.say(this.isOpen ? 'PIN_AUTH_PASS;' : 'PIN_AUTH_FAIL;')
  }
}

/** A message with its type, and the id of its property, in the other byte order. */
function turned([a, b, c, d, ...rest]: number[], isAboutProperty: boolean): number[] {
  const id = isAboutProperty ? [d, c] : [c, d]
  return [b, a, ...id, ...rest].filter(byte => byte !== undefined)
}
