import { registry } from '../../common/records'
import { Utilities } from '../../common/Utilities'
import type { AvDeviceList, AvDeviceRecord } from '../AV/AvDeviceRecord'
import { isIpAddress } from '../ReadAndWrite/ipAddress'
import { CanAvConstants } from './CanAvConstants'
import { ensure } from './ensure'

const { AV_ZONES, AV_DEVICES, MAX_GLOBAL_CACHE_PORT_NUMBER: LAST_PORT } = CanAvConstants

/** How the module reaches a device. */
export interface AvDeviceEntry {
  /** Of its IR gateway. */
  ip: string
  /** The port of the gateway that points at it: 1 to 3. */
  irPort: number
  /** Under which the database has its commands; missing where that has none. */
  id?: string
}

/** The devices of each zone. Both have names that the module knows. */
export type AvZoneDevices = Record<string, Record<string, AvDeviceEntry>>

/** A device as the module calls it. It has no name for some. */
interface AvAddress {
  zone: string
  device?: string
}

/** What the module calls the devices of a type. Of several in a zone, each has a number behind that. */
const kinds = new Map([
  ['display', 'Broadcast TV'],
  ['satellite', 'Sat'],
  ['inmotion', 'Sat'],
  ['bunksat', 'Sat'],
  ['bluray', 'Blu-ray'],
  ['appleTV', 'Apple TV'],
])

export function kindOf({ type = '', image }: AvDeviceRecord): string | undefined {
  return type === 'switch' && image === 'soundBar' ? 'Sound Bar' : kinds.get(type)
}

/** The module's name for a place: "Front" for "front" and for "front left". */
export function zoneNamed(place: unknown, zones = AV_ZONES): string | undefined {
  const name = Utilities.capitalizeString(place)
  // "Zone 10" would be taken for "Zone 1" otherwise.
  return zones.find(zone => Utilities.capitalizeString(zone) === name) ?? zones.find(zone => name.includes(zone))
}

/** The devices that the owner has set up, in the words of the module. */
export class ZoneDeviceMap {
  zoneDeviceMap: AvZoneDevices = registry()
  #addresses = new Map<string, AvAddress>()

  constructor(
    readonly deviceList: AvDeviceList,
    zones = AV_ZONES,
  ) {
    for (const [key, device] of Object.entries(deviceList)) {
      const zone = zoneNamed(device.deviceLocation, zones)
      if (zone) this.#addresses.set(key, { zone, device: this.#add(zone, device) })
    }
  }

  getZone(zone: string): Record<string, AvDeviceEntry> | undefined {
    return this.zoneDeviceMap[zone]
  }

  getDevice(zone: string, device: string): AvDeviceEntry | undefined {
    return this.getZone(zone)?.[device]
  }

  /** What became of a device of the list; nothing where the module doesn't know its zone. */
  addressOf(key: string): AvAddress | undefined {
    return this.#addresses.get(key)
  }

  /** Gives the name that the device gets. Where all are taken, it takes the place of the first. */
  #add(zone: string, device: AvDeviceRecord): string | undefined {
    this.zoneDeviceMap[zone] ??= registry()
    const devices = this.zoneDeviceMap[zone]
    const kind = kindOf(device)
    if (!kind) return undefined
    const names = AV_DEVICES.filter(name => name.startsWith(kind))
    const name = names.find(name => !devices[name]) ?? names[0]
    const { GCAddress: ip = '', GCPort, irCodeLocation = '' } = device
    devices[name] = { ip, irPort: Number(GCPort), id: irCodeLocation.replace('.json', '') }
    return name
  }
}

/** Fails for a device that the module could not reach. */
export function checkDevice(zone: string, device: string, { ip, irPort }: AvDeviceEntry): void {
  const isPort = Number.isInteger(irPort) && irPort >= 1 && irPort <= LAST_PORT
  ensure(isPort, `${device} device in ${zone} zone contains invalid IR port number ${irPort}.`)
  ensure(isIpAddress(ip), `${device} device in ${zone} zone contains invalid IP ${ip}.`)
}
