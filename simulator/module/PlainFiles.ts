import { BleConstants as C } from '../../classes/BLE/BleConstants'
import { fromText, readU32, toText, twoBytes } from '../bytes'
import { cut, Incoming } from './packets'

const { bulkDataCommandCharacteristic: COMMANDS, bulkDataDataCharacteristic: DATA, STATUS_OK: OK } = C
const [COMMA] = fromText(',')

/** The command that each answer of the main controller belongs to. */
const answers: Record<number, number> = {
  [C.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION_REPLY]: C.BULK_COMMAND_READ_VERSION,
  [C.MESSAGE_IO_TYPE_STM_FILE_GET_INFO_REPLY]: C.BULK_COMMAND_READ_CRC,
  [C.MESSAGE_IO_TYPE_STM_FILE_READ_REPLY]: C.BULK_COMMAND_READ,
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_ACK]: C.BULK_COMMAND_WRITE,
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE_ACK]: C.BULK_COMMAND_WRITE_DONE,
  [C.MESSAGE_IO_TYPE_STM_SEND_TCP_REPLY]: C.BULK_COMMAND_TCP_TX,
}

/** How a phone with a plain link gets at the module's files and the coach's network: commands and data go separate ways. */
export class PlainFiles {
  readonly #data = new Incoming()

  constructor(
    readonly notify: (packet: number[], characteristic: string) => void,
    /** Asks the main controller. */
    readonly ask: (message: number[]) => void,
  ) {}

  /** The numbers in a command go high byte first, those in a message to the main controller low byte first. */
  command([id, command, ...numbers]: Uint8Array): void {
    const [first, second] = [0, 4].map(at => numbers.slice(at, at + 4).reverse())
    const ask = (type: number, ...content: number[]) => this.ask([...twoBytes(type), id, ...content])
    const commands: Record<number, () => void> = {
      [C.BULK_COMMAND_READ_VERSION]: () => ask(C.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION),
      [C.BULK_COMMAND_READ_CRC]: () => ask(C.MESSAGE_IO_TYPE_STM_FILE_GET_INFO),
      [C.BULK_COMMAND_READ]: () => ask(C.MESSAGE_IO_TYPE_STM_FILE_READ, ...first),
      [C.BULK_COMMAND_ERASE]: () => this.notify([id, command, OK], COMMANDS),
      [C.BULK_COMMAND_WRITE]: () =>
        this.#data.expect(readU32(second), block => ask(C.MESSAGE_IO_TYPE_STM_FILE_WRITE, ...first, ...block)),
      // The version comes in one packet, however long it is.
      [C.BULK_COMMAND_WRITE_DONE]: () =>
        this.#data.expect(1, version => ask(C.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE, ...second, ...first, ...version)),
      // The address of a device comes first, "192.168.1.70,", and then the text for it.
      [C.BULK_COMMAND_TCP_TX]: () =>
        this.#data.expect(readU32(first), data => {
          const comma = data.indexOf(COMMA)
          const address = toText(data.slice(0, comma)).split('.').map(Number)
          this.ask([...twoBytes(C.MESSAGE_IO_TYPE_STM_SEND_TCP), ...address, ...data.slice(comma + 1)])
        }),
    }
    commands[command]?.()
  }

  data(packet: Uint8Array): void {
    this.#data.take(packet)
  }

  /** Passes an answer of the main controller on, if a command has asked for it. */
  answer(type: number, message: number[]): boolean {
    const command = answers[type]
    // The answer to a text for a device names no file.
    const [id, status, ...content] = command === C.BULK_COMMAND_TCP_TX ? [C.BULK_FILE_ID_TCP, ...message] : message
    if (command === C.BULK_COMMAND_READ) {
      for (const packet of cut(content)) this.notify(packet, DATA)
      this.notify([id, command, status], COMMANDS)
    } else if (command === C.BULK_COMMAND_READ_CRC) {
      // Length and checksum change places.
      this.notify([id, command, status, ...content.reverse()], COMMANDS)
    } else if (command) {
      this.notify([id, command, status, ...content], COMMANDS)
    }
    return command !== undefined
  }
}
