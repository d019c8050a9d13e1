import type { Timer, Timers } from '../../common/timers'
import { Utilities } from '../../common/Utilities'
import type { AdapterStatus, ScanResult } from '../../platform/Platform'
import { PromiseHelper } from '../ReadAndWrite/PromiseHelper'
import { BleConnection, type LinkPlatform } from './BleConnection'
import { BleConstants } from './BleConstants'
import { ask, logged } from './central'
import { PhoneInfo } from './PhoneInfo'

const { halvornServiceAdvForward, halvornServiceAdvReversed } = BleConstants

/** The kinds of structures in advertising data that matter here. */
const SERVICE_UUIDS_128 = 7
const LOCAL_NAME = 9

/** A module that a scan has found. */
export interface FoundDevice {
  name: string
  address: string
  /** 95 minus the signal in dBm: the smaller, the stronger. */
  rssi: number
}

/** The panel's door to Bluetooth: switches it on, finds modules, and has one connection per module. */
export class BleConnectionFactory {
  /** The owner has refused the Bluetooth permission for good: only the system's settings can grant it. */
  isAlwaysDenied = false
  #phone: PhoneInfo
  #connections = new Map<string, BleConnection>()
  #statusChanged: ((report: AdapterStatus) => void) | undefined

  #permission = new PromiseHelper<BleConnectionFactory>(this)
  #initialization = new PromiseHelper<BleConnectionFactory>(this)
  #scan = new PromiseHelper<BleConnectionFactory, Map<string, FoundDevice>>(this)
  #scanStop = new PromiseHelper<BleConnectionFactory>(this)

  /** How long the scan lasts, in ms from its start or from the last call for it. */
  #period = 0
  #found = new Map<string, FoundDevice>()
  #scanEnd: Timer

  constructor(
    readonly platform: LinkPlatform,
    readonly timers: Timers,
  ) {
    this.#phone = new PhoneInfo(platform.device)
    this.#scanEnd = timers.create()
  }

  /** Fulfilled when the adapter is on. `statusChanged` gets every report of its state. */
  initialize(statusChanged: (report: AdapterStatus) => void): Promise<void> {
    this.#statusChanged = statusChanged
    return this.#initialize()
  }

  /**
   * Finds the modules in reach within `period` ms. A call during a scan prolongs it and gets the same modules.
   *
   * Where a permission is missing, the owner is asked for it if that `isWanted`: a search by the panel itself only fails.
   */
  async scan(period = 2000, isWanted = true): Promise<Map<string, FoundDevice>> {
    if (this.#phone.isAndroid && this.#phone.majorVersion >= 6) {
      if (isWanted) await this.#requestPermission()
      else if (!(await this.#hasPermission())) throw 'no permission'
    }
    this.#period = period
    if (this.#scanEnd.running) this.#armScanEnd()
    return this.#scan.newOrPendingPromise(this.#startScan)
  }

  /** Ends the scan at once, with what it has found. */
  scanStop(): Promise<void> {
    return this.#scanStop.newOrPendingPromise(async () => {
      try {
        await this.#stopAtCentral()
      } finally {
        this.#scan.resolve(this.#found)
      }
    })
  }

  /** The one connection of a module. Once it is disconnected, the next call makes another. */
  createConnection(name: string, address: string): BleConnection {
    let connection = this.#connections.get(address)
    if (!connection) {
      connection = new BleConnection(this.platform, this.timers, name, address)
      this.#connections.set(address, connection)
      connection.on('event.disconnected', () => this.#connections.delete(address))
    }
    return connection
  }

  /** Asks the owner to switch Bluetooth on. That it is on comes as a report. */
  enableBluetooth(): void {
    this.platform.ble.enable(() => console.log('Bluetooth was switched on'), logged, undefined)
  }

  async #initialize(): Promise<void> {
    const { ble } = this.platform
    const { isAndroid } = this.#phone
    return this.#initialization.newOrPendingPromise(
      () =>
        new Promise((resolve, reject) => {
          this.#initialization.keep(resolve, reject)
          const initialize = () =>
            ble.initialize(
              report => this.#adapterReported(report),
              error => reject(logged(error)),
              { request: isAndroid },
            )
          if (isAndroid) ble.bluetoothPermission(true).then(initialize, error => console.error(error))
          else initialize()
        }),
    )
  }

  #adapterReported(report: AdapterStatus): void {
    const enabled = report.status === 'enabled'
    this.isAlwaysDenied = false
    if (this.#phone.isAndroid) this.#checkPermission().catch(error => console.error(error))
    console.log(`Bluetooth is ${enabled ? 'enabled' : 'disabled'}`)
    this.#statusChanged?.(report)
    if (enabled) this.#initialization.resolve()
    else this.#initialization.reject(undefined)
  }

  /** Tells the owner what the panel cannot do without the permission, and asks again as long as Android allows it. */
  async #checkPermission(): Promise<void> {
    const { ble, dialogs } = this.platform
    const permission = await ble.bluetoothPermission(false)
    if (permission === 'prompt-with-rationale') {
      await dialogs.alert("Vardane cannot function without Bluetooth Permissions. Please tap 'Allow'.")
      await this.#initialize().catch(() => {})
    } else if (permission === 'denied') {
      // A timer, so that the screen shows it.
      this.timers.after(0, () => {
        this.isAlwaysDenied = true
      })
      await dialogs.alert(
        "Vardane cannot function without Bluetooth Permissions. Please allow 'Nearby Devices' under this app's permissions in Settings and try again.",
      )
    }
  }

  async #hasPermission(): Promise<boolean> {
    const { hasPermission } = await ask<{ hasPermission: boolean }>((done, failed) =>
      this.platform.ble.hasPermission(done, failed, undefined),
    )
    return hasPermission
  }

  /** Android wants a permission to scan. */
  #requestPermission(): Promise<void> {
    const { ble, dialogs } = this.platform
    return this.#permission.newOrPendingPromise(async () => {
      if (await this.#hasPermission()) return
      const { requestPermission } = await ask<{ requestPermission: boolean }>((done, failed) =>
        ble.requestPermission(done, failed, undefined),
      )
      if (requestPermission) return
      await dialogs.alert('Precise location services are required to scan for your Vardane module.')
      throw 'failed to get request permission'
    })
  }

  #startScan(): Promise<Map<string, FoundDevice>> {
    this.#found = new Map()
    const scan = new Promise<Map<string, FoundDevice>>((resolve, reject) => {
      this.#scan.keep(resolve, reject)
      this.platform.ble.startScan(
        report => (report.status === 'scanResult' ? this.#deviceReported(report) : this.#armScanEnd()),
        error => reject(logged(error)),
        undefined,
      )
    })
    return scan.finally(() => this.#scanEnd.stop())
  }

  #armScanEnd(): void {
    this.#scanEnd.after(this.#period, () =>
      this.scanStop().catch(error => console.error(`The scan did not stop: ${error}`)),
    )
  }

  async #stopAtCentral(): Promise<void> {
    const { status } = await ask<{ status: string }>((done, failed) =>
      this.platform.ble.stopScan(done, failed, undefined),
    )
    if (status === 'scanStopped') return
    console.error(`Unknown status: ${status}`)
    throw status
  }

  #deviceReported(report: ScanResult): void {
    const { address, rssi } = report
    const advertised = readAdvertisement(report.advertisement)
    const name = advertised.name ?? report.name
    if (!advertised.isModule || !name) return
    const known = this.#found.get(address)
    if (known && known.name !== name) {
      known.name = name
      console.log(`Name updated: ${name} ${address} ${known.rssi}`)
    }
    if (known || !name.toLowerCase().includes('vard')) return
    const device = { name: name.replace(/\P{ASCII}/gu, ''), address, rssi: 95 - rssi }
    this.#found.set(address, device)
    console.log(`Found ble: ${device.name} ${address} ${device.rssi}`)
  }
}

/** Whether a module advertises, and the name in the advertising data. */
function readAdvertisement(advertisement: ScanResult['advertisement']): { isModule: boolean; name?: string } {
  if (typeof advertisement !== 'string') {
    return { isModule: advertisement.serviceUuids?.[0] === halvornServiceAdvForward }
  }
  const bytes = Utilities.encodedStringToBytes(advertisement)
  let isModule = false
  let name: string | undefined
  for (let at = 0; at < bytes.length; at += 1 + bytes[at]) {
    const [type, ...data] = bytes.subarray(at + 1, at + 1 + bytes[at])
    if (type === SERVICE_UUIDS_128) isModule ||= hex(data) === halvornServiceAdvReversed
    if (type === LOCAL_NAME) name = Utilities.bytesToString(data)
  }
  return { isModule, name }
}

function hex(bytes: number[]): string {
  return Utilities.intToHex(bytes).join('').toUpperCase()
}
