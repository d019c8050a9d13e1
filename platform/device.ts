import { Device } from '@capacitor/device'
import { version } from '../package.json'
import type { DeviceInformation } from './Platform'

export async function readDevice(): Promise<DeviceInformation> {
  // A browser keeps it in its store, and has none where that is full or closed.
  const id = Device.getId().catch(() => ({ identifier: 'browser' }))
  const [{ identifier }, { platform, name, model, osVersion }] = await Promise.all([id, Device.getInfo()])
  return { platform, uuid: identifier, name: name ?? model, model, osVersion, appVersion: version }
}
