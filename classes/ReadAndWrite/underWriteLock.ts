import type { BleConnection } from '../BLE/BleConnection'
import type { WriteLockType } from '../BLE/BleConstants'
import type { Ticket } from './TicketDispenser'

/** Runs `write` while the module is locked for all other phones. */
export async function underWriteLock(
  connection: BleConnection,
  ticket: Ticket,
  type: WriteLockType,
  write: () => Promise<void>,
): Promise<void> {
  const release = () =>
    connection.releaseWriteLock(ticket).catch(error => {
      // The module would stay locked for everybody, but it forgets the lock together with its phone.
      connection.disconnect()
      throw error
    })
  try {
    await connection.acquireWriteLock(ticket, type)
    await write()
  } catch (error) {
    // The caller gets the first error, not that of the release.
    await release().catch(failure => console.error(failure))
    throw error
  }
  await release()
}
