import { vi } from 'vitest'
import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import type { IrCodeFile } from '../../../classes/AV/IrCodeFile'
import { aPanel } from '../../panel'

/** The port of the IR gateway that points at every device which a test has not told where it is. */
const usual = { GCAddress: '10.0.0.9', GCPort: '1', controlDeviceAddress: { GCAddress: '10.0.0.9' } }

interface Installation {
  zones?: object
  /** By their keys. */
  devices?: Record<string, Partial<AvDeviceRecord>>
  /** The command files by name, "tv.json". */
  files?: Record<string, IrCodeFile>
  stored?: Record<string, string>
}

/** A panel that knows audio-video devices. */
export function anAvPanel({ zones = {}, devices = {}, files = {}, stored }: Installation = {}) {
  const codes = Object.entries(files).map(([name, file]) => [`avSetup/irCodes/${name}`, file])
  const panel = aPanel({ stored, files: Object.fromEntries(codes) })
  const records = Object.entries(devices).map(([deviceKey, device]) => [
    deviceKey,
    { deviceKey, deviceName: deviceKey, ...usual, ...device },
  ])
  panel.av_qv_Svc.takeAvData({ zones, deviceList: Object.fromEntries(records) })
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
  })
}
