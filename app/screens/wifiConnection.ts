import type { SavedWifiNetwork, WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import type { SettingsCtrl } from './settingsCtrl'

/** A network that the module is to join, and how it fares. */
export interface WifiAttempt extends WifiNetwork {
  /** What the module's last status was about: at first it may still be leaving another network. */
  ssid: string
  /** What the owner has chosen. */
  readonly chosen: string
  security?: string
  /** As far as the owner has typed it. */
  passphrase: string
  state: 'passphrase_entry' | 'connecting'
}

/** In ms: how long the module may look for the internet once it has an address. */
const INTERNET_TIME = 14_000

/** A module that goes from one network to another has lost nothing. */
const harmlessReasons = ['assoc_leave', 'no reason']

/** Puts the module on a network. */
export const wifiConnection = {
  /** Joins a network, after its passphrase was typed if need be. Of several saved ones with its name, the first is taken. */
  enterWifiPassphrase(
    this: SettingsCtrl,
    { ssid, security }: Pick<WifiAttempt, 'ssid' | 'security'>,
    saved: SavedWifiNetwork | undefined = this.savedNetwork(ssid),
  ): void {
    this.wifiNetworkToConnect = { state: 'passphrase_entry', chosen: ssid, ssid, security, passphrase: '' }
    // One whose passphrase was wrong is asked for it again.
    if (saved && !isRefused(saved)) this.connectToWifi('manual', saved)
    else if (security === 'open') this.connectToWifi('new', { ssid, passphrase: '' })
  },

  cancelWifiPassphrase(this: SettingsCtrl): void {
    this.wifiNetworkToConnect = undefined
  },

  /** Joins a saved network ("manual"), or one by its name and passphrase ("new"). */
  connectToWifi(this: SettingsCtrl, method: 'new' | 'manual', { index, ssid, passphrase }: WifiNetwork): void {
    this.connectionError = false
    this.ipTimeout = false
    this.internetWait.stop()
    Object.assign(this.wifiNetworkToConnect ?? {}, { state: 'connecting', status: 'connecting' })
    const network = method === 'new' ? { ssid, passphrase } : { index }
    this.services.SocketSvc.emit('wifiConnect', { method, ...network })
  },

  /** The passphrase was wrong. */
  badPassword(this: SettingsCtrl): boolean {
    return isRefused(this.wifiNetworkToConnect ?? {})
  },

  /** Leaves the attempt, whatever has come of it. */
  ackConnectionResult(this: SettingsCtrl): void {
    this.returnToFirmwarePage()
    this.wifiNetworkToConnect = undefined
    this.wifiScan()
    this.resetSavedNetworks()
  },

  /** Asks whether the owner has signed in, as some networks demand. */
  recheckInternetConnectivity(this: SettingsCtrl): void {
    Object.assign(this.wifiNetworkToConnect ?? {}, { status: 'got_ip_address' })
    this.services.SocketSvc.emit('getWifiStatus', {})
  },

  /** Leads the owner back to the page on old firmware, if that has led here. */
  returnToFirmwarePage(this: SettingsCtrl): boolean {
    if (!this.fromFwOutOfDatePage) return false
    this.fromFwOutOfDatePage = false
    const { bleSocketSvc } = this.services
    bleSocketSvc.fwOutOfDateWarning = true
    bleSocketSvc.checkConnectionsForFwPage()
    return true
  },
}

/** Follows the module on its way to the internet. */
export function hearWifiStatus(settings: SettingsCtrl): void {
  const { RootState, SocketSvc } = settings.services
  SocketSvc.on('wifiStatus', (network: WifiNetwork) => {
    RootState.wifiInternetStatus = network.status === 'internet_open' ? 'hasInternet' : 'noInternet'
    const { internetWait, wifiNetworkToConnect: attempt } = settings
    if (attempt?.state !== 'connecting') return
    const isChosen = network.ssid === attempt.chosen
    // A module that cannot join it goes back to another one, which is not what the owner wanted.
    if (settings.connectionError && !isChosen) return
    settings.connectionError = isChosen && isFailure(network)
    settings.ipTimeout = false
    Object.assign(attempt, network)
    internetWait.stop()
    if (attempt.status !== 'got_ip_address') return
    internetWait.after(INTERNET_TIME, () => {
      settings.ipTimeout = true
    })
  })
}

const isFailure = ({ reason = 'no reason' }: WifiNetwork) => !harmlessReasons.includes(reason)
const isRefused = ({ reason }: WifiNetwork) => reason === 'auth_fail'
