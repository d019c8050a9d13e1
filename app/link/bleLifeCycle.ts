import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import type { AdapterStatus } from '../../platform/Platform'
import type { BleSocketSvc } from './bleSocketSvc'

/** In ms: how long an unused connection stays open while the app is in the background. */
const IDLE_TIME = 60_000

/** From the phone's Bluetooth to an open connection, and back. */
export const bleLifeCycle = {
  /** Starts to follow the phone's Bluetooth adapter: whenever that is on, the paired module is connected. */
  openBluetooth(this: BleSocketSvc): void {
    const { platform, timers, RootState } = this.services
    this.loadDefaultFilter()
    this.bleConnectionFactory = new BleConnectionFactory(platform, timers)
    // It fails when the adapter is off, which is reported as well.
    this.bleConnectionFactory.initialize(status => this.bluetoothChanged(status)).catch(() => {})
    RootState.apply()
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
    this.bleDevices = (await this.bleConnectionFactory?.scan(scanPeriod)) ?? this.bleDevices
    this.scanning = false
    this.services.RootState.apply()
  },

  async bleStop(this: BleSocketSvc): Promise<void> {
    await this.bleConnectionFactory?.scanStop()
  },

  // Pairing

  /** Connects to a module that the owner has chosen, which then wants its PIN. */
  pair(this: BleSocketSvc, name: string, address: string): void {
    if (!this.isPaired) this.connectTo(name, address)
  },

  /** Forgets the module, and with it all that is stored but the identity of this phone. */
  unPair(this: BleSocketSvc): void {
    const { Settings, RootState, backendSvc, platform } = this.services
    const { storage } = platform
    const { deviceUUIDKey } = Settings
    for (const item of [
      'blePairedDeviceName',
      'blePairedDevice',
      'blePinCode',
      'coachId',
      // Those of one coach must never reach another.
      'cachedFloorPlanName',
      'cachedFloorPlan',
      'filterFile',
      'avData',
      'avDataVersion',
    ] as const) {
      Settings[item] = null
    }
    for (const key of storage.keys()) storage.remove(key)
    Settings.deviceUUIDKey = deviceUUIDKey
    RootState.selectedFloorPlan = null
    backendSvc.leaveCustomHome()
    this.BLEName = null
    this.bleDevices = new Map()
    this.canPrep = undefined
    this.avData = undefined
    this.avDataVersion = ''
    this.tooManyDevices = false
    this.connectedNetwork = { ssid: 'None' }
    this.networkConnection = 'None'
    this.pairingNext = undefined
    this.connection?.disconnect()
    RootState.apply()
  },

  // The connection

  connectPaired(this: BleSocketSvc): void {
    const { blePairedDeviceName, blePairedDevice } = this.services.Settings
    if (this.isPaired && blePairedDevice) this.connectTo(blePairedDeviceName ?? '', blePairedDevice)
  },

  connectTo(this: BleSocketSvc, name: string, address: string): void {
    if (!this.enabled || this.resting || !this.bleConnectionFactory) return
    const connection = this.bleConnectionFactory.createConnection(name, address)
    const replaced = this.connection
    if (replaced && replaced !== connection) {
      this.forgetConnection()
      replaced.disconnect()
    }
    this.connecting = true
    this.connection = connection
    // A connection that is made in the background is closed there after a while, too.
    if (!this.services.RootState.appState && !this.idle.running) this.awaitIdleness()
    if (connection.isInitialized) {
      connection.on('event.disconnected', () => this.connectionDropped(connection))
      connection.connect().then(
        () => this.connectionOpened(connection),
        reason => console.log(`Not connected: ${reason}`),
      )
    } else {
      // A connection connects only once. Its end makes room for a new one.
      if (!this.isPaired) this.pairingNext = { name, address }
      connection.disconnect()
    }
  },

  connectionOpened(this: BleSocketSvc, connection: BleConnection): void {
    if (connection !== this.connection) return
    const { RootState, Settings } = this.services
    this.connecting = false
    this.isConnected = true
    // In the background the timer goes on, so that the connection doesn't stay open there.
    if (RootState.appState) this.idle.stop()
    this.listenForRefusals(connection)
    if (this.BLEName !== connection.name) {
      this.BLEName = connection.name
      Settings.blePairedDeviceName = connection.name
      // It was another module that refused a PIN.
      this.forgetRefusal()
    }
    const pin = Settings.blePinCode
    if (this.isPaired && pin) this.bleAuthenticatePin(pin)
    RootState.apply()
  },

  connectionDropped(this: BleSocketSvc, connection: BleConnection): void {
    if (connection !== this.connection) return
    const { RootState } = this.services
    const { pairingNext } = this
    RootState.resetDummyStatuses()
    this.forgetConnection()
    if (this.isPaired) this.connectPaired()
    else if (pairingNext) this.connectTo(pairingNext.name, pairingNext.address)
    RootState.apply()
  },

  /** Resets everything that was known of the connection. */
  forgetConnection(this: BleSocketSvc): void {
    this.lowerFlags()
    this.connection = undefined
    this.heard = undefined
    this.pairingNext = undefined
    this.gcDeviceList.clear()
    this.avDataReread.stop()
  },

  lowerFlags(this: BleSocketSvc): void {
    this.isAuthenticated = false
    this.isSynced = false
    this.isConnected = false
    this.scanning = false
    this.connecting = false
    this.authenticating = false
  },

  /** Stops using the connection, which stays open until another one is asked for or the app is left. */
  closeConnection(this: BleSocketSvc): void {
    const { RootState, build } = this.services
    if (build.configBuildMode) return
    this.lowerFlags()
    if (this.connection) this.awaitIdleness()
    RootState.apply()
  },

  awaitIdleness(this: BleSocketSvc): void {
    this.idle.after(IDLE_TIME, () => this.closeIdleConnection())
  },

  async closeIdleConnection(this: BleSocketSvc): Promise<void> {
    const { RootState } = this.services
    const { connection } = this
    RootState.resetDummyStatuses()
    console.log('App is idle, disconnecting.')
    if (RootState.appState) return
    // Forgotten first: `connectionDropped` would connect again, even in the background.
    this.forgetConnection()
    await connection?.disconnect()
    console.log('idleDisconnect() success!')
  },

  // The choice of the link

  setActive(this: BleSocketSvc, active: boolean): void {
    this.active = active
    this.resting = !active && this.isSynced
    if (active) this.connectPaired()
    else this.closeConnection()
  },
}
