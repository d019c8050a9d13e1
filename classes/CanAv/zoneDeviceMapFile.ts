import { messageOf } from '../../common/errors'
import { registry } from '../../common/records'
import { readAvData } from '../AV/AvData'
import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { unlessMissing } from '../ReadAndWrite/unlessMissing'
import { CanAvConstants } from './CanAvConstants'
import { known } from './CanAvProtocol'
import { ensure } from './ensure'
import type { AvDatabaseHeader } from './sectorDatabase'
import type { StoredInstallation } from './storedInstallation'
import { writeAvFile } from './writeAvFile'
import { type AvDeviceEntry, type AvZoneDevices, checkDevice, ZoneDeviceMap } from './ZoneDeviceMap'

const {
  AV_ZONES,
  AV_DEVICES,
  AV_ZONE_DEVICE_MAP_SIZE: SIZE,
  AV_ZONE_DEVICE_MAP_VERSION_CURRENT: VERSION,
  AV_DEVICE_BUFFER_LENGTH: DEVICE_LENGTH,
  MAX_NUMBER_AV_ZONES_PER_COACH: MOST_ZONES,
  ZONE_ID_COACH_MISSING_ZONE: MISSING,
} = CanAvConstants

/** Behind the version and a reserved byte: the block of each zone that the module knows. The blocks come after that. */
const INDICES = CanAvConstants.BYTES_AV_ZONE_DEVICE_MAP_VERSION + CanAvConstants.BYTES_AV_ZONE_DEVICE_MAP_RESERVED
const BLOCKS = INDICES + AV_ZONES.length
const BLOCK_LENGTH = AV_DEVICES.length * DEVICE_LENGTH

/** What a slot without a device has as its address. */
const NOWHERE = '0.0.0.0'

export interface AvZoneDeviceMapRecord {
  ZoneDeviceMap: AvZoneDevices
  /** Of the file that it was read from. */
  version?: number
}

/** The module's list of the devices in each zone, and how it reaches them. */
export const zoneDeviceMapFile = {
  /** Derives the map from what the owner has set up, if there is anything. */
  createAvZoneDeviceMap(this: BleConnection, stored: StoredInstallation): void {
    if (!stored.deviceList) return
    const { zoneDeviceMap } = new ZoneDeviceMap(readAvData(stored).deviceList)
    this._zoneDeviceMap = { ZoneDeviceMap: zoneDeviceMap }
  },

  async validateAvZoneDeviceMap(
    this: BleConnection,
    ticket: Ticket,
    map: AvZoneDeviceMapRecord | undefined,
  ): Promise<void> {
    checkMap(map, this._databaseHeader ?? (await this.avDatabaseHeaderRead(ticket)))
  },

  /**
   * Gives the module a map of what the owner has set up, or without that the one that is kept.
   *
   * When that fails, nothing follows but a line in the log.
   */
  async writeAvZoneDeviceMap(this: BleConnection, ticket: Ticket, stored?: StoredInstallation): Promise<void> {
    try {
      if (stored) {
        this.createAvZoneDeviceMap(stored)
        await this.createAvActivityList(stored)
      }
      console.log('AV Zone Device Map', this._zoneDeviceMap)
      console.log('AV Activity List', this._activityList)
      // Another phone may have changed the database, which the map refers to.
      const header = await this.avDatabaseHeaderRead(ticket)
      checkMap(this._zoneDeviceMap, header)
      await writeMap(this, ticket, this._zoneDeviceMap.ZoneDeviceMap)
      // That of an earlier update is out of date now.
      if (stored) stored.withdrawnMap = undefined
    } catch (error) {
      console.error(`AV Zone Device Map Write (${messageOf(error)})`)
    }
  },

  /** Gives nothing when that fails, and keeps the map that there was. */
  async readAvZoneDeviceMap(this: BleConnection, ticket: Ticket): Promise<AvZoneDeviceMapRecord | undefined> {
    try {
      return await readMap(this, ticket)
    } catch (error) {
      console.error(`AV Zone Device Map Read (${messageOf(error)})`)
      return undefined
    }
  },

  _avDeviceObjectToBuffer(
    this: BleConnection,
    { ip, irPort, id = '' }: AvDeviceEntry,
    buffer: Uint8Array,
    offset = 0,
  ): void {
    buffer.set([...ip.split('.').map(Number), irPort], offset)
    this.writeUInt16(buffer, this._databaseHeader?.data[id] ?? 0, offset + 5)
  },

  _avDeviceBufferToObject(this: BleConnection, buffer: Uint8Array): AvDeviceEntry {
    const sector = this.readUInt16(buffer, 5)
    const [id] = Object.entries(this._databaseHeader?.data ?? {}).findLast(([, begins]) => begins === sector) ?? []
    return { ip: buffer.subarray(0, 4).join('.'), irPort: buffer[4], id }
  },
}

async function readFile(connection: BleConnection, ticket: Ticket): Promise<Uint8Array> {
  const file = await connection.fileRead(ticket, known(connection, 'BULK_FILE_ID_CAN_AV_ZONE_DEVICE_MAP'))
  ensure(file.length === SIZE, `File has ${file.length} bytes`)
  return file
}

/** Reads the module's map and keeps it. Fails where it has none that can be used. */
async function readMap(connection: BleConnection, ticket: Ticket): Promise<AvZoneDeviceMapRecord> {
  const header = await connection.avDatabaseHeaderRead(ticket)
  const file = await readFile(connection, ticket)
  const map = { ZoneDeviceMap: devicesIn(connection, file), version: connection.readUInt16(file) }
  checkMap(map, header)
  console.log('AV Zone Device Map', map)
  connection._zoneDeviceMap = map
  return map
}

/**
 * The devices in the module's map.
 *
 * There are none only where the module says so: it has no such file, one without zones, or no database to which the map
 * could refer. Fails where that can't be read now.
 */
export async function mapOnBoard(connection: BleConnection, ticket: Ticket): Promise<AvZoneDevices | undefined> {
  const file = await unlessMissing(readFile(connection, ticket))
  if (!file?.subarray(INDICES, BLOCKS).some(index => index !== MISSING)) return undefined
  const readHeader = () => connection.avDatabaseHeaderRead(ticket)
  try {
    // What was damaged on its way is whole the second time.
    await readHeader().catch(readHeader)
  } catch (error) {
    if (!(error instanceof Error)) throw error
    console.warn(`The module has no AV Database (${error.message})`)
    return undefined
  }
  return devicesIn(connection, file)
}

/** Gives the module its map back, without the devices whose models its database lacks. What fails can be done again. */
export async function returnMap(
  connection: BleConnection,
  ticket: Ticket,
  stored: StoredInstallation,
  map: AvZoneDevices,
): Promise<void> {
  try {
    const header = await connection.avDatabaseHeaderRead(ticket)
    const zones = Object.entries(map).map(([zone, devices]) => {
      const present = Object.entries(devices).filter(([, { id = '' }]) => Object.hasOwn(header.data, id))
      return [zone, Object.fromEntries(present)]
    })
    connection._zoneDeviceMap = { ZoneDeviceMap: Object.fromEntries(zones) }
    await writeMap(connection, ticket, connection._zoneDeviceMap.ZoneDeviceMap)
    stored.withdrawnMap = undefined
  } catch (error) {
    console.error(`AV Zone Device Map Write (${messageOf(error)})`)
  }
}

/** Leaves the module a map without devices: what the old one refers to is about to change. */
export const withdrawMap = (connection: BleConnection, ticket: Ticket): Promise<void> =>
  writeMap(connection, ticket, {})

/** Zones have their blocks in the order of `AV_ZONES`. */
function writeMap(connection: BleConnection, ticket: Ticket, zones: AvZoneDevices): Promise<void> {
  const file = new Uint8Array(SIZE)
  connection.writeUInt16(file, VERSION, 0)
  let index = 0
  for (const [zoneId, zone] of AV_ZONES.entries()) {
    const devices = zones[zone]
    file[INDICES + zoneId] = devices ? index : MISSING
    if (!devices) continue
    const block = BLOCKS + BLOCK_LENGTH * index
    for (const [deviceId, name] of AV_DEVICES.entries()) {
      if (devices[name]) connection._avDeviceObjectToBuffer(devices[name], file, block + DEVICE_LENGTH * deviceId)
    }
    index++
  }
  return writeAvFile(connection, ticket, 'BULK_FILE_ID_CAN_AV_ZONE_DEVICE_MAP', file)
}

function devicesIn(connection: BleConnection, file: Uint8Array): AvZoneDevices {
  const indices = file.subarray(INDICES, BLOCKS)
  // Of two zones with one block, the later one has it.
  const zonesByIndex = new Map(AV_ZONES.map((zone, zoneId) => [indices[zoneId], zone]))
  zonesByIndex.delete(MISSING)
  const zones: AvZoneDevices = registry()
  for (const [index, zone] of [...zonesByIndex].sort(([one], [other]) => one - other)) {
    zones[zone] = registry()
    for (const [deviceId, name] of AV_DEVICES.entries()) {
      const slot = BLOCKS + BLOCK_LENGTH * index + DEVICE_LENGTH * deviceId
      if (slot >= SIZE) break
      const device = connection._avDeviceBufferToObject(file.subarray(slot, slot + DEVICE_LENGTH))
      if (device.ip !== NOWHERE) zones[zone][name] = device
    }
  }
  return zones
}

/** Fails for a map that the module could not use. */
function checkMap(
  map: AvZoneDeviceMapRecord | undefined,
  { data: sectors }: AvDatabaseHeader,
): asserts map is AvZoneDeviceMapRecord {
  ensure(map?.ZoneDeviceMap, 'No AV Zone-Device Map stored.')
  const zones = Object.entries(map.ZoneDeviceMap)
  ensure(zones.length > 0, 'AV Zone-Device Map has no content.')
  ensure(
    zones.length <= MOST_ZONES,
    `AV Zone-Device Map contains ${zones.length} zones, which exceeds the maximum allowable ${MOST_ZONES} zones per coach.`,
  )
  for (const [zone, devices] of zones.reverse()) {
    ensure(AV_ZONES.includes(zone), `AV Zone-Device Map contains invalid zone ID ${zone}.`)
    const entries = Object.entries(devices)
    ensure(
      entries.length <= AV_DEVICES.length,
      `${zone} zone contains ${entries.length} devices, which exceeds the maximum allowable ${AV_DEVICES.length} devices per zone.`,
    )
    for (const [name, device] of entries.reverse()) {
      const { id } = device
      ensure(AV_DEVICES.includes(name), `${zone} zone contains invalid device ID ${name}.`)
      checkDevice(zone, name, device)
      const isKnown = id !== undefined && Object.hasOwn(sectors, id)
      ensure(isKnown, `${name} device in ${zone} zone contains invalid unique ID ${id}.`)
    }
  }
}
