import type { BleConnection } from '../BLE/BleConnection'
import { type AvActivityListRecord, activityListFile } from './activityListFile'
import type { CanAvProtocol } from './CanAvProtocol'
import { canAvRequests } from './canAvRequests'
import { databaseUpdate } from './databaseUpdate'
import { type AvDatabaseHeader, sectorDatabase } from './sectorDatabase'
import { type AvZoneDeviceMapRecord, zoneDeviceMapFile } from './zoneDeviceMapFile'

const operations = {
  ...canAvRequests,
  ...sectorDatabase,
  ...databaseUpdate,
  ...zoneDeviceMapFile,
  ...activityListFile,
}

/** What was last read from the module, or made for it. */
class CanAvState {
  isCanAvSupported = true
  _databaseHeader: AvDatabaseHeader | undefined
  _zoneDeviceMap: AvZoneDeviceMapRecord | undefined
  _activityList: AvActivityListRecord | undefined
}

export type CanAvApi = typeof operations & CanAvState & Partial<CanAvProtocol>

/**
 * The database of a module that switches audio and video by itself: which devices the coach has and what starts them.
 *
 * No connection has this by itself: `CanAvMixin.mixin(connection)` gives it to one that has a `CanAvProtocol`.
 */
export const CanAvMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new CanAvState())
  },
}
