/*
 * Checks the way to a module: finding it, getting Bluetooth permission, entering a PIN and pairing
 * from afar. Each test sets fields on a panel directly, calls the side bar controller and looks at
 * what reaches the Bluetooth or socket service, which is mostly replaced by a spy. Typed PINs and
 * coach ids live on the controller only until they are used.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('the modules in reach are listed by their signal, under short names', () => {
  const { bleSocketSvc, sideBarCtrl } = aPanel()
  // A lower number is the stronger signal here: 135 is listed first as strong, 155 is fair and 175
  // weak.
  const found = [
    ['VARDANE-104207', 155],
    ['Vardane Coach', 135],
    ['Bus 7', 175],
  ] as const
  bleSocketSvc.bleDevices = new Map(found.map(([name, rssi]) => [name, { name, address: name, rssi }]))
  const list = sideBarCtrl.modulesInReach().map(({ name, rssi }) => {
    // Taken off the controller and called as plain functions, so they have to work without "this".
    const { pairingScreenPrefix, returnSignalBarsSVG, signalName } = sideBarCtrl
    return [pairingScreenPrefix(name), returnSignalBarsSVG(rssi), signalName(rssi)]
  })
  expect(list).toEqual([
    ['VARD Coach', 'img/connection/signal3.svg', 'Strong signal'],
    ['VARD-104207', 'img/connection/signal2.svg', 'Fair signal'],
    ['Bus 7', 'img/connection/signal1.svg', 'Weak signal'],
  ])
})

test('a scan that fails is over', async () => {
  const { bleSocketSvc, sideBarCtrl } = aPanel()
  vi.spyOn(bleSocketSvc, 'bleScan').mockImplementation(async () => {
    // The scan breaks off after raising its own flag, so scanNetwork has to lower it, and must not
    // let the error through to its caller.
    bleSocketSvc.scanning = true
    throw 'failed to get request permission'
  })
  await sideBarCtrl.scanNetwork()
  expect(bleSocketSvc.scanning).toBe(false)
})

test('Bluetooth is used as soon as the owner has permitted it in the settings of the system', async () => {
  const { bleSocketSvc, platform, sideBarCtrl } = aPanel()
  Object.assign(platform.device, { platform: 'android', osVersion: '14' })
  platform.ble.permission = 'denied'
  platform.ble.faults = { initialize: { error: 'initialize' } }
  // This mark of a lasting refusal stays set for the whole test. The second press succeeds all the
  // same, so the permission has to be asked of the system again.
  Object.assign(bleSocketSvc, { bleConnectionFactory: { isAlwaysDenied: true } })
  const press = async () => {
    sideBarCtrl.enableBluetooth()
    await vi.advanceTimersByTimeAsync(0)
    return sideBarCtrl.bluetoothObstacle()
  }
  vi.spyOn(bleSocketSvc, 'enableBluetooth').mockReturnValue()
  expect([await press(), platform.shown.length]).toEqual(['NEED PERMISSIONS', 1])
  platform.ble.permission = 'granted'
  platform.ble.faults = {}
  // The count is still 1: once the permission is there, the second press shows no further dialog.
  expect([await press(), platform.shown.length]).toEqual([undefined, 1])
})

// A PIN is filled up with zeros to six digits, so "1234" goes out as "001234". An empty one is not
// sent at all.
test.each([
  ['1234', [['001234']]],
  ['908172', [['908172']]],
  ['', []],
])('the PIN "%s" is sent as %j and forgotten', (typed, sent) => {
  const { bleSocketSvc, sideBarCtrl } = aPanel()
  const authenticate = vi.spyOn(bleSocketSvc, 'bleAuthenticatePin').mockResolvedValue()
  sideBarCtrl.blePin = typed
  sideBarCtrl.bleAuthenticatePin()
  expect([authenticate.mock.calls, sideBarCtrl.blePin]).toEqual([sent, ''])
})

// Zero and negative times both mean no wait. Minutes are left out at 0:09, but seconds are kept at
// 1:00, and a single minute is written without the plural.
test.each([
  ['Invalid Pin', 0, 0, 'Invalid pin entered! / Please try again.'],
  ['Invalid Pin', -1, -1, 'Invalid pin entered! / Please try again.'],
  ['Invalid Pin', 2, 5, 'Invalid pin entered! / Wait 2 minutes and 5 seconds before trying again.'],
  ['Reject Pin', 1, 0, 'Too many invalid attempts! / Wait 1 minute and 0 seconds before trying again.'],
  ['Reject Pin', 0, 9, 'Too many invalid attempts! / Wait 9 seconds before trying again.'],
  ['Timeout', 0, 0, 'Please try again.'],
  ['none', 0, 0, ''],
])('after "%s" with %i:%i to wait the owner reads "%s"', (error, minutes, seconds, text) => {
  const { bleSocketSvc, sideBarCtrl } = aPanel()
  Object.assign(bleSocketSvc, {
    authenticationLastError: error,
    pinCountdownMinutes: minutes,
    pinCountdownSeconds: seconds,
  })
  expect(sideBarCtrl.pinMessages().join(' / ')).toBe(text)
})

// The typed values count only as a pair. If either is empty, both stored ones are used, so a typed
// id is never sent with a stored PIN.
test.each([
  ['vard-104207', '1234', ['vard-104207', '001234']],
  ['', '1234', ['VARDANE-555123', '908172']],
  ['vard-104207', '', ['VARDANE-555123', '908172']],
])('the coach id "%s" and the PIN "%s" pair remotely with %j', (coachId, blePin, credentials) => {
  const { Settings, SocketSvc, sideBarCtrl } = aPanel()
  Object.assign(Settings, { coachId: 'VARDANE-555123', blePinCode: '908172' })
  const pair = vi.spyOn(SocketSvc, 'pair').mockReturnValue()
  Object.assign(sideBarCtrl, { coachId, blePin })
  sideBarCtrl.pairRemotely()
  expect(pair.mock.calls).toEqual([credentials])
  // The fields are emptied in each case, also when the stored pair was used.
  expect([sideBarCtrl.coachId, sideBarCtrl.blePin]).toEqual(['', ''])
})
