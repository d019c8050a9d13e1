import type { EthernetSettingsRecord } from '../../classes/ReadAndWrite/EthernetApiMixin'
import type { PairedPhone } from '../../classes/ReadAndWrite/PairedDevicesApiMixin'
import type { SavedWifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { addOperations, type Joined, Service } from '../core/Service'
import type { Services } from '../services'
import { coachInformation } from './coachInformation'
import { ethernetSettings, hearEthernet, readyToTest } from './ethernetSettings'
import { landingPage } from './landingPage'
import { moduleTests } from './moduleTests'
import { hearPairedPhones, pairedPhones } from './pairedPhones'
import { hearWifiStatus, type WifiAttempt, wifiConnection } from './wifiConnection'
import { hearWifiNetworks, type SeenNetwork, wifiNetworks } from './wifiNetworks'

const operations = [
  coachInformation,
  ethernetSettings,
  landingPage,
  moduleTests,
  pairedPhones,
  wifiConnection,
  wifiNetworks,
] as const
export interface SettingsCtrl extends Joined<typeof operations> {}

/** The settings screens: those of the panel, and those of the module's networks and phones. */
export class SettingsCtrl extends Service {
  /** Hides what only support needs on the diagnostics screen. */
  hideButton = true

  // The networks that the module sees and those that it has saved
  wifiLocalNetworks: SeenNetwork[] = []
  wifiScanning = false
  readonly scanEnd = this.services.timers.create()
  /** In the order in which the module tries them. It is the link's own list, so that a change lasts. */
  wifiSavedNetworks: SavedWifiNetwork[] = []
  /** The same networks in the order that was last read. */
  wifiSavedNetworksOrig: SavedWifiNetwork[] = []
  /** The places of networks without a name for which the list was read again. */
  readonly wifiSlotsSought = new Set<number>()
  showWifiSavedNetworks = false
  /** A copy of the network whose passphrase is being typed. */
  wifiNetworkToEdit: SavedWifiNetwork | undefined

  // The network that the module is to join
  wifiNetworkToConnect: WifiAttempt | undefined
  /** The module could not join it. */
  connectionError = false
  /** The module has had an address for a while, but no internet. */
  ipTimeout = false
  readonly internetWait = this.services.timers.create()
  /** The owner has come from the page on old firmware, and is led back there. */
  fromFwOutOfDatePage = false

  // The module's Ethernet port
  /** As it is being edited; not there before it was read. */
  ethernetData: EthernetSettingsRecord | undefined
  /** The same as the module has it. */
  savedEthernetData: EthernetSettingsRecord | undefined
  ethernetReadFailed = false
  savingEthernetSettings: 'saving' | 'saved' | 'failed' | 'refused' | undefined
  readonly ethernetNotice = this.services.timers.create()
  /** What the test of the port has found. */
  ethernetStatus = readyToTest

  // The phones that may control the coach
  pairedDevices: PairedPhone[] = []
  /** The module was asked for them, or to remove one. */
  pairedDeviceScan = false
  readonly phonesWait = this.services.timers.create()
  pairedDevicesFailed = false
  /** The phone that is to be removed, once the owner has confirmed it. */
  deviceToDelete: PairedPhone | undefined
  /** The phone that is to get a nickname. */
  deviceToEdit: PairedPhone | undefined
  editMessage = ''
  /** That message says why a nickname was not taken. */
  isNicknameRefused = false

  /** Confirms a choice of the landing page for a moment. */
  savedText = ''
  readonly savedTextEnd = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.RootState.ethernetStatus = this.ethernetStatus
    hearEthernet(this)
    hearPairedPhones(this)
    hearWifiNetworks(this)
    hearWifiStatus(this)
  }

  /** The page that the panel opens on, and its zone; null for the home screen. */
  get customPage(): string | null {
    return this.services.platform.storage.get('customHomePage')
  }

  get customSubPage(): string | null {
    return this.services.platform.storage.get('customSubPage')
  }

  toggleHideButton(): void {
    this.hideButton = !this.hideButton
  }
}

addOperations(SettingsCtrl, operations)
