/*
 * Turns the activity list into the fixed-size file that the module stores, and back. Creating puts
 * a list derived from the owner's set-up into `_activityList`, writing encodes that one, and
 * reading replaces it with the decoded file. Writing and reading run the same checks against a
 * zone-device map, held or fetched, so a usable map must exist before a list can pass. Names are
 * stored as their places in the constant lists.
 */
import { messageOf } from '../../common/errors'
import { registry } from '../../common/records'
import { readAvData } from '../AV/AvData'
import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import { ActivityList, type AvActivities, type AvActivityItem } from './ActivityList'
import { CanAvConstants } from './CanAvConstants'
import { known } from './CanAvProtocol'
import { ensure } from './ensure'
import type { StoredInstallation } from './storedInstallation'
import { writeAvFile } from './writeAvFile'
import { type AvZoneDevices, ZoneDeviceMap } from './ZoneDeviceMap'

/**
 * These sizes depend on each other: a record is 4 + 10 * 4 = 44 bytes, and the file is 2 + 20 * 44
 * = 882. Changing one means changing the others.
 */
const {
  AV_ZONES,
  AV_DEVICES,
  AV_ACTIONS,
  AV_ACTIVITY_LIST_SIZE: SIZE,
  AV_ACTIVITY_LIST_VERSION_CURRENT: VERSION,
  BYTES_AV_ACTIVITY_LIST_VERSION: FIRST_RECORD,
  AV_ACTIVITY_BUFFER_LENGTH: RECORD_LENGTH,
  AV_ACTIVITY_HEADER_LENGTH: FIRST_ITEM,
  AV_ACTIVITY_ITEM_BUFFER_LENGTH: ITEM_LENGTH,
  MAX_NUMBER_AV_ZONES_PER_COACH: MOST_ZONES,
  MAX_NUMBER_AV_ACTIVITIES_PER_COACH: MOST_ACTIVITIES,
  MAX_NUMBER_AV_ACTIONS_PER_ACTIVITY: MOST_ACTIONS,
} = CanAvConstants

/** In ms: the unit of a delay in the file. */
const DELAY_UNIT = 100

export interface AvActivityListRecord {
  ActivityList: AvActivities
  /** Of the file that it was read from. */
  version?: number
}

/** The module's list of what it does when the owner chooses a device. */
export const activityListFile = {
  /** Derives the list from what the owner has set up, if there is anything, once the command files are there. */
  async createAvActivityList(this: BleConnection, stored: StoredInstallation): Promise<void> {
    if (!stored.deviceList) return
    const { zones, deviceList } = readAvData(stored)
    const list = new ActivityList(zones, deviceList, new ZoneDeviceMap(deviceList), stored.getIRCodes)
    await list.complete
    // Stored unchecked and without a version; the checks come when it is written.
    this._activityList = { ActivityList: list.activityList }
  },

  // Takes the list as an argument, so that a list just read can be checked before it replaces the
  // stored one.
  async validateAvActivityList(
    this: BleConnection,
    ticket: Ticket,
    list: AvActivityListRecord | undefined,
  ): Promise<void> {
    const map = await validMap(this, ticket)
    checkList(list, map)
  },

  async writeAvActivityList(this: BleConnection, ticket: Ticket): Promise<void> {
    const list = this._activityList
    // Checked before encoding, because an unknown name or a surplus record would not fit the
    // file's layout.
    checkList(list, await validMap(this, ticket))
    const file = new Uint8Array(SIZE)
    this.writeUInt16(file, VERSION, 0)
    // Records are packed without gaps, in the order of the constant lists and not of the object's
    // keys: the first is at 2, the second at 46. What is left over stays zero, which reads back as
    // records without actions.
    let at = FIRST_RECORD
    for (const zone of AV_ZONES) {
      for (const device of AV_DEVICES) {
        const items = list.ActivityList[zone]?.[device]
        if (!items) continue
        this._avActivityObjectToBuffer(zone, device, items, file, at)
        at += RECORD_LENGTH
      }
    }
    await writeAvFile(this, ticket, 'BULK_FILE_ID_CAN_AV_ACTIVITY_LIST', file)
  },

  /** Gives nothing when that fails, and keeps the list that there was. */
  async readAvActivityList(this: BleConnection, ticket: Ticket): Promise<AvActivityListRecord | undefined> {
    try {
      const file = await this.fileRead(ticket, known(this, 'BULK_FILE_ID_CAN_AV_ACTIVITY_LIST'))
      const activities: AvActivities = registry()
      for (let at = FIRST_RECORD; at < SIZE; at += RECORD_LENGTH) {
        const { zone, device, actions } = this._avActivityBufferToObject(file.subarray(at, at + RECORD_LENGTH))
        // A count of zero marks an unused record. An activity stored without actions therefore
        // disappears on reading.
        if (actions.length === 0) continue
        // An id beyond the lists has no name and gives the key "undefined", which the check below
        // refuses, so the whole file is rejected instead of one record being lost silently.
        activities[`${zone}`] ??= registry()
        activities[`${zone}`][`${device}`] = actions
      }
      const list = { ActivityList: activities, version: this.readUInt16(file) }
      // Must come before the assignment to `_activityList`: a failure here jumps to the catch and
      // leaves the old list in place.
      await this.validateAvActivityList(ticket, list)
      console.log('AV Activity List', list)
      this._activityList = list
      return list
    } catch (error) {
      console.error(`AV Activity List Read (${messageOf(error)})`)
      return undefined
    }
  },

  // Fills one record: the number of actions, the zone, the device, a byte left as it is, then 4
  // bytes for each action. In a record at 46, the third action starts at 46 + 4 + 4 * 2 = 58.
  _avActivityObjectToBuffer(
    this: BleConnection,
    zone: string,
    device: string,
    items: AvActivityItem[],
    buffer: Uint8Array,
    offset = 0,
  ): void {
    buffer.set([items.length, AV_ZONES.indexOf(zone), AV_DEVICES.indexOf(device)], offset)
    for (const [i, item] of items.entries()) {
      this._avActivityItemObjectToBuffer(item, buffer, offset + FIRST_ITEM + ITEM_LENGTH * i)
    }
  },

  /** A delay that is too long for its byte becomes the longest. */
  _avActivityItemObjectToBuffer(
    this: BleConnection,
    { zone = '', device = '', action = '', delay = 0 }: AvActivityItem,
    buffer: Uint8Array,
    offset = 0,
  ): void {
    // A name that isn't in its list gives -1, which a byte array stores as 255.
    const ids = [AV_ZONES.indexOf(zone), AV_DEVICES.indexOf(device), AV_ACTIONS.indexOf(action)]
    // Rounds down to tenths of a second: 250 ms becomes 2 and reads back as 200 ms, and 30000 ms
    // would be 300 but is stored as 255. Below 100 ms the delay is lost.
    buffer.set([...ids, Math.min(0xff, Math.floor(delay / DELAY_UNIT))], offset)
  },

  _avActivityBufferToObject(
    this: BleConnection,
    buffer: Uint8Array,
  ): { zone?: string; device?: string; actions: AvActivityItem[] } {
    const [count = 0, zone, device] = buffer
    // The count is taken as it stands. Beyond ten, the items lie past the end of the record and
    // have no names, but the list is then refused for having too many actions.
    const actions = Array.from({ length: count }, (_, i) =>
      this._avActivityItemBufferToObject(buffer.subarray(FIRST_ITEM + ITEM_LENGTH * i)),
    )
    return { zone: AV_ZONES[zone], device: AV_DEVICES[device], actions }
  },

  // A delay of zero is left out, so an action without a delay looks the same after a round trip.
  _avActivityItemBufferToObject(this: BleConnection, [zone, device, action, delay]: Uint8Array): AvActivityItem {
    const names = { zone: AV_ZONES[zone], device: AV_DEVICES[device], action: AV_ACTIONS[action] }
    return delay ? { ...names, delay: DELAY_UNIT * delay } : names
  },
}

/** The zones and devices that the module knows, or will know once this phone's map is written. */
async function validMap(connection: BleConnection, ticket: Ticket): Promise<AvZoneDevices> {
  const held = connection._zoneDeviceMap
  try {
    await connection.validateAvZoneDeviceMap(ticket, held)
    return held?.ZoneDeviceMap ?? {}
  } catch {
    // An empty map stands for a failed read. A list with content then fails at the first zone
    // checked, since that isn't configured.
    return (await connection.readAvZoneDeviceMap(ticket))?.ZoneDeviceMap ?? {}
  }
}

/** Fails for a list that the module could not follow, or that is about devices which its map doesn't have. */
function checkList(list: AvActivityListRecord | undefined, map: AvZoneDevices): asserts list is AvActivityListRecord {
  ensure(list?.ActivityList, 'No AV Activity List stored.')
  const zones = Object.entries(list.ActivityList)
  ensure(zones.length > 0, 'AV Activity List has no content.')
  ensure(
    zones.length <= MOST_ZONES,
    `AV Activity List contains ${zones.length} zones, which exceeds the maximum allowable ${MOST_ZONES} zones per coach.`,
  )
  // Goes from the last entry to the first, so with several mistakes the one reported is the last
  // in the list. `toReversed` works on a copy and leaves the order of the actions alone.
  for (const [zone, activities] of zones.toReversed()) {
    ensure(AV_ZONES.includes(zone), `AV Activity List contains invalid zone ID ${zone}.`)
    ensure(
      map[zone],
      `AV Activity List contains activity list for ${zone} zone, which is not configured in the AV Zone-Device Map.`,
    )
    for (const [device, items] of Object.entries(activities).reverse()) {
      const list = `Activity list for ${zone} zone contains`
      ensure(AV_DEVICES.includes(device), `${list} invalid device ID ${device}.`)
      ensure(
        map[zone][device],
        `${list} activity for ${device} device, which is not configured in the AV Zone-Device Map.`,
      )
      const activity = `Activity for ${device} in ${zone} zone contains`
      ensure(
        items.length <= MOST_ACTIONS,
        `${activity} ${items.length} actions, which exceeds the maximum allowable ${MOST_ACTIONS} actions per activity.`,
      )
      for (const item of items.toReversed()) checkItem(item, activity, map)
    }
  }
  // Counts across all zones, including activities without actions, because each takes one of the
  // 20 records.
  const count = zones.reduce((sum, [, activities]) => sum + Object.keys(activities).length, 0)
  ensure(
    count <= MOST_ACTIVITIES,
    `AV Activity List contains ${count} activities, which exceeds the maximum allowable ${MOST_ACTIVITIES} activities per coach.`,
  )
}

function checkItem(item: AvActivityItem, activity: string, map: AvZoneDevices): void {
  // A missing name becomes the text "undefined", which is in none of the lists and so fails with a
  // readable message.
  const [zone, device, action] = [item.zone, item.device, item.action].map(String)
  ensure(AV_ZONES.includes(zone), `${activity} invalid zone ID ${zone}.`)
  ensure(AV_DEVICES.includes(device), `${activity} invalid device ID ${device}.`)
  ensure(AV_ACTIONS.includes(action), `${activity} invalid action ID ${action}.`)
  // An action may concern another zone than its activity does, so its own zone and device are
  // looked up in the map.
  ensure(map[zone], `${activity} action for ${zone} zone, which is not configured in the AV Zone-Device Map.`)
  ensure(
    map[zone][device],
    `${activity} action for ${zone} ${device} device, which is not configured in the AV Zone-Device Map.`,
  )
}
