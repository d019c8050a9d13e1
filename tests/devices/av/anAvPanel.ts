import { vi } from 'vitest'
import type { AvDeviceList, AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import type { IrCodeFile } from '../../../classes/AV/IrCodeFile'
import { aPanel } from '../../panel'
import { settle } from '../../settle'

/** By their keys. */
type Devices = Record<string, Partial<AvDeviceRecord>>

/** A list of devices. One port of an IR gateway points at all of them, unless a test tells another way to a device. */
export function listOf(devices: Devices): AvDeviceList {
  const usual = { GCAddress: '10.0.0.9', GCPort: '1', controlDeviceAddress: { GCAddress: '10.0.0.9' } }
  const records = Object.entries(devices).map(([deviceKey, device]) => [
    deviceKey,
    { deviceKey, deviceName: deviceKey, ...usual, ...device },
  ])
  return Object.fromEntries(records)
}

interface Installation {
  zones?: object
  devices?: Devices
  /** The command files by name, "tv.json". */
  files?: Record<string, IrCodeFile>
  stored?: Record<string, string>
}

/** A panel that knows audio-video devices. */
export function anAvPanel({ zones = {}, devices = {}, files = {}, stored }: Installation = {}) {
  const codes = Object.entries(files).map(([name, file]) => [`avSetup/irCodes/${name}`, file])
  const panel = aPanel({ stored, files: Object.fromEntries(codes) })
  panel.av_qv_Svc.takeAvData({ zones, deviceList: listOf(devices) })
  Object.assign(panel.bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  // They listen from when they are first read.
  panel.avCtrl
  panel.socketDataSvc
  /** What left for the link, such as ["tcpAV", "sendir,1:1,...", "10.0.0.9"]. */
  const emitted: unknown[][] = []
  vi.spyOn(panel.SocketSvc, 'emit').mockImplementation((event, told) => {
    const { data } = (told ?? {}) as { data?: string }
    emitted.push([event, ...(data ? Object.values(JSON.parse(data)) : [])])
  })
  return Object.assign(panel, {
    ctrl: panel.av_qvCtrl,
    emitted,
    /** An event of the link. */
    says: (event: string, told?: unknown) => panel.bleSocketSvc.listeners.raise(event, told),
    /** What the devices got since the last call, after so many ms: "tv hdmi1". */
    async heard(ms = 0) {
      await settle()
      // What a timer sends leaves a moment after it.
      await vi.advanceTimersByTimeAsync(ms + 1)
      const codes = emitted.splice(0).filter(([event]) => event === 'tcpAV')
      return codes.map(([, text]) => String(text).replace('sendir,1:1,', ''))
    },
  })
}
