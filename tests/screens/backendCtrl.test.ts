/*
 * Checks the hidden ways into the options: taps on the corners, a word followed by a PIN, and the
 * word of the initial set-up. State is read from backendCtrl after each sequence, and vi's timers
 * stand for the time between taps.
 */
import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../app/build'
import { aPanel } from '../panel'

const build = { ...buildSettings, technicianPin: '4711', technicianWord: 'desk' }

test('taps on every corner show the options, if they come in time', () => {
  const { backendCtrl } = aPanel({ build })
  for (const corner of [1, 2, 3]) backendCtrl.userShow(corner)
  // The fourth tap comes 3000 ms late and shows nothing, but it opens the next round, which 3, 2
  // and 1 complete in another order.
  vi.advanceTimersByTime(3000)
  backendCtrl.userShow(4)
  expect(backendCtrl.userHidden).toBe(true)
  for (const corner of [3, 2, 1]) backendCtrl.userShow(corner)
  expect(backendCtrl.userHidden).toBe(false)
})

test.each([
  ['the right codes', build, 'desk', '4711', true],
  ['wrong ones', build, 'desks', '4712', false],
  ['none, where none are set', { ...build, technicianPin: '', technicianWord: '' }, '', '', false],
])('%s', (_, build, word, pin, opens) => {
  const { backendCtrl, navSvc } = aPanel({ build })
  navSvc.changeScreen('technician')
  backendCtrl.techPrompt()
  backendCtrl.techLogin = word
  backendCtrl.checkCred()
  // The 9 is wiped by clear, and the PIN is spread into single keys: 4, 7, 1, 1.
  for (const key of ['9', 'clear', ...pin, 'okay']) backendCtrl.pinPad(key)
  expect([!backendCtrl.userHidden, backendCtrl.devAccount, backendCtrl.pinEntry]).toEqual([opens, opens, ''])
  navSvc.changeScreen('home')
  expect([backendCtrl.userHidden, backendCtrl.devAccount]).toEqual([true, false])
})

test('what a technician notes at the initial set-up is there the next time', () => {
  const initialSetup = { ...build, initialSetupWord: 'install' }
  const { backendCtrl, platform } = aPanel({ build: initialSetup })
  backendCtrl.enterSecure('')
  expect(backendCtrl.halvornSecure).toBe(false)
  backendCtrl.enterSecure('install')
  backendCtrl.addIp()
  backendCtrl.addIp()
  // Only the second of two entries is filled; the blank one is gone after the restart on the same
  // platform.
  backendCtrl.ipAddresses[1] = '192.168.0.7'
  backendCtrl.initSave()
  expect([backendCtrl.halvornSecure, backendCtrl.initDev]).toEqual([true, false])
  expect(aPanel({ build: initialSetup, platform }).backendCtrl.ipAddresses).toEqual(['192.168.0.7'])
})
