/*
 * Checks the change of the module's PIN, which the panel demands after an unlock with the factory
 * one. The helper unlockedWith raises the event of a successful unlock and returns enter, which
 * fills both fields and submits them. From there a PIN is either refused on the page, or sent to
 * the module and stored only after its answer.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

/** A panel whose module was just unlocked with a PIN. */
function unlockedWith(pin: string) {
  const panel = aPanel()
  const { Settings, bleSocketSvc, sideBarCtrl } = panel
  Settings.blePairedDevice = 'C2:7A:11:00:20:27'
  Settings.blePinCode = pin
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true })
  // Reads the stored PIN at each call, so a test can change it and unlock again.
  const unlock = () => bleSocketSvc.listeners.raise('pinAuthPass', Settings.blePinCode)
  unlock()
  const enter = (blePin: string, bleRePin = blePin) => {
    Object.assign(sideBarCtrl, { blePin, bleRePin })
    return sideBarCtrl.bleSetPin()
  }
  return { ...panel, Settings, bleSocketSvc, sideBarCtrl, unlock, enter }
}

test('the factory PIN has to be changed, and nothing else closes the page', () => {
  const { Settings, sideBarCtrl, unlock } = unlockedWith('406139')
  expect(sideBarCtrl.covers()).toEqual(['pairing'])
  // Unlocking with another PIN is what ends the demand, as if it had been changed elsewhere.
  Settings.blePinCode = '908172'
  unlock()
  expect(sideBarCtrl.isChangingPin()).toBe(false)
})

test('over the remote link the owner is told that the module cannot get a new PIN', () => {
  const { SocketSvc, sideBarCtrl } = unlockedWith('908172')
  SocketSvc.setActiveSocket('remote')
  sideBarCtrl.changePinFunction(true)
  expect([sideBarCtrl.changePin, sideBarCtrl.warning]).toEqual([false, 'notConnected'])
})

// Some rows break two rules and so fix the order of the checks: "406139" confirmed by "1" is
// reported as the factory PIN, not as a mismatch. "0123" has an allowed length and fails for its
// zero alone.
test.each([
  ['40a6', '40a6', 'nonNumberError'],
  ['-123', '-123', 'nonNumberError'],
  ['0123', '0123', 'pinLeadZeroError'],
  ['', '', 'pinLengthError'],
  ['123', '123', 'pinLengthError'],
  ['1234567', '1234567', 'pinLengthError'],
  ['406139', '1', 'defaultPinError'],
  ['2468', '2469', 'pinMismatchError'],
])('the new PIN "%s", confirmed by "%s", is refused: %s', (pin, confirmation, error) => {
  const { bleSocketSvc, sideBarCtrl, enter } = unlockedWith('406139')
  const set = vi.spyOn(bleSocketSvc, 'bleSetPin')
  enter(pin, confirmation)
  expect(sideBarCtrl).toMatchObject({ pinError: error, changePin: true, blePin: '', bleRePin: '' })
  expect(set).not.toHaveBeenCalled()
})

test('a new PIN is kept once the module has confirmed it', async () => {
  const { Settings, bleSocketSvc, sideBarCtrl, enter } = unlockedWith('406139')
  let confirm = () => {}
  // The promise runs its function at once, so confirm is already the real resolver when the PIN is
  // entered. Until it is called, the module has not answered.
  const set = vi.spyOn(bleSocketSvc, 'bleSetPin').mockReturnValue(new Promise(resolve => (confirm = resolve)))
  const changed = enter('2468')
  expect(set.mock.calls[0][0]).toBe('2468')
  // The page closes and its field is emptied right away, but the old PIN stays stored. Storing the
  // new one early would lock the panel out if the module refused it.
  expect([sideBarCtrl.changePin, sideBarCtrl.blePin, Settings.blePinCode]).toEqual([false, '', '406139'])
  confirm()
  await changed
  // The module was given "2468" as typed, while the stored form is filled up to six digits.
  expect(Settings.blePinCode).toBe('002468')
})

test('a PIN that the module did not take brings the page back', async () => {
  const { Settings, bleSocketSvc, sideBarCtrl, enter } = unlockedWith('406139')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(bleSocketSvc, 'bleSetPin').mockImplementation(async () => {
    // The module's refusal arrives in two ways, as an event and as a rejected call. Neither may
    // store the new PIN.
    bleSocketSvc.listeners.raise('pinNotChanged')
    throw 'Timeout'
  })
  await enter('2468')
  expect(sideBarCtrl).toMatchObject({ pinError: 'notChangedError', changePin: true })
  expect(Settings.blePinCode).toBe('406139')
  // The failure may be logged, but with neither the old PIN nor the new one in it.
  expect(log.mock.calls.join()).not.toMatch(/2468|406139/)
})

test('without its module, the page makes way for the way back to it', () => {
  const { SocketSvc, bleSocketSvc, sideBarCtrl } = unlockedWith('406139')
  // The PIN still has to be changed, yet that needs the module. The page for reconnecting goes
  // first, and which one depends on the active link.
  Object.assign(bleSocketSvc, { isConnected: false, isAuthenticated: false })
  expect(sideBarCtrl.covers()).toEqual(['reconnecting'])
  SocketSvc.setActiveSocket('remote')
  expect(sideBarCtrl.covers()).toEqual(['remoteConnecting'])
})
