import { Device } from '@capacitor/device'
import { version } from '../package.json'
import type { DeviceInformation } from './Platform'

export async function readDevice(): Promise<DeviceInformation> {
  const [{ identifier }, { platform, name, model, osVersion }] = await Promise.all([Device.getId(), Device.getInfo()])
  return { platform, uuid: identifier, name: name ?? model, model, osVersion, appVersion: version }
}
