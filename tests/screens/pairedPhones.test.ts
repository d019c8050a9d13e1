/*
 * Checks the list of phones paired with the module: removing them, giving them nicknames and
 * ignoring malformed messages. Requests to the module are read from asked, and its answers come in
 * through tell. A nickname is kept in the panel's own storage under the id of the phone, so an id
 * can collide with another key there.
 */
import { expect, test, vi } from 'vitest'
import { aSettingsPage } from './aSettingsPage'

const phone = (index: number, guid = `phone-${index}`) => ({
  index,
  guid,
  friendlyName: 'Pixel',
  status: 'filled' as const,
})

test('phones are removed one at a time, each by its own id, and the wait for a module that is silent ends', () => {
  const { settings, asked, tell } = aSettingsPage()
  const [first, second] = [phone(0), phone(1)]
  const remove = (which: typeof first) => {
    settings.deviceToDelete = which
    settings.deletePairedDevice()
  }
  settings.setShowPairedDevices(true)
  tell('pairedDevices', [first, second])
  remove(first)
  remove(second)
  // The first entry is skipped, as it came before any removal. The second phone was not asked for,
  // because the first removal was still unanswered.
  expect(asked.slice(1)).toEqual([['removePairedDevice', 'phone-0']])
  // Thirty seconds without an answer end the wait and report a failure, after which the next
  // removal is accepted.
  vi.advanceTimersByTime(30_000)
  expect([settings.pairedDeviceScan, settings.pairedDevicesFailed]).toEqual([false, true])
  remove(second)
  tell('pairedDevices', [first])
  expect(asked.at(-1)).toEqual(['removePairedDevice', 'phone-1'])
  expect([settings.pairedDeviceScan, settings.pairedDevicesFailed]).toEqual([false, false])
})

// Nine characters are the limit: "Nine char" just fits, while "Ten chars!" is refused and leaves
// "Anna". An empty name deletes a nickname that exists and is refused where there is none.
test.each([
  [undefined, 'Anna', 'Anna', 'pairedDevices'],
  [undefined, 'Nine char', 'Nine char', 'pairedDevices'],
  ['Anna', '', null, 'pairedDevices'],
  ['Anna', 'Ten chars!', 'Anna', 'That name is too long.  (Max of 9 characters)'],
  [undefined, '', null, 'That name is too short.  (Min of 1 character)'],
])('a phone with the nickname %s that gets "%s" has %s then', (before, typed, stored, outcome) => {
  const { panel, settings } = aSettingsPage({ stored: before ? { 'phone-3': before } : {} })
  settings.editPairedDevice({ ...phone(3), customName: before })
  settings.editSavedDeviceNickname(typed)
  expect(panel.platform.storage.get('phone-3')).toBe(stored)
  const { currentScreen } = panel.navSvc
  expect(settings.isNicknameRefused ? settings.editMessage : currentScreen).toBe(outcome)
})

test('what is no list of phones or networks takes the place of none', () => {
  const { settings, tell } = aSettingsPage()
  tell('pairedDevices', [phone(0)])
  // An object in place of a list is dropped for both events: the known phone stays, and the
  // networks stay an empty list.
  for (const event of ['pairedDevices', 'wifiSavedNetworks']) tell(event, {})
  expect([settings.pairedDevices, settings.wifiSavedNetworks]).toEqual([[phone(0)], []])
})

test('a phone that calls itself like something the panel stores cannot overwrite it', () => {
  const { panel, settings } = aSettingsPage({ stored: { favorites: '{}' } })
  // This id equals a key that the panel uses itself, so saving the nickname under it would destroy
  // the stored favorites.
  settings.editPairedDevice(phone(3, 'favorites'))
  settings.editSavedDeviceNickname('Anna')
  expect(panel.platform.storage.get('favorites')).toBe('{}')
})
