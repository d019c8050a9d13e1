import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import type { AdapterStatus } from '../../platform/Platform'
import { leaveCoach } from '../core/leavingCoach'
import type { BleSocketSvc } from './bleSocketSvc'

/** In ms: how long an unused connection stays open while the app is in the background. */
const IDLE_TIME = 60_000
/** The same on an iPhone. That suspends the app within seconds, and would keep its place at the module for hours. */
const IPHONE_IDLE_TIME = 500

/** From the phone's Bluetooth to an open connection, and back. */
export const bleLifeCycle = {
  /** Starts to follow the phone's Bluetooth adapter: whenever that is on, the paired module is connected. */
  openBluetooth(this: BleSocketSvc): void {
    const { platform, timers } = this.services
    this.loadDefaultFilter()
    this.bleConnectionFactory = new BleConnectionFactory(platform, timers)
    // It fails when the adapter is off, which is reported as well.
    this.bleConnectionFactory.initialize(status => this.bluetoothChanged(status)).catch(() => {})
  },

  /** Lets the screens run without a module while a configuration is being made. */
  pretendToBeReady(this: BleSocketSvc): void {
    const { Settings, build } = this.services
    Settings.blePairedDevice = 'FF:FF:FF:FF:FF'
    Settings.blePinCode = build.configBuildPin
    this.isConnected = true
    this.isAuthenticated = true
    this.isSynced = true
  },

  bluetoothChanged(this: BleSocketSvc, { status }: AdapterStatus): void {
    this.enabled = status === 'enabled'
    if (this.enabled) this.connectPaired()
    else if (this.connection) this.closeConnection()
    this.services.RootState.apply()
  },

  /** Asks the owner to switch Bluetooth on. */
  enableBluetooth(this: BleSocketSvc): void {
    this.bleConnectionFactory?.enableBluetooth()
  },

  // The modules in reach

  /** Fills `bleDevices`. `scanPeriod` is in ms. After a failure `scanning` stays true: whoever asked resets it. */
  async bleScan(this: BleSocketSvc, scanPeriod?: number): Promise<void> {
    this.scanning = true
    this.bleDevices = new Map()
    const scan = this.bleConnectionFactory?.scan(scanPeriod).finally(() => this.services.RootState.apply())
    this.bleDevices = (await scan) ?? this.bleDevices
    this.scanning = false
  },

  async bleStop(this: BleSocketSvc): Promise<void> {
    await this.bleConnectionFactory?.scanStop()
  },

  // Pairing

  /** Connects to a module that the owner has chosen, which then wants its PIN. */
  pair(this: BleSocketSvc, name: string, address: string): void {
    if (!this.isPaired) connectTo(this, name, address)
  },

  /** Gives the module up, and with it all that is known of its coach. */
  unPair(this: BleSocketSvc): void {
    const { connection } = this
    this.isLeaving = true
    forgetConnection(this)
    leaveCoach(this.services, connection?.disconnect())
  },

  // The connection

  /** Connects to the module that this phone knows, even if its PIN has to be entered anew. */
  connectPaired(this: BleSocketSvc): void {
    const { blePairedDeviceName, blePairedDevice } = this.services.Settings
    if (blePairedDevice) connectTo(this, blePairedDeviceName ?? '', blePairedDevice)
  },

  /** Stops using the connection, which stays open until another one is asked for or the app is left. */
  closeConnection(this: BleSocketSvc): void {
    if (this.services.build.configBuildMode) return
    lowerFlags(this)
    this.reconnection.stop()
    if (this.connection) awaitIdleness(this)
  },

  /** Gives up a connection over which the module has not said what it should. The next one may fare better. */
  dropConnection(this: BleSocketSvc): void {
    this.closeConnection()
    // In the background nothing shall connect, and a phone without a slot frees one over the connection that it has.
    if (this.active && this.services.RootState.appState && !this.tooManyDevices) this.connection?.disconnect()
  },

  // The choice of the link

  setActive(this: BleSocketSvc, active: boolean): void {
    this.active = active
    this.resting = !active && this.isSynced
    this.tooManyDevices = false
    // Who comes back to the app does not wait for what failed before.
    this.connectionsInVain = 0
    if (!active) this.closeConnection()
    else if (!this.isReady) this.connectPaired()
  },
}

function connectTo(link: BleSocketSvc, name: string, address: string): void {
  const { services, bleConnectionFactory } = link
  if (!link.enabled || link.resting || link.isLeaving || !bleConnectionFactory) return
  link.reconnection.stop()
  const connection = bleConnectionFactory.createConnection(name, address)
  const replaced = link.connection
  if (replaced && replaced !== connection) {
    forgetConnection(link)
    replaced.disconnect()
  }
  link.connecting = true
  link.connection = connection
  // A connection that is made in the background is closed there after a while, too.
  if (!services.RootState.appState && !link.idle.running) awaitIdleness(link)
  if (connection.isInitialized) {
    connection.on(/.+/, () => services.RootState.apply())
    connection.on('event.disconnected', () => connectionDropped(link, connection))
    connection.connect().then(
      () => connectionOpened(link, connection),
      reason => console.log(`Not connected: ${reason}`),
    )
  } else {
    // A connection connects only once. Its end makes room for a new one.
    link.connectingNext = { name, address }
    connection.disconnect()
  }
}

function connectionOpened(link: BleSocketSvc, connection: BleConnection): void {
  if (connection !== link.connection) return
  const { RootState, Settings } = link.services
  link.connecting = false
  link.isConnected = true
  // In the background the timer goes on, so that the connection doesn't stay open there.
  if (RootState.appState) link.idle.stop()
  link.listenForRefusals(connection)
  if (link.BLEName !== connection.name) {
    link.BLEName = connection.name
    Settings.blePairedDeviceName = connection.name
    // It was another module that refused a PIN.
    link.forgetRefusal()
  }
  const pin = Settings.blePinCode
  if (link.isPaired && pin) link.bleAuthenticatePin(pin)
}

function connectionDropped(link: BleSocketSvc, connection: BleConnection): void {
  if (connection !== link.connection) return
  const { connectingNext } = link
  outdateStatuses(link)
  forgetConnection(link)
  if (connectingNext) connectTo(link, connectingNext.name, connectingNext.address)
  else link.reconnection.after(pauseBefore(link), () => link.connectPaired())
  link.connectionsInVain++
}

/** In ms. A module that was synced is connected again at once; one that never gets so far, after longer and longer. */
function pauseBefore({ connectionsInVain, isPaired, pinCountdownMinutes, pinCountdownSeconds }: BleSocketSvc): number {
  const pause = connectionsInVain && 2 ** Math.min(connectionsInVain - 1, 6)
  // Until then, the module refuses the right PIN as well.
  const lockOut = isPaired ? pinCountdownMinutes * 60 + pinCountdownSeconds : 0
  return 1000 * Math.max(pause, lockOut)
}

/** Has machinery wait until the coach is heard again. While the remote link is in use, the coach is heard there. */
function outdateStatuses({ active, services }: BleSocketSvc): void {
  if (active) services.RootState.resetDummyStatuses()
}

/** Resets everything that was known of the connection. */
function forgetConnection(link: BleSocketSvc): void {
  lowerFlags(link)
  link.tooManyDevices = false
  link.connection = undefined
  link.heard = undefined
  link.connectingNext = undefined
  link.gcDeviceList.clear()
  link.avDataReread.stop()
  link.foreignLock.stop()
}

function lowerFlags(link: BleSocketSvc): void {
  link.isAuthenticated = false
  link.isSynced = false
  link.isConnected = false
  link.scanning = false
  link.connecting = false
  link.authenticating = false
}

function awaitIdleness(link: BleSocketSvc): void {
  const { RootState, SocketSvc, platform } = link.services
  const isSuspendedSoon = platform.device.platform === 'ios' && !RootState.appState
  link.idle.after(isSuspendedSoon ? IPHONE_IDLE_TIME : IDLE_TIME, () => {
    if (isSuspendedSoon && SocketSvc.isFinishing) awaitIdleness(link)
    else closeIdleConnection(link)
  })
}

async function closeIdleConnection(link: BleSocketSvc): Promise<void> {
  const { RootState } = link.services
  const { connection } = link
  outdateStatuses(link)
  console.log('App is idle, disconnecting.')
  if (RootState.appState) return
  // Forgotten first: a connection that counts would be made anew, even in the background.
  forgetConnection(link)
  await connection?.disconnect()
  console.log('idleDisconnect() success!')
}
