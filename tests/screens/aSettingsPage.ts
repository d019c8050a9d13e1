import { vi } from 'vitest'
import { aPanel } from '../panel'

/** A panel whose module says what the test lets it, with what it was asked: `['doWifiScan', {}]`. */
export function aSettingsPage(options?: Parameters<typeof aPanel>[0]) {
  const panel = aPanel(options)
  const asked: unknown[][] = []
  const { bleSocketSvc, settingsCtrl } = panel
  vi.spyOn(bleSocketSvc, 'emit').mockImplementation((request, data) => {
    asked.push(data === undefined ? [request] : [request, structuredClone(data)])
  })
  const tell = (event: string, told?: unknown) => bleSocketSvc.listeners.raise(event, told)
  return { panel, settings: settingsCtrl, asked, tell }
}
