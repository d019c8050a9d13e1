/*
 * Checks when the banner at the top closes by itself. The link's "ready" starts the wait, and the
 * banner closes only when the configuration is no longer downloading, no finger is down and its
 * owner has not touched it in the meantime. Closing moves the page, which is why the gestures are
 * told to settle.
 */
import { expect, test, vi } from 'vitest'
import { press } from '../finger'
import { aPanel } from '../panel'

/** A panel whose link is up and whose configuration is loaded; `ready` is the link's event. */
function aConnectedPanel() {
  const panel = aPanel()
  const { SocketSvc, bleSocketSvc, configLoaderSvc, marqueeMarkCtrl: banner } = panel
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  SocketSvc.configDataReady = true
  return { panel, banner, configLoaderSvc, ready: () => bleSocketSvc.listeners.raise('ready') }
}

test('the banner closes once the panel is connected and knows its coach', () => {
  const { banner, ready, configLoaderSvc } = aConnectedPanel()
  ready()
  configLoaderSvc.downloading = true
  vi.advanceTimersByTime(60_000)
  expect(banner.closed).toBe(false)

  // The wait starts afresh when the download ends: after one second the banner is still open,
  // after two it has closed.
  configLoaderSvc.downloading = false
  vi.advanceTimersByTime(1000)
  expect(banner.closed).toBe(false)
  vi.advanceTimersByTime(1000)
  expect(banner.closed).toBe(true)
})

// A second "ready" during or after the wait must not close the banner twice, but one that finds it
// opened again closes it.
test('it closes again after every connection, once', () => {
  const { banner, ready } = aConnectedPanel()
  const close = vi.spyOn(banner, 'setHeader')
  ready()
  vi.advanceTimersByTime(5000)
  ready()
  vi.advanceTimersByTime(60_000)
  expect(close).toHaveBeenCalledTimes(1)

  banner.toggleHeader()
  ready()
  vi.advanceTimersByTime(60_000)
  expect(banner.closed).toBe(true)
})

test('a banner that its owner has opened in the meantime stays open', () => {
  const { banner, ready } = aConnectedPanel()
  ready()
  vi.advanceTimersByTime(3000)
  // Two turns leave the banner as open as before, so its state alone would not show that the owner
  // was there.
  for (let i = 0; i < 2; i++) banner.toggleHeader()
  vi.advanceTimersByTime(60_000)
  expect(banner.closed).toBe(false)
})

test('the page does not move under a finger, nor under one that is on its way', () => {
  const { panel, banner, ready } = aConnectedPanel()
  const settle = vi.spyOn(panel.gestures, 'settle')
  const finger = press(panel, 'sofaSlide')
  ready()
  // The finger holds up the closing for as long as it is down, and the lift lets it happen within
  // a second.
  vi.advanceTimersByTime(20_000)
  expect(banner.closed).toBe(false)
  finger.lift()
  vi.advanceTimersByTime(1000)
  expect(banner.closed).toBe(true)
  expect(settle).toHaveBeenCalledOnce()

  banner.toggleHeader()
  expect(settle).toHaveBeenCalledTimes(2)
})

test('an empty stored text counts as none', () => {
  const { marqueeMarkSvc } = aPanel({ stored: { centerText: '', leftButton: 'rssi' } })
  expect(marqueeMarkSvc).toMatchObject({ centerText: 'Vardane', leftButton: 'rssi', centerButton: 'personal' })
})
