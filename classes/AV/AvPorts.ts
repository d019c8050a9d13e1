import type { AvAddresses, AvCircuits, AvDeviceRecord } from './AvDeviceRecord'

/** What a port tells of the device that is plugged into it. */
export interface AvAttachedDevice extends AvAddresses {
  deviceKey: string
  deviceName?: string
  displayName?: string
  deviceMake?: string
  deviceModel?: string
  type?: string
  irCodeLocation?: string
  circuits?: AvCircuits
  devicePort?: string
  input?: ''
  output?: ''
}

/** By the name of the port, "hdmi1". A free one has an empty text. */
export type AvPorts = Record<string, AvAttachedDevice | string>

/** What a port tells of a device once that is plugged into it. */
export function plug(device: AvDeviceRecord): AvAttachedDevice {
  const { deviceName, deviceKey, deviceMake, deviceModel, irCodeLocation, circuits, type } = device
  const { controlDeviceAddress, GCPort, devicePort } = device
  const names = { deviceName, deviceKey, deviceMake, deviceModel, irCodeLocation, type }
  return structuredClone({ ...names, circuits, controlDeviceAddress, GCPort, devicePort, input: '', output: '' })
}

/** The ports that are in use, with what is plugged into them. */
export function attachedTo(ports: AvPorts = {}): [port: string, device: AvAttachedDevice][] {
  return Object.entries(ports).filter((entry): entry is [string, AvAttachedDevice] => {
    const [, device] = entry
    return typeof device === 'object' && Boolean(device?.deviceKey)
  })
}

/** The last of the ports that one of these devices is plugged into. */
export function portOf(ports: (AvPorts | undefined)[], ...keys: string[]): string | undefined {
  const [port] =
    ports.flatMap(attached => attachedTo(attached)).findLast(([, device]) => keys.includes(device.deviceKey)) ?? []
  return port
}
