import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { BleSocketSvc } from './bleSocketSvc'

/** A Wi-Fi network that the module remembers. */
export interface SavedNetwork {
  ssid: string
  connected?: boolean
}

/** What the panel asks of the module by itself, and how it follows the module's networks. */
export const bleRequests = {
  /** Lets the module tell once more the last state of every frame that it forwards. */
  requestCurrentState(this: BleSocketSvc): void {
    if (this.isSynced) this.inTurn((ticket, connection) => connection.getCurrentState(ticket))
  },

  /** The same for the frames of one DGN, in hex. */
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

  bleResetDevice(this: BleSocketSvc): void {
    this.inTurn((ticket, connection) => connection.sendResetDevice(ticket))
  },

  /** Asks the module which of its saved networks it is connected to. */
  getConnectedNetwork(this: BleSocketSvc): void {
    this.emit('getWifiSavedNetworks', {})
  },

  /** Follows what the module tells unasked, for as long as the panel runs. */
  listenToModule(this: BleSocketSvc): void {
    this.listeners.on('wifiSavedNetworks', (networks: SavedNetwork[]) => this.showNetwork(networks))
    this.listeners.on('authenticationLogUpdated', update => this.updateAuthenticationLog(update))
    this.listeners.on('writeLocked', lock => this.avDataLocked(lock))
    this.listeners.on('writeUnlocked', lock => this.avDataUnlocked(lock))
  },

  showNetwork(this: BleSocketSvc, networks: SavedNetwork[]): void {
    this.connectedNetwork = networks.find(network => network.connected) ?? this.connectedNetwork
    const isWired = this.serverConnection.transport === 'ethernet'
    this.networkConnection = isWired ? 'Ethernet' : this.connectedNetwork.ssid
    this.services.RootState.apply()
  },

  /** Keeps the connection's copy of the log up to date. */
  updateAuthenticationLog(this: BleSocketSvc, update: Partial<LinkEventArgs<'authenticationLogUpdated'>>): void {
    const { status, index, entry } = update
    if (!this.connection?.isAuthenticationLoggingSupported) return
    if (index === undefined || entry === undefined) console.log('Invalid authenticationLogUpdated event received.')
    else if (status === 'success') this.connection._handleAuthenticationLogUpdated(index, entry)
  },
}
