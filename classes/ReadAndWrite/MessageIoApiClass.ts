import type { Timers } from '../../common/timers'
import { Utilities } from '../../common/Utilities'
import {
  type AuthenticationLogApi,
  authenticationLogUpdated,
  BleAuthenticationLogMixin,
} from '../BLE/BleAuthenticationLogMixin'
import { BleConstants, type WriteLockType } from '../BLE/BleConstants'
import { littleEndian } from './byteOrder'
import {
  connectionEvents,
  type LinkEventArgs,
  type LinkEventHandler,
  type LinkEventName,
  LinkEvents,
} from './LinkEvents'
import { type MessageIoApi, MessageIoApiMixin } from './MessageIoApiMixin'
import type { ModuleLink } from './ModuleLink'
import { type Ticket, TicketDispenser, type TicketHolder } from './TicketDispenser'

const {
  MESSAGE_IO_REMOTE_ID_BYTE: ID,
  MESSAGE_IO_DELIMITER_BYTE: DELIMITER,
  MESSAGE_IO_TERMINATOR_BYTE: TERMINATOR,
  MESSAGE_IO_TERMINATOR_LEN: TERMINATOR_LENGTH,
  MESSAGE_IO_REMOTE_HEADER_LENGTH: HEADER_LENGTH,
  MESSAGE_IO_SOURCE_BYTE_INDEX: SOURCE,
  MESSAGE_IO_ENDPOINT_PHONE_REMOTE: PHONE,
} = BleConstants

/** What carries the messages: the link to the relay server. */
interface Relay {
  emit(event: 'messageIo', data: { message: string }): void
}

export interface MessageIoApiClass extends MessageIoApi, AuthenticationLogApi {}

/** Messages to and from the module's processors by way of the relay server, each in a frame of its own as Base64. */
export class MessageIoApiClass implements ModuleLink {
  _bleVersion = Number.NaN
  _stmVersion = Number.NaN
  _hwVersion = Number.NaN
  _wifiVersion = Number.NaN
  writeLocked = false
  writeLockGranted = false
  writeLockType: WriteLockType | null = null

  #events = new LinkEvents(Object.keys(connectionEvents))
  #tickets: TicketDispenser

  constructor(
    readonly timers: Timers,
    readonly relay: Relay,
  ) {
    this.#tickets = new TicketDispenser(timers)
    BleAuthenticationLogMixin.mixin(this)
    MessageIoApiMixin.mixin(this)
    this.on('authenticationLogUpdated', ({ args }) => authenticationLogUpdated(this, args))
  }

  on<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  on(event: RegExp, handler: LinkEventHandler): void
  // biome-ignore lint/suspicious/noExplicitAny: the declarations above tell what each event carries
  on(event: string | RegExp, handler: LinkEventHandler<any>): void {
    this.#events.on(event, handler)
  }

  off<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  off(event: RegExp, handler: LinkEventHandler): void
  // biome-ignore lint/suspicious/noExplicitAny: the declarations above tell what each event carries
  off(event: string | RegExp, handler: LinkEventHandler<any>): void {
    this.#events.off(event, handler)
  }

  _emitEvent<Name extends LinkEventName>(name: Name, args?: LinkEventArgs<Name>): void {
    this.#events.raise(name, args)
  }

  takeTicket<Result>(holder: TicketHolder<Result>): Promise<Result> {
    return this.#tickets.takeTicket(holder)
  }

  /** Fulfilled at once: the relay server confirms nothing. */
  async _messageIoTx(_: Ticket, dest: number, message: ArrayLike<number>): Promise<void> {
    const frame = [ID, DELIMITER, PHONE, DELIMITER, dest, DELIMITER]
    littleEndian.writeUInt16(frame, message.length + TERMINATOR_LENGTH, frame.length)
    frame.push(DELIMITER, ...Array.from(message), TERMINATOR)
    this.relay.emit('messageIo', { message: Utilities.bytesToEncodedString(frame) })
  }

  /** Takes a frame from the relay server. */
  receive(message: string): void {
    const frame = Utilities.encodedStringToBytes(message)
    this._onMessageIoRx(frame[SOURCE], frame.subarray(HEADER_LENGTH, -TERMINATOR_LENGTH))
  }
}
