/*
 * Checks the settings page: the landing page and its zone, the choice of servers, and the texts
 * for network, coach and version. Tests set state on a fresh panel and compare what the controller
 * returns, stores or sends. Several of the results depend on the active link or on whether the
 * panel runs in production.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('a new landing page drops the zone of the one before, and a reset drops both', () => {
  const { platform, settingsCtrl } = aPanel({ stored: { customHomePage: 'lights', customSubPage: 'rear' } })
  const stored = () => ['customHomePage', 'customSubPage'].map(key => platform.storage.get(key))
  expect(settingsCtrl).toMatchObject({ customPage: 'lights', customSubPage: 'rear' })
  // The stored zone "rear" belongs to the lights, so it has to go when the fans take their place.
  settingsCtrl.setCustomHomePage('fans')
  expect([...stored(), settingsCtrl.savedText]).toEqual(['fans', null, 'Saved'])
  vi.advanceTimersByTime(1000)
  expect(settingsCtrl.savedText).toBe('')
  settingsCtrl.setCustomHomePage('shades')
  settingsCtrl.setCustomSubPage('Front')
  expect(stored()).toEqual(['shades', 'Front'])
  // "remove" is a command here and not the name of a page: both keys are deleted instead of
  // storing it.
  settingsCtrl.setCustomHomePage('remove')
  expect([...stored(), settingsCtrl.customPage]).toEqual([null, null, null])
})

test('the first change of servers leads to those of production, and from afar there is none', () => {
  const { RootState, SocketSvc, bleSocketSvc, settingsCtrl } = aPanel()
  const told: string[] = []
  vi.spyOn(bleSocketSvc, 'sendProdMode').mockImplementation(() => void told.push('prod'))
  vi.spyOn(bleSocketSvc, 'sendDevMode').mockImplementation(() => void told.push('dev'))
  // With no choice made before, three changes give prod, dev, prod.
  for (let i = 0; i < 3; i++) settingsCtrl.serverSelectorChange()
  expect(told).toEqual(['prod', 'dev', 'prod'])
  SocketSvc.setActiveSocket('remote')
  settingsCtrl.serverSelectorChange()
  // The call over the remote link neither sends anything nor changes the selection.
  expect([RootState.serverSelection, told.length]).toEqual(['prod', 3])
})

// A module reached over the remote link must be on some network, so "None" becomes "Connected"
// there. A known name is shown as it is.
test.each([
  ['local', 'None', 'None'],
  ['remote', 'None', 'Connected'],
  ['remote', 'Camp', 'Camp'],
] as const)('over the %s link a module last seen on the network "%s" is on "%s"', (link, seen, shown) => {
  const { SocketSvc, bleSocketSvc, settingsCtrl } = aPanel()
  bleSocketSvc.networkConnection = seen
  SocketSvc.setActiveSocket(link)
  expect(settingsCtrl.moduleNetwork()).toBe(shown)
})

// One more character in the version, "V1" for "V", turns the space after the colon into a line
// break. Hiding the make hides the version with it, and a coach without a model has no title.
test.each([
  [{ make: 'Corvelle', model: 'Long Island', ver: 'V' }, {}, 'Corvelle V: Long Island'],
  [{ make: 'Corvelle', model: 'Long Island', ver: 'V1' }, {}, 'Corvelle V1:<br>Long Island'],
  [{ make: 'Corvelle', model: 'J', ver: 1 }, { displayMake: false }, 'J'],
  [{ make: 'Corvelle', model: 'J' }, { customCoach: 'CSTM: 7' }, 'Corvelle J CSTM: 7'],
  [{ make: 'Corvelle', model: 'J' }, { customCoach: 'CSTM: 7', displayMake: false }, 'J CSTM: 7'],
  [{ make: 'Corvelle', model: null }, {}, undefined],
])('the coach %j with %j is called "%s"', (coach, state, title) => {
  const { RootState, settingsCtrl } = aPanel()
  Object.assign(RootState, { coach }, state)
  expect(settingsCtrl.floorplanDisplay()).toBe(title)
})

test('the version of a test build is cut only in production', () => {
  const { RootState, platform, settingsCtrl } = aPanel()
  platform.device.appVersion = '4.12.0-beta'
  expect(settingsCtrl.appVersion()).toBe('4.12.0-beta')
  // Only this flag changes between the two readings. With it set, the part from the hyphen on is
  // cut.
  RootState.production = true
  expect(settingsCtrl.appVersion()).toBe('4.12.0')
})
