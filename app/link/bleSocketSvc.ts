import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { BleConnectionFactory, FoundDevice } from '../../classes/BLE/BleConnectionFactory'
import type { FilterDefinition } from '../../classes/Filter/FilterDefinition'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import type { WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { addOperations, type Joined } from '../core/Service'
import type { Services } from '../services'
import { bleAuthentication } from './bleAuthentication'
import { type AvData, bleAvData } from './bleAvData'
import { bleCan } from './bleCan'
import { bleCanAv } from './bleCanAv'
import { bleEvents } from './bleEvents'
import { bleFiles } from './bleFiles'
import { bleLifeCycle } from './bleLifeCycle'
import { bleRequests } from './bleRequests'
import { bleSync } from './bleSync'
import { FIRST_HARDWARE, firmwarePolicy } from './firmwarePolicy'
import type { Link, ServerConnection } from './Link'
import { LinkSvc } from './LinkSvc'

const operations = [
  bleLifeCycle,
  bleAuthentication,
  bleSync,
  bleEvents,
  bleCan,
  bleFiles,
  bleAvData,
  bleCanAv,
  bleRequests,
  firmwarePolicy,
] as const
export interface BleSocketSvc extends Joined<typeof operations> {}

/** The link to the module over BLE: it finds the paired module, proves its PIN and keeps the panel in step with it. */
export class BleSocketSvc extends LinkSvc implements Link {
  // The phone's Bluetooth, and the modules in reach
  /** Whether the adapter is on; not known before the device is ready. */
  enabled: boolean | undefined
  scanning = false
  /** What the last scan found, by address. */
  bleDevices = new Map<string, FoundDevice>()
  /** There once the device is ready. */
  bleConnectionFactory: BleConnectionFactory | undefined

  // The connection
  /** The one connection that counts, open or not. */
  connection: BleConnection | undefined
  connecting = false
  /** The name of the paired module. */
  BLEName = this.services.Settings.blePairedDeviceName
  /** The remote link has taken over from this one, which was ready: nothing connects here until the module is looked for. */
  resting = false
  /** The coach was given up: the panel is about to start anew. */
  isLeaving = false
  /** The module to connect to as soon as the old connection to it has closed. */
  connectingNext: { name: string; address: string } | undefined
  /** Closes a connection that stays unused while the app is in the background. */
  readonly idle = this.services.timers.create()
  /** How many connections in a row have ended before they were of use. */
  connectionsInVain = 0
  /** Waits before a connection that has ended is made anew. */
  readonly reconnection = this.services.timers.create()

  // The PIN
  /** "none", "Invalid Pin", "Reject Pin", "Timeout" ..., or the empty text when the last attempt went well. */
  authenticationLastError = ''
  /** The time until the module takes another PIN; below 0 when it did not say. */
  pinCountdownMinutes = 0
  pinCountdownSeconds = 0
  lockOutTime = { minutes: -1, seconds: -1 }
  readonly lockOut = this.services.timers.create()

  // The sync
  /** The connection that `hearModule` listens to. */
  heard: BleConnection | undefined
  /** The module refused this phone because its phone slots are full, and this link is in use. */
  tooManyDevices = false

  // Events and frames
  /** The module's own connection to the relay server. */
  readonly serverConnection: ServerConnection = { status: 'disconnected', transport: 'none' }
  /** What the module was last asked to repeat, by the place that holds it. */
  readonly holds = new Map<number, number[]>()

  // Files of the module
  defaultFilter: FilterDefinition | null = null
  /** Bytes of a configuration that is being written. */
  amountDownloaded = 0
  fileToWriteSize = 0
  avData: AvData | undefined
  writingAvData = false
  /** The module did not get the AV data that this phone has. */
  avDataWriteFailed = false
  readonly avDataReread = this.services.timers.create()

  // The module's networks
  connectedNetwork: WifiNetwork = { ssid: 'None' }
  /** The way of the module to the internet: "Ethernet", or the name of a Wi-Fi network. */
  networkConnection = 'None'

  // Firmware
  /** The module is updating its firmware. */
  updatingFirmware = false
  hwVersion: string
  currentBLEVersion = ''
  currentSTMVersion = ''
  currentESPVersion = ''
  /** Modules with an older main controller cannot be updated. */
  replaceHardwareIfOlderThanSTMVersion = ''
  /** The three versions that the panel expects, in one text. */
  updateToFirmwareVersions = ''
  fwIsOutOfDate = false
  /** The owner is to be told now. */
  fwOutOfDateWarning = false
  hardwareNeedsReplaced = false
  /** The addresses of the bundles that the module can be updated with. */
  fwBundles: Record<string, string> = { latest: '', previous: '', latestESP: '' }
  /** In ms: how long an update takes until the panel starts anew. */
  appRestartTimerLength = 60_000
  readonly internetCheck = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    const { platform, build, RootState } = services
    RootState.fwUpdateReminders = this.readFwUpdateReminders()
    this.hwVersion = services.Settings.hwVersion ?? FIRST_HARDWARE
    this.setFwUpdateVersions()
    this.listeners.on('avDeviceUpdated', told => this.avDeviceUpdated(told))
    if (build.configBuildMode) this.pretendToBeReady()
    else platform.lifeCycle.on('ready', () => this.openBluetooth())
  }

  /** A module and its PIN are known. */
  get isPaired(): boolean {
    const { blePairedDevice, blePinCode } = this.services.Settings
    return !this.isLeaving && blePairedDevice !== null && blePinCode !== null
  }

  /** The paired module, as the cloud knows it. */
  get cloudName(): string | undefined {
    return this.BLEName?.replace('VARD-', 'VARDANE-')
  }

  /** The module was given another PIN elsewhere, or this phone was restored without its keychain. */
  get hasOtherPin(): boolean {
    const { blePairedDevice, blePinCode } = this.services.Settings
    return blePairedDevice !== null && blePinCode === null
  }

  get takesCommands(): boolean {
    return this.isReady && !this.connection?.writeLocked
  }

  get isShortening(): boolean {
    const { connection } = this
    if (!connection) return false
    // What an older module does is known by its version.
    return connection.isFilterCanMasksSupported || Number.isNaN(connection._stmVersion)
  }

  /** The module has a filter that nobody can read, and by which it leaves out bytes. */
  get isFilterDamaged(): boolean {
    return this.isSynced && this.isShortening && !this.canPrep
  }

  /** The connection, if anything can be sent on it. That there is none is logged. */
  openConnection(): BleConnection | undefined {
    if (this.connection?.isConnected) return this.connection
    console.log('No connection to VARDANE')
    return undefined
  }

  /**
   * Does something with the module as soon as the link is free. Without a connection it fails with "Disconnected".
   *
   * Failures are logged: whoever has no use for the result can leave it alone. What is urgent waits for no other turn.
   */
  inTurn<Result>(
    work: (ticket: Ticket, connection: BleConnection) => Promise<Result>,
    isUrgent = false,
  ): Promise<Result> {
    const connection = this.openConnection()
    if (!connection) {
      const failure = Promise.reject('Disconnected')
      failure.catch(() => {})
      return failure
    }
    return connection.takeTicket(ticket => work(ticket, connection), isUrgent)
  }
}

addOperations(BleSocketSvc, operations)
