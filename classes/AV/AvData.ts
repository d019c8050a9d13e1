import { isRecord, recordsIn, registry } from '../../common/records'
import type { AvCatalog } from './AvCatalogEntry'
import type { AvDeviceList } from './AvDeviceRecord'
import type { AvZoneMap } from './AvZoneMap'

/** A coach's audio-video installation as it is stored and handed on: usually each part as JSON text. */
export interface AvData {
  zones?: unknown
  deviceList?: unknown
  /** The owner has set it up himself. */
  customAV?: boolean
}

/** The fields that are texts wherever they stand: in a zone, in a device and in what is plugged into its ports. */
const texts = new Set([
  ...['name', 'deviceKey', 'deviceName', 'displayName', 'defaultName', 'deviceMake', 'deviceModel', 'deviceLocation'],
  ...['type', 'image', 'imageType', 'irCodeLocation', 'doNotControlTv', 'devicePort', 'ipProtocol', 'protocol'],
  ...['GCAddress', 'GCPort', 'networkAddr', 'deviceControl'],
])
/** Those that are lists of texts. */
const lists = new Set(['allowedZones', 'extraTvVolume', 'specificIcon', 'on', 'off'])

/** Leaves out what has another form than the panel knows. Some editors write null for what is left out. */
function withoutStrays(field: string, value: unknown): unknown {
  if (texts.has(field)) return textIn(value)
  if (lists.has(field)) return [value].flat().flatMap(entry => textIn(entry) ?? [])
  return value ?? undefined
}

const textIn = (value: unknown) => (['string', 'number'].includes(typeof value) ? String(value) : undefined)

/** Fails, and so gives neither part, where one can't be read. */
export function readAvData({ zones = {}, deviceList = {} }: AvData): { zones: AvZoneMap; deviceList: AvDeviceList } {
  const table: AvZoneMap = tableOf(zones, withoutStrays)
  for (const name in table) table[name] = Object.assign(registry(), table[name])
  return { zones: table, deviceList: tableOf(deviceList, withoutStrays) }
}

export const readCatalog = (told: unknown): AvCatalog => tableOf(told, withoutStrays)

/**
 * The records in what came from outside, be it JSON text or a record that others read as well. Fails for anything else.
 *
 * No name in it leads to a prototype. `check` gets each of its fields, and leaves one out that it gives nothing for.
 */
export function tableOf<T extends object>(
  told: unknown,
  check?: (field: string, value: unknown) => unknown,
): Record<string, T> {
  const table: unknown = JSON.parse(typeof told === 'string' ? told : JSON.stringify(told), check)
  if (!isRecord(table)) throw new Error('This is no table of audio-video devices')
  return Object.assign(registry<T>(), recordsIn(table as Record<string, T>))
}
