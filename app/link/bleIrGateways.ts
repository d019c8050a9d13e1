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
    for (const address of addresses) if (!this.gcDeviceList.has(address)) this.gcAddDevice(address)
    for (const address of this.gcDeviceList) if (!addresses.includes(address)) this.gcRemoveDevice(address)
  },

  gcAddDevice(this: BleSocketSvc, address: string): void {
    this.gcDeviceList.add(address)
    this.listeners.raise('device-found', gateway(address))
  },

  gcRemoveDevice(this: BleSocketSvc, address: string): void {
    this.gcDeviceList.delete(address)
    this.listeners.raise('device-lost', gateway(address))
  },
}
