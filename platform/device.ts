import { App } from '@capacitor/app'
import { Device } from '@capacitor/device'
import { version } from '../package.json'
import type { DeviceInformation } from './Platform'

export async function readDevice(): Promise<DeviceInformation> {
  // A browser keeps it in its store, and has none where that is full or closed.
  const id = Device.getId().catch(() => ({ identifier: 'browser' }))
  // The version that a store shows. In a browser there is no app, only the panel.
  const app = App.getInfo().catch(() => ({ version }))
  const [{ identifier }, info, { version: appVersion }] = await Promise.all([id, Device.getInfo(), app])
  const { platform, name, model, osVersion } = info
  return { platform, uuid: identifier, name: name ?? model, model, osVersion, appVersion }
}
