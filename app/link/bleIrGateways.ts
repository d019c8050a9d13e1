import type { BleSocketSvc } from './bleSocketSvc'

const gateway = (address: string) => ({
  protocol: 'GlobalCache',
  address,
  port: 4998,
  make: 'GlobalCache',
  model: 'iTachIP2IR',
})

/** The boxes on the coach's network that send infrared codes, as far as the module knows them. */
export const bleIrGateways = {
  /** Tells the app which have come and gone. */
  gcSyncDeviceList(this: BleSocketSvc, addresses: string[]): void {
    const { gcDeviceList, listeners } = this
    for (const address of addresses) {
      if (gcDeviceList.has(address)) continue
      gcDeviceList.add(address)
      listeners.raise('device-found', gateway(address))
    }
    for (const address of gcDeviceList) {
      if (addresses.includes(address)) continue
      gcDeviceList.delete(address)
      listeners.raise('device-lost', gateway(address))
    }
  },
}
