import { registry } from '../../common/records'
import type { Platform } from '../../platform/Platform'
import type { AvDeviceList } from '../AV/AvDeviceRecord'
import { attachedTo } from '../AV/AvPorts'
import { type AvZone, type AvZoneDevice, type AvZoneMap, deviceIn, devicesIn } from '../AV/AvZoneMap'
import { type CommandSection, commandIn } from '../AV/IrCodeFile'
import { ensure } from './ensure'
import type { StoredInstallation } from './storedInstallation'
import { kindOf, type ZoneDeviceMap, zoneNamed } from './ZoneDeviceMap'

/** One step of an activity, in names that the module knows. What it has no name for is missing. */
export interface AvActivityItem {
  zone?: string
  device?: string
  action?: string
  /** In ms before the step. */
  delay?: number
}

/** By zone and device: what turns the device on, and others over to it. */
export type AvActivities = Record<string, Record<string, AvActivityItem[]>>

/** In ms: how long what plays the sound of a display takes to be turned on, unless its commands tell. */
const SOUND_DELAY = 3000

/** As browsers and phones name what is wrong with a file. */
const fileErrors = new Map([
  ['QuotaExceededError', 'Storage quota exceeded'],
  ['NotFoundError', 'File not found'],
  ['SecurityError', 'Security error'],
  ['InvalidModificationError', 'Invalid modification'],
  ['InvalidStateError', 'Invalid state'],
])

/** What the module does when the owner chooses a device, as the devices are connected. */
export class ActivityList {
  /** In ms: how long any other device takes. */
  static readonly _DEFAULT_POWER_ON_DELAY = 5000

  activityList: AvActivities = registry()
  /** Fulfilled when the command files have been read, as far as they can be, and the list is complete. */
  readonly complete: Promise<void>
  /** The zones under the names that the module has for them. */
  #zones: Record<string, AvZone> = registry()
  /** The infrared codes of the devices by their keys. */
  #irCodes = new Map<string, CommandSection | undefined>()

  constructor(
    readonly avZones: AvZoneMap,
    readonly deviceList: AvDeviceList,
    /** Of the same devices. */
    readonly zoneDeviceMap: ZoneDeviceMap,
    getIRCodes: StoredInstallation['getIRCodes'],
  ) {
    for (const [place, devices] of Object.entries(avZones)) {
      // The remote of a Rero is shown as a zone, too.
      if (place === 'Rero') continue
      const zone = zoneNamed(place) ?? place
      this.#zones[zone] = { ...this.#zones[zone], ...devices }
      this.activityList[zone] = registry()
    }
    this.complete = this.#build(getIRCodes)
  }

  /** Reads a file that comes with the app. Fails with what is wrong with it. */
  static async readFromFile({ dataFile }: Pick<Platform, 'dataFile'>, fileName: string): Promise<unknown> {
    ensure(/^[^/\\]+\.json$/.test(fileName), `${fileName} is no name of a data file`)
    try {
      return await dataFile(fileName)
    } catch (error) {
      throw error instanceof SyntaxError ? error : ActivityList.errorHandler(fileName, error)
    }
  }

  static errorHandler(fileName: string, error: unknown): string {
    return `${fileName} ${fileErrors.get((error as Error).name) ?? 'Unknown error'}`
  }

  async #build(getIRCodes: StoredInstallation['getIRCodes']): Promise<void> {
    const devices = Object.entries(this.deviceList)
    // The steps of a device wait for others, so all files come first. A device whose file can't be read gets no steps.
    await Promise.allSettled(
      devices.map(async ([key, { irCodeLocation }]) => {
        const file = await getIRCodes(irCodeLocation)
        if (file) this.#irCodes.set(key, file.IR)
      }),
    )
    for (const [key] of devices) {
      const { zone = '', device } = this.zoneDeviceMap.addressOf(key) ?? {}
      if (device && this.activityList[zone]) this.activityList[zone][device] = this.#activityOf(key, this.#zones[zone])
    }
  }

  #activityOf(key: string, zone: AvZone): AvActivityItem[] {
    if (!this.#irCodes.has(key)) return []
    switch (this.#kindOf(key)) {
      case 'Broadcast TV':
      case 'Apple TV':
        return this.#createDisplayActivity(key, zone)
      case 'Sound Bar':
        return this.#turnOver(key, 'USB/BT')
      default:
        return this.#createPeripheralActivity(key, zone)
    }
  }

  /** A display can have its sound played by another device. */
  #createDisplayActivity(key: string, zone: AvZone): AvActivityItem[] {
    const [, source] = attachedTo(deviceIn(zone, key)?.audioConnection).find(([port]) => port === 'Source') ?? []
    const sound = source ? this.#turnOver(source.deviceKey, 'D-In', SOUND_DELAY) : []
    const [powerOn, picture] = this.#turnOver(key, 'TV')
    return [powerOn, ...sound, picture]
  }

  /** A player is seen on the display of its zone and heard from the sound bar. */
  #createPeripheralActivity(key: string, zone: AvZone): AvActivityItem[] {
    const find = (kind: string) => devicesIn(zone).find(({ deviceKey }) => this.#kindOf(deviceKey) === kind)
    const display = find('Broadcast TV')
    const soundBar = find('Sound Bar')
    return [
      this.#step(key, 'powerOn'),
      ...(display ? this.#turnOver(display.deviceKey, portWith(display.input, key)) : []),
      ...(soundBar ? this.#turnOver(soundBar.deviceKey, portWith(soundBar.audioConnection, display?.deviceKey)) : []),
    ]
  }

  /** Turns a device on, and over to one of its ports as soon as it can be. */
  #turnOver(key: string, port: string | undefined, usualDelay?: number): [AvActivityItem, AvActivityItem] {
    return [this.#step(key, 'powerOn'), { ...this.#step(key, port), delay: this.#powerOnDelay(key, usualDelay) }]
  }

  #step(key: string, action: string | undefined): AvActivityItem {
    return { ...this.zoneDeviceMap.addressOf(key), action }
  }

  #powerOnDelay(key: string, usual = ActivityList._DEFAULT_POWER_ON_DELAY): number {
    return commandIn(this.#irCodes.get(key), 'powerOn')?.delay || usual
  }

  #kindOf(key: string): string | undefined {
    const device = this.deviceList[key]
    return device && kindOf(device)
  }
}

/** The first port that a device is plugged into; without a device, the first that is free. */
function portWith(ports: AvZoneDevice['input'] = {}, key?: string): string | undefined {
  const attached = attachedTo(ports)
  if (key) return attached.find(([, { deviceKey }]) => deviceKey === key)?.[0]
  return Object.keys(ports).find(port => !attached.some(([taken]) => taken === port))
}
