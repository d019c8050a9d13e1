import type { BleConnection } from '../BLE/BleConnection'
import type { WriteLockType } from '../BLE/BleConstants'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import type { AvDeviceEntry } from './ZoneDeviceMap'

/** A device by its places in `AV_ZONES` and `AV_DEVICES`. */
export interface AvDeviceId {
  zoneIdCAN: number
  deviceIdCAN: number
}

/** What the zone-device map is to say of a device. */
export interface AvDeviceUpdate extends AvDeviceId {
  device: AvDeviceEntry
}

/** How a request went, as a code of `MESSAGE_IO_ERROR_CODES_CAN_AV`. */
export interface CanAvReply {
  error: number
}

/** What the module tells of the database's header. */
export interface AvSectorInfo {
  revision: number
  /** Of its entries, in bytes. */
  size: number
  crc: number
  nextFreeSector: number
}

/**
 * How a module with an audio-video database is spoken to: what its connection must have beside the operations.
 *
 * No module has told its numbers yet, and a wrong one would overwrite another of its files.
 */
export interface CanAvProtocol {
  /** The first one means success. */
  MESSAGE_IO_ERROR_CODES_CAN_AV: readonly number[]
  BULK_FILE_ID_CAN_AV_ZONE_DEVICE_MAP: number
  BULK_FILE_ID_CAN_AV_ACTIVITY_LIST: number
  /** The locks of the two files, which are entries of `WRITE_LOCK_TYPE`. */
  AV_ZONE_DEVICE_MAP: WriteLockType
  AV_ZONE_ACTIVITY_LIST: WriteLockType

  sendGetAvDevice(ticket: Ticket, device: AvDeviceId): Promise<void>
  sendSetAvDevice(ticket: Ticket, device: AvDeviceUpdate, version: string): Promise<void>
  sendCanAvMutexTake(ticket: Ticket, type: number): Promise<void>
  sendCanAvMutexRelease(ticket: Ticket, type: number): Promise<void>
  sendAvDatabaseGetVersion(ticket: Ticket): Promise<void>
  sendAvDatabaseSectorGetInfo(ticket: Ticket, sector: number, sectorType: number): Promise<void>
  sendAvDatabaseSectorReadBlock(ticket: Ticket, sector: number, offset: number, size: number): Promise<void>
  sendAvDatabaseSectorWriteBlock(
    ticket: Ticket,
    sector: number,
    offset: number,
    size: number,
    crc: number,
    data: Uint8Array,
  ): Promise<void>
  sendAvDatabaseSectorErase(ticket: Ticket, sector: number): Promise<void>
  sendAvGetPowerStates(ticket: Ticket): Promise<void>
}

/** What the connection has under a name of the protocol. Fails where it has nothing. */
export function known<Name extends keyof CanAvProtocol>(connection: BleConnection, name: Name): CanAvProtocol[Name] {
  const member: Partial<CanAvProtocol>[Name] = connection[name]
  if (member === undefined) throw new Error(`The connection has no ${name}`)
  return member
}

/** The code by which the module says that all went well. */
export const successCode = (connection: BleConnection): number => known(connection, 'MESSAGE_IO_ERROR_CODES_CAN_AV')[0]
