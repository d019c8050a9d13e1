import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { underWriteLock } from '../ReadAndWrite/underWriteLock'
import { known } from './CanAvProtocol'

const locks = {
  BULK_FILE_ID_CAN_AV_ZONE_DEVICE_MAP: 'AV_ZONE_DEVICE_MAP',
  BULK_FILE_ID_CAN_AV_ACTIVITY_LIST: 'AV_ZONE_ACTIVITY_LIST',
} as const

/** Writes one of the two files that tell the module what the coach has, under the lock that belongs to it. */
export async function writeAvFile(
  connection: BleConnection,
  ticket: Ticket,
  file: keyof typeof locks,
  bytes: Uint8Array,
): Promise<void> {
  const id = known(connection, file)
  await underWriteLock(connection, ticket, known(connection, locks[file]), async () => {
    await connection.fileWrite(ticket, id, bytes, String(Date.now()))
  })
}
