/*
 * Turns what the links announce into a table of IR gateways, `globalCache` in `av_qv_Svc`, keyed
 * by address. Single finds and losses change one entry, while a whole list only adds to the table.
 * Each of these paths ends in `refreshDeviceList`, which copies the keys into `ipList` for the
 * set-up to offer. The remaining listeners, also set in the constructor, pass pairing state and
 * the network list to `RootState` and changed AV selections to `av_qv_Svc`.
 */
import { isRecord } from '../../../common/records'
import { Service } from '../../core/Service'
import type { Services } from '../../services'

const GATEWAY = 'GlobalCache'

/** An IR gateway as the links announce it. */
interface Gateway {
  protocol?: string
  address?: string
  port?: number
  make?: string
}

/** Keeps the IR gateways on the coach's network, and what else the links tell that no other service listens to. */
export class SocketDataSvc extends Service {
  constructor(services: Services) {
    super(services)
    const { RootState, SocketSvc, av_qv_Svc } = services
    SocketSvc.on('device-found', gateway => this.#add(gateway ?? {}))
    SocketSvc.on('device-lost', gateway => this.#remove(gateway ?? {}))
    SocketSvc.on('devices', protocols => this.#addAll(protocols))
    SocketSvc.on('updateAVSelection', changed => {
      if (changed?.zones && changed.deviceList) av_qv_Svc.takeChange(changed)
    })

    // The relay server may want the phone to be paired anew.
    SocketSvc.on('connect', () => {
      for (const request of ['pairing-required', 'availableUpdates']) SocketSvc.emitUnchanged(request, {}, () => {})
    })
    SocketSvc.on('authorization required', () => {
      RootState.showPairText = true
      RootState.pairingRequired = true
    })
    SocketSvc.on('pairing-required', required => {
      RootState.pairingRequired = required
    })
    SocketSvc.on('pairingSuccess', () => {
      RootState.pairingRequired = false
    })
    SocketSvc.on('networkList', told => {
      RootState.connectionList = JSON.parse(told?.data)
    })
  }

  /** Has the set-up of devices offer the gateways that are known now. */
  refreshDeviceList(): void {
    const { av_qv_Svc } = this.services
    // The list is a copy that doesn't follow the table, so it has to be made anew after every
    // change there.
    av_qv_Svc.ipList = Object.keys(av_qv_Svc.globalCache)
  }

  #add(gateway: Gateway): void {
    const { protocol, address, port } = gateway
    if (!address) return
    console.log(`FOUND DEVICE! ${protocol} ${address}:${port}`)
    // A gateway that is announced again replaces its former record, unlike in `#addAll`.
    this.services.av_qv_Svc.globalCache[address] = gateway
    this.refreshDeviceList()
  }

  #remove({ protocol, address, port }: Gateway): void {
    const { globalCache } = this.services.av_qv_Svc
    if (!address || !(address in globalCache)) return
    console.log(`LOST DEVICE! ${protocol} ${address}:${port}`)
    delete globalCache[address]
    this.refreshDeviceList()
  }

  #addAll(protocols: unknown): void {
    const { globalCache, ipList } = this.services.av_qv_Svc
    const gateways = recordsAmong(protocols).filter(({ protocol }) => protocol === GATEWAY)
    for (const device of gateways.flatMap(({ devices }) => recordsAmong(devices))) {
      const { address, make } = device
      // `ipList` still holds the addresses from before this message. A known gateway therefore
      // keeps its record and is logged as not added, but if one message names a new address twice,
      // the later record wins.
      if (typeof address === 'string' && make === GATEWAY && !ipList.includes(address)) globalCache[address] = device
      else console.info(`Not Added: ${make}`)
    }
    this.refreshDeviceList()
  }
}

function recordsAmong(list: unknown): Record<string, unknown>[] {
  // Anything but an array counts as empty, so a protocol without a list of devices adds nothing.
  return Array.isArray(list) ? list.filter(isRecord) : []
}
