/*
 * Checks which covers lie over the panel for a given state of its link, configuration and screen.
 * coversOf writes that state straight into the services and returns what sideBarCtrl makes of it,
 * so no real connection is needed. The list runs from the bottom cover to the top one, and an
 * empty list means that the owner can use the panel. The later tests call aPanel themselves,
 * because they change the state between two looks at the covers.
 */
import { expect, test, vi } from 'vitest'
import type { ScreenName } from '../../app/core/navSvc'
import type { CvCircuit } from '../../common/circuit'
import { aPanel } from '../panel'

/**
 * The three stages of a link build on each other: reached, let in, and ready for touches.
 */
const connected = { isConnected: true }
const unlocked = { isConnected: true, isAuthenticated: true }
const ready = { ...unlocked, isSynced: true }
/** Its configuration is in use. */
const known = { configDataReady: true }

/** What lies over a panel whose services are in this state. */
function coversOf({
  paired = true,
  remote = false,
  document = '{}' as string | null,
  screen = 'home' as ScreenName,
  link = {},
  socket = {},
  config = {},
  state = {},
  root = {},
}) {
  const {
    RootState,
    Settings,
    SocketSvc,
    backendSvc,
    bleSocketSvc,
    webSocketSvc,
    configLoaderSvc,
    navSvc,
    sideBarCtrl,
  } = aPanel()
  // The pairing is stored unless a case says otherwise; without it the pairing cover would stand
  // in place of the one under test.
  if (paired) Object.assign(Settings, { blePairedDevice: 'C2:7A:11:00:20:27', blePinCode: '908172' })
  if (remote) SocketSvc.setActiveSocket('remote')
  // The link belongs to one socket only, the one that is active in this case.
  Object.assign(remote ? webSocketSvc : bleSocketSvc, link)
  Settings.cachedFloorPlan = document
  Object.assign(configLoaderSvc, config)
  Object.assign(SocketSvc, socket)
  Object.assign(backendSvc, state)
  Object.assign(RootState, root)
  navSvc.currentScreen = screen
  return sideBarCtrl.covers()
}

// configDataReady tells a known module from a new one: with the same bare connection the first
// shows reconnecting, the second floorPlan. Being let in is enough for the relay server, whereas a
// known module must also be synced.
test.each([
  ['a phone without a module', { paired: false }, ['pairing']],
  ['a module that is out of reach', {}, ['reconnecting']],
  ['a module that has yet to let the phone in', { link: connected }, ['floorPlan']],
  ['a known module that has yet to let the phone in', { link: connected, socket: known }, ['reconnecting']],
  ['a known module that takes no touch yet', { link: unlocked, socket: known }, ['reconnecting']],
  ['a module in use', { link: ready, socket: known }, []],
  ['a module whose configuration is in doubt', { link: unlocked, config: { remoteConfig: false } }, ['configuration']],
  ['a phone without a configuration', { link: unlocked, document: null }, ['syncing']],
  ['a module that another phone writes to', { link: ready, config: { writeLocked: true } }, ['configuration']],
  [
    'the choice of a floor plan for such a phone',
    { link: unlocked, document: null, screen: 'manualFloorplanSelectionWarning' as const },
    [],
  ],
  ['a module without a free phone slot', { link: { tooManyDevices: true } }, ['tooManyDevices']],
  ['the list of its phones', { link: { tooManyDevices: true }, state: { removingDevices: true } }, ['removingDevices']],
  ['a relay server out of reach', { remote: true }, ['remoteConnecting']],
  ['a relay server that does not know the phone', { remote: true, link: connected }, ['remotePairing']],
  ['the relay server in use', { remote: true, link: unlocked }, []],
  [
    'an update of the configuration from afar',
    { remote: true, link: unlocked, root: { blockCan: true } },
    ['configuration'],
  ],
  [
    'the same that has failed',
    { remote: true, link: unlocked, config: { remoteConfig: false, downloadingFailure: true } },
    ['configuration'],
  ],
  ['a busy relay server', { remote: true, link: unlocked, root: { fullScreenLoadingPage: true } }, ['busy']],
])('%s', (_, state, covers) => {
  expect(coversOf(state)).toEqual(covers)
})

test('a question lies over the cover that it was asked from', () => {
  const { bleSocketSvc, sideBarCtrl } = aPanel()
  bleSocketSvc.tooManyDevices = true
  sideBarCtrl.setWarnings('Disconnect')
  // Only the top two are compared, since this panel is not paired and other covers may lie below.
  expect(sideBarCtrl.covers().slice(-2)).toEqual(['tooManyDevices', 'warning'])
})

test('the owner is told of old firmware only where it can be updated', () => {
  const { SocketSvc, bleSocketSvc, sideBarCtrl } = aPanel()
  bleSocketSvc.fwOutOfDateWarning = true
  expect(sideBarCtrl.covers().at(-1)).toBe('firmwareOutdated')
  SocketSvc.setActiveSocket('remote')
  expect(sideBarCtrl.covers()).not.toContain('firmwareOutdated')
})

test('the statuses that the relay server owes are waited for, as long as the owner likes', () => {
  const { SocketSvc, configLoaderSvc, sideBarCtrl, webSocketSvc } = aPanel()
  configLoaderSvc.cvCircuitsToWaitFor = { 3: { refName: 'shoreSense' } as CvCircuit }
  Object.assign(webSocketSvc, unlocked)
  SocketSvc.setActiveSocket('remote')
  // The link is set again after the switch, so that covers() finds the relay connected whatever
  // the switch did to it.
  Object.assign(webSocketSvc, unlocked)
  expect(sideBarCtrl.covers()).toEqual(['statuses'])
  // No status has arrived by now; the owner's wish alone lifts the cover.
  sideBarCtrl.stopWaitingForCVs()
  expect(sideBarCtrl.covers()).toEqual([])
})

// The rows sit on the edges: 15 is the last second of plain searching, 14 to 11 tell of a delay,
// and at 10 the countdown itself is shown.
test.each([
  [60, 'Searching....'],
  [15, 'Searching....'],
  [14, 'Connection taking longer than expected'],
  [11, 'Connection taking longer than expected'],
  [10, 'Switching to Remote in 10'],
])('with %i seconds left the owner reads "%s"', (connectionCountDown, text) => {
  const { SocketSvc, sideBarCtrl } = aPanel()
  // The countdown is a getter, so it is replaced as one; this sets the seconds without running
  // timers.
  vi.spyOn(SocketSvc, 'connectionCountDown', 'get').mockReturnValue(connectionCountDown)
  expect(sideBarCtrl.reconnectMessage()).toBe(text)
})

test('a failed download does not keep the owner out', () => {
  const { Settings, bleSocketSvc, configLoaderSvc, sideBarCtrl } = aPanel()
  Object.assign(Settings, { blePairedDevice: 'C2:7A:11:00:20:27', blePinCode: '908172' })
  Object.assign(bleSocketSvc, unlocked)
  Object.assign(configLoaderSvc, { remoteConfig: false, downloadingFailure: true })
  expect(sideBarCtrl.covers()).toEqual(['configuration'])
  // Nothing has been downloaded between the two looks, so acknowledging the failure is what lets
  // the owner in.
  sideBarCtrl.acknowledgeDownloadFailure()
  expect(sideBarCtrl.covers()).toEqual([])
})
