import type { WebSocketSvc } from './webSocketSvc'

/** In ms: how often the module is looked for, and for how long. */
const INTERVAL = 20_000
const SCAN_TIME = 500

/** Goes back to the local link as soon as the module is in reach again, also while the relay server is not. */
export const rangeCheck = {
  recheckForPairedDevice(this: WebSocketSvc): void {
    if (this.services.Settings.activeSvc === 'remote') this.lookout.every(INTERVAL, () => look(this))
  },
}

async function look(link: WebSocketSvc): Promise<void> {
  const { RootState, Settings, SocketSvc, bleSocketSvc, sideBarCtrl } = link.services
  if (!RootState.appState || sideBarCtrl.bluetoothObstacle()) return
  // The owner has asked for no scan, and need not know that one fails.
  const modules = await bleSocketSvc.bleConnectionFactory?.scan(SCAN_TIME, false).catch(() => undefined)
  if (!link.lookout.running || !modules?.has(Settings.blePairedDevice ?? '')) return
  SocketSvc.switchConnection()
  RootState.apply()
}
