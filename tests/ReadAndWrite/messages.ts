import { vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { MessageIoApiMixin } from '../../classes/ReadAndWrite/MessageIoApiMixin'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { hex, type ScriptedModule } from '../BLE/ScriptedModule'

export const aTicket = {} as Ticket

export const bytes = (text: string): Uint8Array => Uint8Array.from(text.split(' '), byte => Number.parseInt(byte, 16))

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

/** Has the module answer messages, each given as "02: 01 00 05 01", from the processor that they were for. */
export function answer(module: ScriptedModule, answers: Record<string, string | string[]>): void {
  module.takes = (dest, message) => {
    for (const text of [answers[`${hex([dest])}: ${hex(message)}`] ?? []].flat()) module.send(dest, bytes(text))
  }
}

export function quiet(): void {
  for (const level of ['log', 'debug', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
}
