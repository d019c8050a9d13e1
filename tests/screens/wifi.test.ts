/*
 * Checks the module's Wi-Fi as the settings page handles it: scanning, joining, editing, ordering
 * and forgetting networks. Most tests use aSettingsPage, where tell plays the module's messages
 * and asked records the requests. Those with several phones use a simulated coach, since they
 * depend on what the module passes on to the others. A saved network is addressed by its index,
 * because names can repeat.
 */
import { expect, test, vi } from 'vitest'
import type { SavedWifiNetwork, WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'
import { aSettingsPage } from './aSettingsPage'

const saved = (index: number, ssid: string, state: Pick<WifiNetwork, 'reason'> = {}): SavedWifiNetwork => ({
  index,
  ssid,
  passphrase: `key of ${ssid}`,
  isSavedNetwork: true,
  ...state,
})

test('a scan lists every network once, at its strongest, and can be repeated when it has ended', () => {
  const { settings, asked, tell } = aSettingsPage()
  const scans = () => asked.filter(([request]) => request === 'doWifiScan').length
  settings.openNetworkList()
  // Here the higher number is the stronger signal. The 190 replaces the 170, and the weaker 180
  // that comes last does not replace it.
  for (const rssi of [170, 190, 180]) tell('wifiScanResult', { ssid: 'Camp', security: 'open', rssi })
  expect(settings.wifiLocalNetworks).toEqual([{ ssid: 'Camp', security: 'open', rssi: 190 }])
  tell('wifiScanDone')
  // Comes too soon after the end of the scan and is ignored. One second later the same call sends
  // a second request.
  settings.wifiScan()
  expect(scans()).toBe(1)
  vi.advanceTimersByTime(1000)
  settings.wifiScan()
  expect(scans()).toBe(2)
  // The module says nothing.
  vi.advanceTimersByTime(30_000)
  expect(settings.wifiScanning).toBe(false)
})

test('the order of networks changes in the list of the link, and forgetting writes the order that was read', async () => {
  const { panel, settings, asked, tell } = aSettingsPage()
  const list = [saved(3, 'Camp'), saved(1, 'Home'), saved(7, 'Marina')]
  tell('wifiSavedNetworks', list)
  const slots = (networks: unknown) => (networks as SavedWifiNetwork[]).map(({ index }) => index)
  // The slots go from 3, 1, 7 to 1, 3, 7 by this move, and to 1, 7, 3 by the next.
  settings.wifiMovePriorityDown(0)
  settings.wifiMovePriorityUp(2)
  expect(slots(asked.at(-1)?.[1])).toEqual([1, 7, 3])
  // The array handed in by the message is itself reordered, so whoever shares it sees the new
  // order without another message.
  expect(slots(list)).toEqual([1, 7, 3])

  // The owner declines the question, so the list must stay as it is.
  panel.platform.answer = false
  await settings.wifiForget(list[0])
  expect(slots(list)).toEqual([1, 7, 3])
  panel.platform.answer = true
  await settings.wifiForget(list[0])
  expect(panel.platform.shown.at(-1)).toBe('Are you sure you want to forget: Home?')
  // The module is sent 3, 7, the order first read without slot 1. The list on the page keeps the
  // moved order, 7, 3.
  expect(slots(asked.at(-1)?.[1])).toEqual([3, 7])
  expect(slots(list)).toEqual([7, 3])
})

test('a network that one phone has the module join or forget comes and goes on the others, always with its name', async () => {
  const { module, panel, anotherPhone } = aSimulatedCoach()
  const phones = [panel, anotherPhone().panel]
  // Both phones must be ready before either opens its list, otherwise the comparison below would
  // start from different states.
  await eventually(() => expect(phones.map(({ SocketSvc }) => SocketSvc.isReady())).toEqual([true, true]))
  for (const phone of phones) phone.settingsCtrl.openNetworkList()
  const shown = () => phones.map(phone => phone.settingsCtrl.wifiSavedNetworks.map(({ ssid }) => ssid))
  const known = ['Pinewood Campground', 'Home']
  await eventually(() => expect(shown()).toEqual([known, known]))

  const [{ settingsCtrl }, other] = phones
  settingsCtrl.enterWifiPassphrase({ ssid: 'Road Trip', security: 'wpa2_psk' })
  settingsCtrl.connectToWifi('new', { ssid: 'Road Trip', passphrase: 'are-we-there-yet' })
  await eventually(() => expect(shown()).toEqual(Array(2).fill([...known, 'Road Trip'])))
  other.RootState.changeScreen('settings')
  // The second phone has asked for nothing itself, but learns the new network from the module.
  await eventually(() => expect(other.settingsCtrl.moduleNetwork()).toBe('Road Trip'))

  settingsCtrl.ackConnectionResult()
  await eventually(() => expect(settingsCtrl.savedNetwork('Road Trip')).toBeDefined())
  // Two networks were known before, so the new one is at position 2.
  await settingsCtrl.wifiForget(settingsCtrl.wifiSavedNetworks[2])
  await vi.advanceTimersByTimeAsync(5000)
  // The forgotten network is gone from both lists and from the module's own order, which holds
  // slots 1 and 2 again.
  expect([shown(), module.wifi.order]).toEqual([
    [known, known],
    [1, 2],
  ])
  // It doesn't come back with a change of the order there.
  other.settingsCtrl.wifiMovePriorityUp(1)
  await vi.advanceTimersByTimeAsync(5000)
  // The second phone writes a whole order. Had it kept the forgotten network in its list, that
  // slot would be back in the module's order.
  expect([shown(), module.wifi.order]).toEqual([Array(2).fill([...known].reverse()), [2, 1]])
})

test('a passphrase is asked for only where it is needed: also after it was wrong, until another one is saved', () => {
  const { settings, asked, tell } = aSettingsPage()
  const list = [saved(1, 'Home'), saved(2, 'Camp', { reason: 'auth_fail' })]
  tell('wifiSavedNetworks', list)
  const touch = (ssid: string, security = 'wpa2_psk') => {
    settings.enterWifiPassphrase({ ssid, security })
    // Gives the request if the panel began to connect at once, or "asks" if it waits for a
    // passphrase.
    return settings.wifiNetworkToConnect?.state === 'connecting' ? asked.at(-1)?.[1] : 'asks'
  }
  expect(touch('Home')).toEqual({ method: 'manual', index: 1 })
  // An open network that is not saved is joined as a new one with an empty passphrase.
  expect(touch('Lodge', 'open')).toEqual({ method: 'new', ssid: 'Lodge', passphrase: '' })
  expect(touch('Marina')).toBe('asks')
  // Saved like "Home", but its last failure was auth_fail, so the stored passphrase is not tried
  // again.
  expect(touch('Camp')).toBe('asks')

  settings.wifiEdit(list[1])
  // Typed into the copy being edited. After cancelling, the entry in the list must still have its
  // old passphrase.
  Object.assign(settings.wifiNetworkToEdit ?? {}, { passphrase: 'dropped' })
  settings.cancelWifiEdit()
  expect(list[1].passphrase).toBe('key of Camp')
  settings.wifiEdit(list[1])
  Object.assign(settings.wifiNetworkToEdit ?? {}, { passphrase: 'right' })
  settings.wifiEditSave()
  expect(asked.at(-1)).toEqual(['saveWifiPassphrase', expect.objectContaining({ index: 2, passphrase: 'right' })])
  // Saving another passphrase has removed the memory of the failure, so the network is joined by
  // its slot again without a question.
  expect(touch('Camp')).toEqual({ method: 'manual', index: 2 })
})

test('an empty passphrase is a wrong one, also after another phone has had the module forget a network', async () => {
  const { panel, anotherPhone } = aSimulatedCoach({ latency: 40 })
  const { settingsCtrl: other } = anotherPhone().panel
  const { settingsCtrl } = panel
  await vi.advanceTimersByTimeAsync(15_000)
  for (const settings of [settingsCtrl, other]) settings.openNetworkList()
  await vi.advanceTimersByTimeAsync(5000)
  await other.wifiForget(other.wifiSavedNetworks[1])
  await vi.advanceTimersByTimeAsync(1000)
  settingsCtrl.enterWifiPassphrase({ ssid: 'Road Trip', security: 'wpa2_psk' })
  // Passes on the chosen network as it is, with no passphrase typed. The attempt must end as a
  // wrong password and not stay open.
  settingsCtrl.connectToWifi('new', { ...settingsCtrl.wifiNetworkToConnect })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([settingsCtrl.connectionError, settingsCtrl.badPassword()]).toEqual([true, true])
})

test('of two saved networks with the same name, each row joins its own', () => {
  const { settings, asked, tell } = aSettingsPage()
  const [first, second] = [saved(4, 'Camp'), saved(9, 'Camp')]
  tell('wifiSavedNetworks', [first, second])
  // The row itself is given along with the name and decides for slot 9. Without it, the first
  // entry of that name is taken, slot 4.
  settings.enterWifiPassphrase({ ssid: 'Camp' }, second)
  expect(asked.at(-1)?.[1]).toEqual({ method: 'manual', index: 9 })
  settings.enterWifiPassphrase({ ssid: 'Camp', security: 'wpa2_psk' })
  expect(asked.at(-1)?.[1]).toEqual({ method: 'manual', index: 4 })
})

test('only the network that the owner has chosen can fail, whatever the module says of others', () => {
  const { panel, settings, tell } = aSettingsPage()
  const fails = (ssid: string, reason: string, status = 'disconnected') => {
    tell('wifiStatus', { ssid, status, reason, code: 'CA' })
    return settings.connectionError
  }
  settings.enterWifiPassphrase({ ssid: 'Camp', security: 'open' })
  // Leaving another network is part of joining this one, so bad news about "Home" is no failure.
  expect(fails('Home', 'assoc_leave')).toBe(false)
  expect(fails('Home', 'beacon_timeout')).toBe(false)
  expect(fails('Camp', 'auth_fail')).toBe(true)
  // Good news about another network does not clear the failure of "Camp" either.
  expect(fails('Home', 'no reason', 'internet_open')).toBe(true)
  expect([settings.badPassword(), settings.wifiNetworkToConnect?.ssid]).toEqual([true, 'Camp'])
  // The attempt still counts as failed, but the latest reason decides the text, so the password is
  // no longer blamed.
  expect(fails('Camp', 'unknown')).toBe(true)
  expect(settings.badPassword()).toBe(false)
  expect(fails('Camp', 'no reason', 'internet_open')).toBe(false)
  expect(panel.RootState.wifiInternetStatus).toBe('hasInternet')
})

test('the module has 14 seconds to find the internet, from each status on', () => {
  const { settings, tell } = aSettingsPage()
  settings.enterWifiPassphrase({ ssid: 'Camp', security: 'open' })
  const hasAddress = () => tell('wifiStatus', { ssid: 'Camp', status: 'got_ip_address' })
  hasAddress()
  vi.advanceTimersByTime(13_000)
  // The second status starts the wait anew. The timeout comes 14 seconds after it, 27 after the
  // first.
  hasAddress()
  vi.advanceTimersByTime(13_999)
  expect(settings.ipTimeout).toBe(false)
  vi.advanceTimersByTime(1)
  expect(settings.ipTimeout).toBe(true)
  hasAddress()
  // This status ends the search for the internet, so the 20 seconds that follow bring no timeout.
  tell('wifiStatus', { ssid: 'Camp', status: 'internet_capture' })
  vi.advanceTimersByTime(20_000)
  expect(settings.ipTimeout).toBe(false)
})

test('who came from the page on old firmware is led back there, once', () => {
  const { panel, settings } = aSettingsPage()
  const { bleSocketSvc, navSvc } = panel
  // The argument marks that the owner came from the page on old firmware. The first exit uses the
  // mark up, and the second leads to the usual page.
  settings.openNetworkList(true)
  settings.exitNetwork()
  expect([bleSocketSvc.fwOutOfDateWarning, navSvc.currentScreen]).toEqual([true, 'wifiSettings'])
  settings.exitNetwork()
  expect(navSvc.currentScreen).toBe('networkSettings')
})
