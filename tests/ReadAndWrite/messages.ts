import type { BleConnection } from '../../classes/BLE/BleConnection'
import { MessageIoApiMixin } from '../../classes/ReadAndWrite/MessageIoApiMixin'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { hex } from '../bytes'

export const aTicket = {} as Ticket

/** A link that only speaks messages: it keeps what it sends, as "02: 01 00 05 01", and the events that it raises. */
export function aMessageLink(type?: BleConnection['type']) {
  const sent: string[] = []
  const events: unknown[][] = []
  const link = {
    type,
    async _messageIoTx(_: Ticket, dest: number, message: Uint8Array) {
      sent.push(`${hex([dest])}: ${hex(message)}`)
    },
    _emitEvent: (...event: unknown[]) => void events.push(event.filter(part => part !== undefined)),
  } as unknown as BleConnection
  MessageIoApiMixin.mixin(link)
  return { link, sent, events }
}
