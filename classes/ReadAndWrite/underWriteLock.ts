import type { BleConnection } from '../BLE/BleConnection'
import type { WriteLockType } from '../BLE/BleConstants'
import type { Ticket } from './TicketDispenser'

/** A module that did not hear of the release would stay locked for everybody, but it forgets the lock with its phone. */
export async function releaseOrLeave(connection: BleConnection, ticket: Ticket): Promise<void> {
  try {
    await connection.releaseWriteLock(ticket)
  } catch (error) {
    connection.disconnect()
    throw error
  }
}

/** Runs `write` while the module is locked for all other phones. */
export async function underWriteLock(
  connection: BleConnection,
  ticket: Ticket,
  type: WriteLockType,
  write: () => Promise<void>,
): Promise<void> {
  try {
    await connection.acquireWriteLock(ticket, type)
    await write()
  } catch (error) {
    // The caller gets the first error, not that of the release.
    await releaseOrLeave(connection, ticket).catch(failure => console.error(failure))
    throw error
  }
  await releaseOrLeave(connection, ticket)
}
