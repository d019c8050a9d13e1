import type { Timers } from '../../common/timers'
import type { WriteLockType } from '../BLE/BleConstants'
import type { LinkEventArgs, LinkEventHandler, LinkEventName } from './LinkEvents'
import type { Ticket, TicketHolder } from './TicketDispenser'

/** A link object as the operations see it that are added to it: a BLE connection, or its counterpart over the relay. */
export interface ModuleLink {
  readonly timers: Timers
  /** How the module speaks over BLE. */
  readonly type?: string

  // What the module last told. A version is a number, so that "2.9" is above "2.12"; none compares until it has arrived.
  _bleVersion: number
  _stmVersion: number
  _hwVersion: number
  _wifiVersion: number
  /** Some client holds the module's write lock. */
  writeLocked: boolean
  /** This phone holds it. */
  writeLockGranted: boolean
  writeLockType: WriteLockType | null

  on<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  /** Every declared event whose name the pattern matches. */
  on(event: RegExp, handler: LinkEventHandler): void
  off<Name extends LinkEventName>(event: Name, handler: LinkEventHandler<LinkEventArgs<Name>>): void
  off(event: RegExp, handler: LinkEventHandler): void
  /** Raises an event: every listener has had it when this returns. */
  _emitEvent<Name extends LinkEventName>(name: Name, args?: LinkEventArgs<Name>): void

  takeTicket<Result>(holder: TicketHolder<Result>): Promise<Result>
  /** Sends a message to one of the module's processors. Fulfilled when all of it has been written. */
  _messageIoTx(ticket: Ticket, dest: number, message: ArrayLike<number>): Promise<void>
}

/** Keeps and tells what the module says of its write lock. */
export function writeLockReported(
  link: ModuleLink,
  event: 'writeUnlocked' | 'writeLocked' | 'writeLockGranted',
  lockType: WriteLockType | null,
): void {
  link.writeLocked = event !== 'writeUnlocked'
  link.writeLockGranted = event === 'writeLockGranted'
  link.writeLockType = lockType
  link._emitEvent(event, { lockType })
}
