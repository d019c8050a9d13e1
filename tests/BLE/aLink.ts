import type { Services } from '../../app/services'
import { BleConnection } from '../../classes/BLE/BleConnection'
import { Timers } from '../../common/timers'
import { MemoryPlatform } from '../../platform/memory'
import type { DeviceInformation } from '../../platform/Platform'
import { ScriptedModule } from './ScriptedModule'

export const iPhone = { platform: 'ios', osVersion: '18.1' } as const
export const android = (osVersion: string) => ({ platform: 'android', osVersion }) as const

/** Timers without a screen. */
export const aTimers = () => new Timers({ RootState: { apply: () => {} } } as unknown as Services)

/** A connection that has not connected yet, with the Bluetooth and the module that it will find. */
export function aLink(phone: Partial<DeviceInformation> = iPhone) {
  const platform = new MemoryPlatform()
  const timers = aTimers()
  Object.assign(platform.device, phone)
  const { ble } = platform
  const module = new ScriptedModule(ble)
  const connection = new BleConnection(platform, timers, 'Vardane 0042', 'C0:FF:EE:00:00:42')
  return { platform, timers, ble, module, connection }
}

/** The same, connected and authenticated, and idle. */
export async function anOpenLink(phone?: Partial<DeviceInformation>) {
  const link = aLink(phone)
  await link.connection.connect()
  await link.connection.authenticate(link.module.pin)
  link.ble.asked = []
  return link
}
