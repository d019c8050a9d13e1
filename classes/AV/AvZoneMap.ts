import { isRecord } from '../../common/records'
import type { AvDeviceRecord } from './AvDeviceRecord'
import { type AvAttachedDevice, type AvPorts, attachedTo } from './AvPorts'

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

/** The fields of a device that hold ports. */
const portSections = ['input', 'output', 'audioConnection', 'zone2'] as const
export type PortSection = (typeof portSections)[number]

/** Every port in the zones that a device is plugged into, with what it tells of the device. */
export function portsWith(zones: AvZoneMap, key: string): { ports: AvPorts; port: string; device: AvAttachedDevice }[] {
  return Object.values(zones)
    .flatMap(devicesIn)
    .flatMap(device => portSections.map(section => device[section] ?? {}))
    .flatMap(ports => attachedTo(ports).map(([port, device]) => ({ ports, port, device })))
    .filter(({ device }) => device.deviceKey === key)
}

const isDevice = (member: unknown): member is AvZoneDevice => isRecord(member) && typeof member.deviceKey === 'string'
