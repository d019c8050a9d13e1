import type { FoundDevice } from '../../classes/BLE/BleConnectionFactory'
import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
import type { SideBarCtrl } from './sideBarCtrl'

/** What the errors of an authentication mean to the owner; after any of them the PIN can be entered again. */
const errors = ['Timeout', 'Invalid Pin', 'Reject Pin']

/** Finds the module over Bluetooth and proves its PIN. */
export const modulePairing = {
  /** What keeps the panel from using Bluetooth, as the text of the key that calls `enableBluetooth`. */
  bluetoothObstacle(this: SideBarCtrl): 'NEED PERMISSIONS' | 'ENABLE BLUETOOTH' | undefined {
    const { bleConnectionFactory, enabled } = this.services.bleSocketSvc
    if (bleConnectionFactory?.isAlwaysDenied) return 'NEED PERMISSIONS'
    return enabled === false ? 'ENABLE BLUETOOTH' : undefined
  },

  /** Asks for whichever of the two is missing: the permission, or that Bluetooth is switched on. */
  enableBluetooth(this: SideBarCtrl): void {
    const { bleSocketSvc } = this.services
    if (this.bluetoothObstacle() === 'NEED PERMISSIONS') this.alwaysDenied()
    else bleSocketSvc.enableBluetooth()
  },

  async scanNetwork(this: SideBarCtrl): Promise<void> {
    const { bleSocketSvc } = this.services
    try {
      await bleSocketSvc.bleScan()
    } catch (error) {
      console.warn(`The scan failed: ${error}`)
      bleSocketSvc.scanning = false
    }
    this.hasScanned = true
  },

  stopScan(this: SideBarCtrl): void {
    const { bleSocketSvc } = this.services
    bleSocketSvc.scanning = false
    bleSocketSvc.bleStop().catch(error => console.warn(`The scan goes on: ${error}`))
  },

  /**
   * Android doesn't ask again: the owner must grant the permission in the system's settings. The app isn't told when
   * that has happened, so it looks first.
   */
  async alwaysDenied(this: SideBarCtrl): Promise<void> {
    const { bleSocketSvc, platform } = this.services
    if ((await platform.ble.bluetoothPermission(true)) === 'granted') {
      bleSocketSvc.openBluetooth()
      return
    }
    await platform.dialogs.alert(
      "Vardane cannot function without Bluetooth Permissions. Please enable 'Nearby Devices' under this app's permissions in Settings and try again.",
    )
    bleSocketSvc.enableBluetooth()
  },

  showHelp(this: SideBarCtrl): void {
    this.showScanHelp = true
  },

  closeHelp(this: SideBarCtrl): void {
    this.showScanHelp = false
  },

  /** The modules that were found, the strongest signal first. */
  modulesInReach(this: SideBarCtrl): FoundDevice[] {
    return [...this.services.bleSocketSvc.bleDevices.values()].sort((a, b) => a.rssi - b.rssi)
  },

  /** The name of a module in the list. */
  pairingScreenPrefix(name: string): string {
    return name.replace('Vardane', 'VARD').replace('VARDANE', 'VARD').replace('VARDA', 'VARD')
  },

  /** The icon for the `rssi` of a found module. */
  returnSignalBarsSVG(rssi: number): string {
    return `img/connection/signal${barsOf(rssi)}.svg`
  },

  /** What that icon says. */
  signalName(rssi: number): string {
    return `${['Weak', 'Fair', 'Strong'][barsOf(rssi) - 1]} signal`
  },

  bleConnect(this: SideBarCtrl, name: string, address: string): void {
    this.moduleName = name
    this.services.SocketSvc.pair(name, address)
  },

  // The PIN

  /** Without a PIN nothing is sent: the module would count it as a wrong one. */
  bleAuthenticatePin(this: SideBarCtrl): void {
    if (!this.blePin) return
    const pin = sixDigits(this.blePin)
    this.blePin = ''
    this.services.bleSocketSvc.bleAuthenticatePin(pin)
  },

  cancelAuthentication(this: SideBarCtrl): void {
    this.blePin = ''
    this.services.SocketSvc.unPair()
  },

  /** After too many wrong PINs the module takes none for a while. */
  isLockedOut(this: SideBarCtrl): boolean {
    const { pinCountdownMinutes, pinCountdownSeconds } = this.services.bleSocketSvc
    return pinCountdownMinutes > 0 || pinCountdownSeconds > 0
  },

  /** What became of the last PIN, line by line. */
  pinMessages(this: SideBarCtrl): string[] {
    const { SocketSvc, bleSocketSvc } = this.services
    const { pinCountdownMinutes: minutes, pinCountdownSeconds: seconds } = bleSocketSvc
    const error = SocketSvc.authenticationLastError() ?? ''
    const lines: string[] = []
    if (error === 'Invalid Pin') lines.push('Invalid pin entered!')
    else if (!error && bleSocketSvc.hasOtherPin)
      lines.push("This phone doesn't have the module's current PIN. Please enter it.")
    if (this.isLockedOut()) {
      // So the module answers a PIN that is tried during the lock-out.
      if (error === 'Reject Pin') lines.push('Too many invalid attempts!')
      const wait = minutes > 0 ? `${minutes} ${minutes === 1 ? 'minute' : 'minutes'} and ` : ''
      lines.push(`Wait ${wait}${seconds} seconds before trying again.`)
    } else if (errors.includes(error)) {
      lines.push('Please try again.')
    }
    return lines
  },
}

function barsOf(rssi: number): 1 | 2 | 3 {
  const dBm = 95 - rssi
  return dBm < -70 ? 1 : dBm < -50 ? 2 : 3
}
