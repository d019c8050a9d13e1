import type { WebSocketSvc } from './webSocketSvc'

/** In ms: how often the module is looked for, and for how long. */
const INTERVAL = 20_000
const SCAN_TIME = 500
/** In ms: a relay server over which the module was not reached for so long is of no use. */
const PATIENCE = 60_000

/** Finds out when the module is in reach again, also while the relay server is not. */
export const rangeCheck = {
  /** Before `peaceEnd`, by `performance.now()`, a relay server that can be used is not given up. */
  recheckForPairedDevice(this: WebSocketSvc, peaceEnd: number, found: () => void): void {
    if (this.services.Settings.activeSvc !== 'remote') return
    this.lookout.every(INTERVAL, () => {
      const now = performance.now()
      const isUsable = this.isReady || now < this.unreadySince + PATIENCE
      if (!isUsable || now >= peaceEnd) look(this, found)
    })
  },
}

async function look(link: WebSocketSvc, found: () => void): Promise<void> {
  const { RootState, Settings, bleSocketSvc, sideBarCtrl } = link.services
  if (!RootState.appState || sideBarCtrl.bluetoothObstacle() || sideBarCtrl.isLockedOut()) return
  // The owner has asked for no scan, and need not know that one fails.
  const modules = await bleSocketSvc.bleConnectionFactory?.scan(SCAN_TIME, false).catch(() => undefined)
  if (!link.lookout.running || !modules?.has(Settings.blePairedDevice ?? '')) return
  found()
  RootState.apply()
}
