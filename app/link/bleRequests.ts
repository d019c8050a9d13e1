import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { GpsAccount } from '../../classes/BLE/GpsMixin'
import { isIpAddress } from '../../classes/ReadAndWrite/ipAddress'
import type { StaticEthernetSettings } from '../../classes/ReadAndWrite/messageIoRequests'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import type { BleSocketSvc } from './bleSocketSvc'

/** What the app asks of the module by operations of the link. */
export const bleRequests = {
  /** Has the module send the latest frame of every message again. */
  requestCurrentState(this: BleSocketSvc): void {
    if (this.isSynced) this.inTurn((ticket, connection) => connection.getCurrentState(ticket))
  },

  /** Has the module send the latest frames of one DGN again, which is given in hex. */
  requestCurrentStateByDgn(this: BleSocketSvc, dgn: string): void {
    if (!this.connection?.isGetCurrentStateByDgnSupported) this.listeners.raise('getCurrentStateByDgnNotSupported')
    else if (this.isSynced) this.inTurn((ticket, connection) => connection.getCurrentStateByDgn(ticket, dgn))
  },

  /** Has the module use the development relay server. */
  sendDevMode(this: BleSocketSvc): void {
    this.inTurn((ticket, connection) => connection.sendDevMode(ticket))
  },

  sendProdMode(this: BleSocketSvc): void {
    this.inTurn((ticket, connection) => connection.sendProdMode(ticket))
  },

  bleResetDevice(this: BleSocketSvc): Promise<void> {
    return this.inTurn((ticket, connection) => connection.sendResetDevice(ticket))
  },

  /** Asks the module which of its saved networks it is connected to. */
  getConnectedNetwork(this: BleSocketSvc): void {
    this.emit('getWifiSavedNetworks', {})
  },
}

// biome-ignore lint/suspicious/noExplicitAny: each request has data of its own, which its row declares
type Request = (link: BleSocketSvc, data: any) => void
type Work<Result> = (ticket: Ticket, connection: BleConnection) => Promise<Result>

/** What the app asks of the module by name, as `emit` takes it. Answers come as events. */
export const namedRequests: Record<string, Request> = {
  getServerConnectionStatus: link =>
    whenSynced(link, (ticket, connection) => connection.getServerConnectionStatus(ticket), 'serverConnectionStatus'),

  // Ethernet
  getEthernetStatus: link =>
    askEthernet(link, 'getEthernetStatus', (ticket, connection) => connection.getEthernetStatus(ticket)),
  getEthernetSettings: link =>
    askEthernet(link, 'getEthernetSettings', (ticket, connection) => connection.getEthernetSettings(ticket)),
  setEthernetSettings: (link, settings: StaticEthernetSettings) =>
    askEthernet(link, 'setEthernetSettings', (ticket, connection) => connection.setEthernetSettings(ticket, settings)),

  // Wi-Fi. What it finds and how it fares comes as events of the module.
  doWifiScan: link => whenSynced(link, (ticket, connection) => connection.wifiScanStart(ticket)),
  wifiConnect(link, { method, ssid, passphrase, index }: WifiChoice) {
    if (method === 'new') {
      whenSynced(link, (ticket, connection) => connection.wifiConnectNew(ticket, ssid, passphrase))
    } else if (method === 'manual') {
      whenSynced(link, (ticket, connection) => connection.wifiConnectManual(ticket, index))
    }
  },
  getWifiStatus: link => whenSynced(link, (ticket, connection) => connection.getWifiStatus(ticket)),
  getWifiSavedNetworks(link) {
    const work = async (ticket: Ticket, connection: BleConnection) => {
      const networks = await connection.getWifiSavedNetworks(ticket)
      link.showNetwork(networks)
      return networks
    }
    whenSynced(link, work, 'wifiSavedNetworks')
  },
  saveWifiPriorityList(link, networks: { index: number }[]) {
    const indices = networks.map(({ index }) => index)
    whenSynced(link, (ticket, connection) => connection.setWifiPriorityListIndices(ticket, indices))
  },
  saveWifiPassphrase: (link, { index, ssid, passphrase }: WifiChoice) =>
    whenSynced(link, (ticket, connection) => connection.setWifiConfig(ticket, index, ssid, passphrase)),

  // The phones that the module knows. A phone for which it has no slot left may remove others.
  getPairedDevices(link) {
    if (link.isSynced || link.tooManyDevices) {
      tell(link, 'pairedDevices', (ticket, connection) => connection.getPairedDevices(ticket))
    }
  },
  removePairedDevice(link, guid: string) {
    if (link.isSynced || link.tooManyDevices) {
      tell(link, 'pairedDevices', (ticket, connection) => connection.removePairedDevice(ticket, guid))
    }
  },

  // What only newer modules can do
  getGpsLocation: (link, account: GpsAccount) =>
    whenSupported(link, 'isGpsSupported', { tooOld: 'gpsNotSupported', notSynced: 'getGpsLocationNack' }, () =>
      tell(link, 'gpsLocation', (ticket, connection) => connection.getGpsLocation(ticket, account)),
    ),
  bleBroadcastOut: (link, text: string) =>
    whenSupported(
      link,
      'isBleBroadcastSupported',
      { tooOld: 'bleBroadcastNotSupported', notSynced: 'bleBroadcastNack' },
      () => link.inTurn((ticket, connection) => connection.sendBleBroadcastTest(ticket, text)),
    ),
  getAuthenticationLog: link =>
    whenSupported(
      link,
      'isAuthenticationLoggingSupported',
      { tooOld: noLog, notSynced: 'getAuthenticationLogNack' },
      () => tell(link, 'authenticationLog', (ticket, connection) => connection.getAuthenticationLog(ticket)),
    ),
  clearAuthenticationLog: link =>
    whenSupported(
      link,
      'isAuthenticationLoggingSupported',
      { tooOld: noLog, notSynced: 'clearAuthenticationLogNack' },
      () => tell(link, 'authenticationLogCleared', (ticket, connection) => connection.clearAuthenticationLog(ticket)),
    ),

  fwUpdate(link, bundle: string) {
    if (link.isSynced) tell(link, 'fwUpdate', (ticket, connection) => connection.startFirmwareUpdate(ticket, bundle))
    else console.log('No firmware update without a synced link')
  },

  /** Looks for boxes on the coach's network that send infrared codes. What has changed comes as events. */
  deviceList: link =>
    whenSynced(link, async (ticket, connection) =>
      link.gcSyncDeviceList(await connection.getGlobalCacheDeviceList(ticket)),
    ),

  /** Sends a command to a device on the coach's network. One that doesn't leave comes back as "tcpAVLost". */
  tcpAV(link, { data }: { data: string }) {
    const { controlDeviceIpAddress, controlCommand } = JSON.parse(data)
    if (!isIpAddress(controlDeviceIpAddress)) throw new Error(`${controlDeviceIpAddress} is no address`)
    const lost = () => link.listeners.raise('tcpAVLost', { data })
    const connection = link.isSynced ? link.openConnection() : undefined
    // It takes its turn itself.
    if (connection) connection.tcpSend(controlDeviceIpAddress, controlCommand).catch(lost)
    else lost()
  },

  // Files
  getAV: (link, selection) => link.getAV(selection),
  updateAVSelection: (link, selection) => link.updateAVSelection(selection),
  savePushNotificationConfig: (link, rules) => link.savePushNotificationConfig(rules),
}

/** A network that the module is to join or to remember. */
interface WifiChoice {
  method?: string
  /** The place of a saved network. */
  index: number
  ssid: string
  passphrase: string
}

const noLog = 'authenticationLogNotSupported'

/** Asks the module, and tells its answer as an event. When it fails, nothing follows but a line in the log. */
function tell<Result>(link: BleSocketSvc, answer: string, work: Work<Result>): void {
  link.inTurn(work).then(
    result => link.listeners.raise(answer, result),
    () => {},
  )
}

/** Does nothing before the link is synced. */
function whenSynced<Result>(link: BleSocketSvc, work: Work<Result>, answer?: string): void {
  if (!link.isSynced) return
  if (answer) tell(link, answer, work)
  else link.inTurn(work)
}

/** The answer is the name of the request and "Success" or "Failed". */
function askEthernet<Result>(link: BleSocketSvc, request: string, work: Work<Result>): void {
  const failed = (error?: unknown) => link.listeners.raise(`${request}Failed`, error)
  if (link.isSynced) link.inTurn(work).then(result => link.listeners.raise(`${request}Success`, result), failed)
  else failed()
}

/** Tells what is missing instead of asking a module that is too old, or before the link is synced. */
function whenSupported(
  link: BleSocketSvc,
  feature: 'isGpsSupported' | 'isBleBroadcastSupported' | 'isAuthenticationLoggingSupported',
  { tooOld, notSynced }: { tooOld: string; notSynced: string },
  request: () => void,
): void {
  if (link.connection?.isConnected && !link.connection[feature]) link.listeners.raise(tooOld)
  else if (link.isSynced) request()
  else link.listeners.raise(notSynced)
}
