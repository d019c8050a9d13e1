import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { CanAvConstants } from './CanAvConstants'
import { ensure } from './ensure'
import { bodySpan, CrcMismatch, checkCrc, headerSpan } from './sectorDatabase'
import type { StoredInstallation } from './storedInstallation'
import { mapOnBoard, returnMap, withdrawMap } from './zoneDeviceMapFile'

const {
  AV_DATABASE_HEADER_HEADER_SIZE: HEAD_SIZE,
  AV_MUTEX_TYPE: { UPDATE },
} = CanAvConstants

/** A new database. */
export interface AvDatabaseUpdate {
  paramsBody: { size: number; data: Uint8Array }
  /** The whole header: its head, and then its entries. */
  paramsHeader: { size: number; data: Uint8Array }
  /** What the body is checked by. */
  paramsBodyRead: { size: number; crc: number }
}

export const databaseUpdate = {
  /**
   * Gives the module a new database.
   *
   * Without its header the module has none: that goes first and comes last, so nothing can be left of two databases.
   * The devices of its map stay the same, as far as the new database has their models; where it has none, those that the
   * owner has set up go there.
   */
  async avDatabaseReadAndWrite(
    this: BleConnection,
    ticket: Ticket,
    update: AvDatabaseUpdate,
    stored: StoredInstallation,
  ): Promise<void> {
    checkUpdate(update)
    await whileUpdating(this, ticket, async () => {
      // An update before this one may have failed before the module had its map back.
      const map = (await mapOnBoard(this, ticket)) ?? stored.withdrawnMap
      stored.withdrawnMap = map
      try {
        // Its sectors will be those of other devices.
        await withdrawMap(this, ticket)
        await replaceDatabase(this, ticket, update)
      } finally {
        if (map) await returnMap(this, ticket, stored, map)
        else await this.writeAvZoneDeviceMap(ticket, stored)
      }
    })
  },
}

async function replaceDatabase(
  connection: BleConnection,
  ticket: Ticket,
  { paramsBody, paramsHeader, paramsBodyRead }: AvDatabaseUpdate,
): Promise<void> {
  await connection.avDatabaseHeaderErase(ticket)
  await connection.avDatabaseBodyWrite(ticket, paramsBody.size, paramsBody.data)
  await connection.avDatabaseHeaderWrite(ticket, paramsHeader.size, paramsHeader.data)
  try {
    await connection.avDatabaseBodyRead(ticket, paramsBodyRead.size, paramsBodyRead.crc)
  } catch (error) {
    if (error instanceof CrcMismatch) await connection.avDatabaseHeaderErase(ticket)
    throw error
  }
  await connection.avDatabaseHeaderRead(ticket)
}

/** Fails for what could not be read back, before anything is erased for it. */
function checkUpdate({ paramsBody, paramsHeader, paramsBodyRead }: AvDatabaseUpdate): void {
  const isWhole = [paramsBody, paramsHeader].every(({ size, data }) => size === data.length)
  ensure(isWhole && paramsHeader.size >= HEAD_SIZE && paramsBodyRead.size === paramsBody.size, 'Invalid database size')
  bodySpan(paramsBody.size)
  headerSpan(paramsHeader.size - HEAD_SIZE)
  checkCrc(paramsBody.data, paramsBodyRead.crc)
}

/** Keeps the module and other phones from the database meanwhile. */
async function whileUpdating(connection: BleConnection, ticket: Ticket, update: () => Promise<void>): Promise<void> {
  const release = () => connection.canAvMutexRelease(ticket, UPDATE)
  try {
    await connection.canAvMutexTake(ticket, UPDATE)
  } catch (error) {
    // The module may have granted it all the same.
    if (error === 'Timeout') await release()
    throw error
  }
  try {
    await update()
    await release()
  } catch (error) {
    // Again, if it was the release that failed: no other phone could update the module.
    await release()
    throw error
  }
}
