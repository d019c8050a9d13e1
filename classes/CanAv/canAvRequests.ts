/*
 * Sends requests to the module and waits for the matching reply, all through `ask`, which turns a
 * refusal into a thrown code. The methods differ in their request, their reply and how long they
 * wait, and those on sectors get more patience where storage is read, written or erased. The
 * handler at the end works the other way round: it takes a change that the module reports and
 * brings the stored zone-device map up to date, or has the map read if there is none.
 */
import type { BleConnection } from '../BLE/BleConnection'
import { exchange } from '../ReadAndWrite/exchange'
import type { LinkEventArgs, LinkEventName } from '../ReadAndWrite/LinkEvents'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { CanAvConstants } from './CanAvConstants'
import {
  type AvDeviceId,
  type AvDeviceUpdate,
  type CanAvProtocol,
  type CanAvReply,
  known,
  successCode,
} from './CanAvProtocol'
import { checkDevice } from './ZoneDeviceMap'

const { AV_ZONES, AV_DEVICES } = CanAvConstants

/** In multiples of the usual time-out: what the module needs for a block, or to erase a sector. */
const STORING = 3

type RequestName = Extract<keyof CanAvProtocol, `send${string}`>
/** With the ticket first. */
type Args<Request extends RequestName> = Parameters<CanAvProtocol[Request]>
/**
 * Maps each event to its own name if its arguments carry an error code, and to `never` otherwise.
 * Looking up all names then leaves the union of the usable ones.
 */
type ReplyName = { [Name in LinkEventName]: LinkEventArgs<Name> extends CanAvReply ? Name : never }[LinkEventName]

/** Fails with the module's code when it refuses. The first reply of its name counts, whoever caused it. */
async function ask<Request extends RequestName, Reply extends ReplyName>(
  connection: BleConnection,
  request: Request,
  args: Args<Request>,
  reply: Reply,
  patience = 1,
): Promise<LinkEventArgs<Reply>> {
  // Both lookups come before the exchange, so a connection that lacks the protocol fails without
  // sending anything.
  const success = successCode(connection)
  const send = known(connection, request) as (...args: unknown[]) => Promise<void>
  const answer = await exchange(connection, patience, () => send.apply(connection, args), reply)
  const { error } = answer as CanAvReply
  // Throws the bare number, not an `Error`, so callers have to compare it with a code.
  if (error !== success) throw error
  return answer
}

/** What the module is asked about its audio-video database. */
export const canAvRequests = {
  async getAvDevice(this: BleConnection, ticket: Ticket, device: AvDeviceId): Promise<void> {
    await ask(this, 'sendGetAvDevice', [ticket, device], 'getAvDeviceReply')
  },

  async setAvDevice(this: BleConnection, ticket: Ticket, device: AvDeviceUpdate): Promise<void> {
    // The version is the current time in ms, as text.
    await ask(this, 'sendSetAvDevice', [ticket, device, String(Date.now())], 'avDeviceUpdated')
  },

  canAvMutexTake(this: BleConnection, ticket: Ticket, type: number): Promise<CanAvReply> {
    return ask(this, 'sendCanAvMutexTake', [ticket, type], 'canAvMutexTakeReply')
  },

  // Needs the same type as the take. The database update also calls it after a take that timed
  // out.
  canAvMutexRelease(this: BleConnection, ticket: Ticket, type: number): Promise<CanAvReply> {
    return ask(this, 'sendCanAvMutexRelease', [ticket, type], 'canAvMutexReleaseReply')
  },

  avDatabaseGetVersion(this: BleConnection, ticket: Ticket): Promise<LinkEventArgs<'avDatabaseGetVersionReply'>> {
    return ask(this, 'sendAvDatabaseGetVersion', [ticket], 'avDatabaseGetVersionReply')
  },

  avDatabaseSectorGetInfo(
    this: BleConnection,
    ...args: Args<'sendAvDatabaseSectorGetInfo'>
  ): Promise<LinkEventArgs<'avDatabaseSectorGetInfoReply'>> {
    return ask(this, 'sendAvDatabaseSectorGetInfo', args, 'avDatabaseSectorGetInfoReply')
  },

  avDatabaseSectorReadBlock(
    this: BleConnection,
    ...args: Args<'sendAvDatabaseSectorReadBlock'>
  ): Promise<LinkEventArgs<'avDatabaseSectorReadBlockReply'>> {
    return ask(this, 'sendAvDatabaseSectorReadBlock', args, 'avDatabaseSectorReadBlockReply', STORING)
  },

  /** `crc` is that of this block alone. */
  avDatabaseSectorWriteBlock(
    this: BleConnection,
    ...args: Args<'sendAvDatabaseSectorWriteBlock'>
  ): Promise<CanAvReply> {
    return ask(this, 'sendAvDatabaseSectorWriteBlock', args, 'avDatabaseSectorWriteBlockReply', STORING)
  },

  // Clears the whole sector of 4096 bytes, so blocks that are to stay must be written again.
  avDatabaseSectorErase(this: BleConnection, ticket: Ticket, sector: number): Promise<CanAvReply> {
    return ask(this, 'sendAvDatabaseSectorErase', [ticket, sector], 'avDatabaseSectorEraseReply', STORING)
  },

  avGetPowerStates(this: BleConnection, ticket: Ticket): Promise<CanAvReply> {
    return ask(this, 'sendAvGetPowerStates', [ticket], 'avGetPowerStatesReply')
  },

  /** The module has another device in its zone-device map: this phone or another one has set it. */
  _handleAvDeviceUpdated(this: BleConnection, { zoneIdCAN, deviceIdCAN, device }: AvDeviceUpdate): void {
    const zones = this._zoneDeviceMap?.ZoneDeviceMap
    const zone = nameAt(AV_ZONES, zoneIdCAN)
    const name = nameAt(AV_DEVICES, deviceIdCAN)
    if (!zones) {
      console.warn('No AV Zone-Device Map stored.')
      // The reported entry is dropped here, as the read asks for the whole map. The handler
      // doesn't wait for it.
      this.takeTicket(ticket => this.readAvZoneDeviceMap(ticket))
    } else if (!zone) {
      console.warn('CAN Zone ID exceeds maximum allowable zone ID.')
    } else if (!name) {
      console.warn('CAN Device ID exceeds maximum allowable device ID.')
    } else if (!zones[zone]) {
      console.warn('Zone with CAN Zone ID does not exist on this coach.')
    } else {
      // Throws for a port outside 1 to 3 or an invalid IP, which keeps the old entry.
      checkDevice(zone, name, device)
      // Replaces the entry as a whole, so an `id` missing from the update is gone afterwards. Zone
      // 1 with device 5 sets "Blu-ray 1" in "Front". The copy keeps the map apart from the event's
      // object.
      zones[zone][name] = { ...device }
    }
  },
}

/** Nothing for an id that is none: it comes from outside. */
const nameAt = (names: readonly string[], id: number): string | undefined =>
  Number.isInteger(id) ? names[id] : undefined
