import { isRecord } from '../../common/records'
import type { AvDeviceRecord } from './AvDeviceRecord'

/** A display or switch in a zone, with what is plugged into its ports. */
export interface AvZoneDevice extends AvDeviceRecord {
  /** The receiver whose second zone it plays, and where that stands. */
  useOtherZone?: { device?: string; zone?: string }
}

/** The displays and switches of a zone by their keys, among other things: `devicesIn` gives only them. */
export interface AvZone {
  /** As the owner knows it. */
  name?: string
  [member: string]: unknown
}

/** By the names of the zones, "living". */
export type AvZoneMap = Record<string, AvZone>

export function devicesIn(zone: AvZone = {}): AvZoneDevice[] {
  return Object.values(zone).filter(isDevice)
}

/** The record that a zone has of a device. */
export function deviceIn(zone: AvZone | undefined, key: string): AvZoneDevice | undefined {
  const device = zone?.[key]
  return isDevice(device) ? device : undefined
}

/** All that the zones have of a device, which may stand in several. */
export function recordsOf(zones: AvZoneMap, key: string): AvZoneDevice[] {
  return Object.values(zones).flatMap(zone => deviceIn(zone, key) ?? [])
}

const isDevice = (member: unknown): member is AvZoneDevice => isRecord(member) && typeof member.deviceKey === 'string'
