import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { SavedWifiNetwork, WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import type { ScreenName } from '../core/navSvc'
import type { SettingsCtrl } from './settingsCtrl'

/** A network that the module sees: its name, its security, and how strong it is. */
export type SeenNetwork = LinkEventArgs<'wifiScanResult'>

/** In ms: how long a scan is waited for, and how long its end is put off for late networks. */
const SCAN_TIME = 30_000
const LATE_NETWORKS = 1000

/** The screens that name the network of the module. They read the list of its networks as they are opened. */
const networkScreens: ScreenName[] = ['settings', 'wifiSettings']

/** The networks that the module sees, and those that it has saved. */
export const wifiNetworks = {
  /** Opens the Wi-Fi page. From the page on old firmware the owner is led back there. */
  openNetworkList(this: SettingsCtrl, fromFwOutOfDatePage = false): void {
    this.fromFwOutOfDatePage = fromFwOutOfDatePage
    this.cancelWifiPassphrase()
    this.cancelWifiEdit()
    this.showWifiSavedNetworks = false
    this.wifiScan()
    this.resetSavedNetworks()
    this.services.RootState.changeScreen('wifiSettings', 'footer')
  },

  /** Leaves the Wi-Fi page. */
  exitNetwork(this: SettingsCtrl): void {
    if (!this.returnToFirmwarePage()) this.services.RootState.changeScreen('networkSettings', 'footer')
  },

  wifiScan(this: SettingsCtrl): void {
    if (this.wifiScanning) return
    this.wifiLocalNetworks = []
    this.wifiScanning = true
    this.services.SocketSvc.emit('doWifiScan', {})
    endScan(this, SCAN_TIME)
  },

  /** Reads the saved networks again: those that were joined have been added. */
  resetSavedNetworks(this: SettingsCtrl): void {
    this.wifiSavedNetworks = []
    this.wifiSavedNetworksOrig = []
    this.services.SocketSvc.emit('getWifiSavedNetworks', {})
  },

  setShowWifiSavedNetworks(this: SettingsCtrl, show: boolean): void {
    this.showWifiSavedNetworks = show
    // Another phone may have changed them.
    if (show) this.services.SocketSvc.emit('getWifiSavedNetworks', {})
    else this.wifiScan()
  },

  savedNetwork(this: SettingsCtrl, ssid: string): SavedWifiNetwork | undefined {
    return this.wifiSavedNetworks.find(network => network.ssid === ssid)
  },

  // The order in which the module tries them

  wifiMovePriorityUp(this: SettingsCtrl, position: number): void {
    swap(this, position - 1)
  },

  wifiMovePriorityDown(this: SettingsCtrl, position: number): void {
    swap(this, position)
  },

  // One of them

  wifiEdit(this: SettingsCtrl, network: SavedWifiNetwork): void {
    this.wifiNetworkToEdit = { ...network }
  },

  cancelWifiEdit(this: SettingsCtrl): void {
    this.wifiNetworkToEdit = undefined
  },

  /** Keeps the passphrase that was typed. */
  wifiEditSave(this: SettingsCtrl): void {
    const edited = this.wifiNetworkToEdit
    if (!edited) return
    const { index, passphrase } = edited
    // With another passphrase, it is worth a new try.
    for (const network of this.wifiSavedNetworks) {
      if (network.index === index) Object.assign(network, { passphrase, reason: undefined })
    }
    this.services.SocketSvc.emit('saveWifiPassphrase', edited)
    this.cancelWifiEdit()
  },

  async wifiForget(this: SettingsCtrl, { index, ssid }: SavedWifiNetwork): Promise<void> {
    const { SocketSvc, platform } = this.services
    if (!(await platform.dialogs.confirm(`Are you sure you want to forget: ${ssid}?`))) return
    for (const list of [this.wifiSavedNetworks, this.wifiSavedNetworksOrig]) {
      const position = list.findIndex(network => network.index === index)
      if (position >= 0) list.splice(position, 1)
    }
    SocketSvc.emit('saveWifiPriorityList', this.wifiSavedNetworksOrig)
    this.cancelWifiEdit()
  },
}

/** Follows what the module finds. */
export function hearWifiNetworks(settings: SettingsCtrl): void {
  const { SocketSvc, bleSocketSvc, navSvc } = settings.services
  SocketSvc.on('ready', () => {
    // The panel may have opened on this page.
    if (navSvc.currentScreen === 'settings') bleSocketSvc.getConnectedNetwork()
  })
  SocketSvc.on('savedNetworksChanged', () => {
    if (networkScreens.includes(navSvc.currentScreen)) bleSocketSvc.getConnectedNetwork()
  })
  SocketSvc.on('wifiScanResult', (network: SeenNetwork) => addNetwork(settings.wifiLocalNetworks, network))
  SocketSvc.on('wifiScanDone', () => endScan(settings, LATE_NETWORKS))
  SocketSvc.on('wifiStatus', ({ index, ssid, connected }: WifiNetwork) => {
    if (!index || !connected) return
    if (ssid !== undefined) {
      settings.wifiSlotsSought.delete(index)
    } else if (networkScreens.includes(navSvc.currentScreen) && !settings.wifiSlotsSought.has(index)) {
      // Another phone has had the module join it. One that is not on the list even then has been forgotten.
      settings.wifiSlotsSought.add(index)
      bleSocketSvc.getConnectedNetwork()
    }
  })
  SocketSvc.on('wifiSavedNetworks', (networks: SavedWifiNetwork[]) => {
    if (!Array.isArray(networks)) throw new TypeError('This is no list of networks')
    settings.wifiSavedNetworks = networks
    settings.wifiSavedNetworksOrig = [...networks]
    SocketSvc.emit('getWifiStatus')
  })
}

/** A network with several senders counts as its strongest one. */
function addNetwork(networks: SeenNetwork[], network: SeenNetwork): void {
  const known = networks.find(({ ssid }) => ssid === network.ssid)
  if (!known) networks.push(network)
  else if (network.rssi > known.rssi) known.rssi = network.rssi
}

function endScan(settings: SettingsCtrl, ms: number): void {
  settings.scanEnd.after(ms, () => {
    settings.wifiScanning = false
  })
}

/** Lets a network and the next one change places, here and in the module. */
function swap({ wifiSavedNetworks: networks, services }: SettingsCtrl, position: number): void {
  networks.splice(position, 2, networks[position + 1], networks[position])
  services.SocketSvc.emit('saveWifiPriorityList', networks)
}
