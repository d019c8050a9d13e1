import { isRecord, recordsIn, registry } from '../../common/records'
import type { AvDeviceList } from './AvDeviceRecord'
import type { AvZoneMap } from './AvZoneMap'

/** A coach's audio-video installation as it is stored and handed on: usually each part as JSON text. */
export interface AvData {
  zones?: unknown
  deviceList?: unknown
  /** The owner has set it up himself. */
  customAV?: boolean
}

/** Fails, and so gives neither part, where one can't be read. */
export function readAvData({ zones = {}, deviceList = {} }: AvData): { zones: AvZoneMap; deviceList: AvDeviceList } {
  const table: AvZoneMap = tableOf(zones)
  for (const name in table) table[name] = Object.assign(registry(), table[name])
  return { zones: table, deviceList: tableOf(deviceList) }
}

/**
 * The records in what came from outside, be it JSON text or a record that others read as well. Fails for anything else.
 *
 * No name in it leads to a prototype.
 */
export function tableOf<T extends object>(told: unknown): Record<string, T> {
  const table: unknown = typeof told === 'string' ? JSON.parse(told) : structuredClone(told)
  if (!isRecord(table)) throw new Error('This is no table of audio-video devices')
  return Object.assign(registry<T>(), recordsIn(table as Record<string, T>))
}
