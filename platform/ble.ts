import { Utilities } from '../common/Utilities'
import type { AdapterStatus, BleCentral, BleError, DeviceInformation, PermissionState } from './Platform'

type Library = typeof import('@capacitor-community/bluetooth-le')
type Client = Library['BleClient']

/** The permission operations that every plugin has on Android, though the library doesn't declare them. */
interface Permissions {
  checkPermissions(): Promise<Record<string, PermissionState>>
  requestPermissions(options: { permissions: string[] }): Promise<Record<string, PermissionState>>
}

/** In ms. The system must give up by itself, or it would still be connecting when the panel tries again. */
const CONNECT_TIMEOUT = 5000

/** The requests to one device. They are made one after another, and all fail when the connection is lost. */
class Conversation {
  isConnected = false
  isOver = false
  /** The characteristics that notify. */
  readonly subscribed = new Set<string>()
  #last: Promise<unknown> = Promise.resolve()
  #waiting = new Set<(error: Error) => void>()

  constructor(readonly reportLoss: () => void) {}

  ask<Result>(question: () => Promise<Result>): Promise<Result> {
    const before = this.#last
    const answer = new Promise<Result>((resolve, reject) => {
      this.#waiting.add(reject)
      before
        .then(() => {
          if (!this.isOver) return question()
          throw new Error('Not connected')
        })
        .then(resolve, reject)
        .finally(() => this.#waiting.delete(reject))
    })
    this.#last = answer.catch(() => {})
    return answer
  }

  end(): void {
    this.isOver = true
    for (const reject of this.#waiting) reject(new Error('The connection was lost'))
  }

  lose(): void {
    if (this.isOver) return
    this.end()
    this.reportLoss()
  }
}

/** The Bluetooth of the phone, tablet or browser. Its library is loaded when something is first asked of it. */
export function openBle({ platform, osVersion }: DeviceInformation): BleCentral {
  let library: Promise<Library> | undefined
  const conversations = new Map<string, Conversation>()
  /** Who is told of the adapter, and what that was told last. */
  let statusChanged: (status: AdapterStatus) => void = () => {}
  let wasEnabled: boolean | undefined
  /** From Android 12 on there is a permission for scanning. Older versions want that for the location instead. */
  const hasBluetoothPermissions = platform === 'android' && Number.parseInt(osVersion, 10) >= 12
  const scanPermission = hasBluetoothPermissions ? 'BLUETOOTH_SCAN' : 'ACCESS_FINE_LOCATION'

  function load(): Promise<Library> {
    library ??= import('@capacitor-community/bluetooth-le').then(loaded => {
      // The library's own queue would stop after a lost connection: it waits for answers that will never come.
      loaded.BleClient.disableQueue()
      return loaded
    })
    return library
  }

  async function permissions(use: (permissions: Permissions) => ReturnType<Permissions['checkPermissions']>) {
    const { BluetoothLe } = await load()
    return use(BluetoothLe as unknown as Permissions)
  }

  async function scanPermissionState(): Promise<PermissionState> {
    return (await permissions(service => service.checkPermissions()))[scanPermission]
  }

  /** Gives the answer to `work` to one of the callbacks. */
  function answer<Result>(
    operation: keyof BleCentral,
    work: (client: Client) => Promise<Result>,
    succeeded: (result: Result) => void,
    failed: (error: BleError) => void,
  ): void {
    load()
      .then(({ BleClient }) => work(BleClient))
      .then(succeeded, error => failed({ error: operation, message: error.message }))
  }

  /** The same for a request that needs a connected device. */
  function ask<Result>(
    operation: keyof BleCentral,
    address: string,
    question: (client: Client) => Promise<Result>,
    succeeded: (result: Result) => void,
    failed: (error: BleError) => void,
  ): void {
    const conversation = conversations.get(address)
    if (conversation) answer(operation, client => conversation.ask(() => question(client)), succeeded, failed)
    else failed({ error: operation, message: 'Not connected' })
  }

  function report(client: Client, enabled: boolean): void {
    if (enabled === wasEnabled) return
    wasEnabled = enabled
    // Many an Android doesn't tell that these end with the adapter, and takes them for open ones ever after. The first
    // report comes while it is still turning off: by then they can be ended.
    if (!enabled) {
      for (const [address, conversation] of conversations) {
        client.disconnect(address).catch(error => console.warn(`The connection stays: ${error.message}`))
        conversation.lose()
      }
    }
    statusChanged({ status: enabled ? 'enabled' : 'disabled' })
  }

  /** Asks for the permission, and if `request` says so, for an adapter that is on. */
  async function openAdapter(client: Client, request: boolean): Promise<void> {
    try {
      await client.initialize({ androidNeverForLocation: true })
      await client.startEnabledNotifications(enabled => report(client, enabled))
      if (request && !(await client.isEnabled())) {
        await client.requestEnable().catch(error => console.warn(`Bluetooth stays off: ${error.message}`))
      }
      report(client, await client.isEnabled())
    } catch (error) {
      console.error(`Bluetooth cannot be used: ${(error as Error).message}`)
      report(client, false)
    }
  }

  return {
    async initialize(reported, _failed, { request }) {
      statusChanged = reported
      wasEnabled = undefined
      const { BleClient } = await load()
      // Opening it would ask the owner once more, who may just have refused. To Android a second refusal is final.
      if (hasBluetoothPermissions && (await scanPermissionState()) !== 'granted') report(BleClient, false)
      else await openAdapter(BleClient, request)
    },

    enable(succeeded, failed) {
      const enable = async (client: Client) => {
        const canAsk = platform !== 'ios' && (await scanPermissionState()) !== 'denied'
        await (canAsk ? openAdapter(client, true) : client.openAppSettings())
      }
      answer('enable', enable, succeeded, failed)
    },

    async bluetoothPermission(request) {
      if (!hasBluetoothPermissions) return 'granted'
      const states = await permissions(service =>
        request
          ? service.requestPermissions({ permissions: ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'] })
          : service.checkPermissions(),
      )
      return states.BLUETOOTH_SCAN
    },

    hasPermission(succeeded, failed) {
      const check = async () => ({ hasPermission: (await scanPermissionState()) === 'granted' })
      answer('hasPermission', check, succeeded, failed)
    },

    requestPermission(succeeded, failed) {
      const request = async () => {
        const states = await permissions(service => service.requestPermissions({ permissions: [scanPermission] }))
        return { requestPermission: states[scanPermission] === 'granted' }
      }
      answer('requestPermission', request, succeeded, failed)
    },

    startScan(reported, failed) {
      const start = async (client: Client) => {
        const { ScanMode } = await load()
        // A device's name may only come with its second report. Unless told otherwise, Android listens only part of the time.
        await client.requestLEScan(
          { allowDuplicates: true, scanMode: ScanMode.SCAN_MODE_LOW_LATENCY },
          ({ device, localName, rssi, uuids, rawAdvertisement }) => {
            reported({
              status: 'scanResult',
              address: device.deviceId,
              name: localName ?? device.name,
              rssi: rssi ?? Number.NaN,
              advertisement: rawAdvertisement
                ? encoded(rawAdvertisement)
                : { serviceUuids: uuids?.map(uuid => uuid.toUpperCase()) },
            })
          },
        )
        return { status: 'scanStarted' } as const
      }
      answer('startScan', start, reported, failed)
    },

    stopScan(succeeded, failed) {
      const stop = async (client: Client) => {
        await client.stopLEScan()
        return { status: 'scanStopped' }
      }
      answer('stopScan', stop, succeeded, failed)
    },

    connect(reported, failed, { address }) {
      const conversation = new Conversation(() => reported({ status: 'disconnected' }))
      conversations.set(address, conversation)
      const connect = async (client: Client) => {
        // iOS connects only to devices that it has been asked about.
        if (platform === 'ios') await client.getDevices([address])
        await client.connect(address, () => conversation.lose(), { timeout: CONNECT_TIMEOUT })
        conversation.isConnected = true
        // The panel gave this attempt up while it was under way, and no later one uses the connection.
        const nobodyWaits = conversation.isOver && (conversations.get(address) ?? conversation) === conversation
        if (nobodyWaits) await client.disconnect(address)
        return { status: 'connected' } as const
      }
      answer('connect', connect, reported, failed)
    },

    requestConnectionPriority(succeeded, failed, { address }) {
      const request = async (client: Client) => {
        const { ConnectionPriority } = await load()
        await client.requestConnectionPriority(address, ConnectionPriority.CONNECTION_PRIORITY_HIGH)
      }
      ask('requestConnectionPriority', address, request, succeeded, failed)
    },

    discover(succeeded, failed, { address, clearCache }) {
      const discover = async (client: Client) => {
        // Connecting has found the services, but Android may have taken them from its cache: this reads them anew.
        if (clearCache && platform === 'android') await client.discoverServices(address)
        const services = await client.getServices(address)
        return {
          services: services.map(({ uuid, characteristics }) => ({
            uuid: uuid.toUpperCase(),
            characteristics: characteristics.map(({ uuid }) => ({ uuid: uuid.toUpperCase() })),
          })),
        }
      }
      ask('discover', address, discover, succeeded, failed)
    },

    subscribe(reported, failed, { address, service, characteristic }) {
      const subscribe = async (client: Client) => {
        await client.startNotifications(address, service, characteristic, value =>
          reported({ status: 'subscribedResult', value: encoded(value) }),
        )
        conversations.get(address)?.subscribed.add(characteristic)
        return { status: 'subscribed' } as const
      }
      ask('subscribe', address, subscribe, reported, failed)
    },

    unsubscribe(succeeded, failed, { address, service, characteristic }) {
      const unsubscribe = async (client: Client) => {
        // Not every system answers when there is nothing to end.
        if (!conversations.get(address)?.subscribed.delete(characteristic)) return
        await client.stopNotifications(address, service, characteristic)
      }
      ask('unsubscribe', address, unsubscribe, succeeded, failed)
    },

    write(succeeded, failed, { address, service, characteristic, value, type }) {
      const bytes = new DataView(Utilities.encodedStringToBytes(value).buffer)
      const write = (client: Client) =>
        type === 'noResponse'
          ? client.writeWithoutResponse(address, service, characteristic, bytes)
          : client.write(address, service, characteristic, bytes)
      ask('write', address, write, succeeded, failed)
    },

    disconnect(succeeded, failed, { address }) {
      const conversation = conversations.get(address)
      conversation?.end()
      const disconnect = (client: Client) => {
        const disconnected = client.disconnect(address)
        // Without a connection `disconnected` may never settle.
        return conversation?.isConnected ? disconnected : Promise.race([disconnected, undefined])
      }
      answer('disconnect', disconnect, succeeded, failed)
    },

    /** The library has nothing to free after a disconnect. */
    close(succeeded, _failed, { address }) {
      conversations.delete(address)
      succeeded({})
    },
  }
}

function encoded({ buffer, byteOffset, byteLength }: DataView): string {
  return Utilities.bytesToEncodedString(new Uint8Array(buffer, byteOffset, byteLength))
}
