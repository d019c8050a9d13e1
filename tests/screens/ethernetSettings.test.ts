/*
 * Checks the page for the Ethernet settings, from the values the module reports to the edits, the
 * save and the status text. anEthernetPage opens the page and lets the module answer, after which
 * edits are compared with what was read. Requests collect in asked, and tell plays the module's
 * replies. Edits that count keep the owner on the page until they are saved, taken back or given
 * up.
 */
import { expect, test, vi } from 'vitest'
import { aSettingsPage } from './aSettingsPage'

const read = {
  macAddress: '02:7A:11:00:20:27',
  dhcp: false,
  dynamicIpAddress: '0.0.0.0',
  dynamicGateway: '0.0.0.0',
  dynamicSubnetMask: '0.0.0.0',
  staticIpAddress: '10.0.0.2',
  staticGateway: '10.0.0.1',
  staticSubnetMask: '255.0.0.0',
  preferEthernet: false,
}

/**
 * The page is opened before the settings arrive, and settingsRead replaces single values of the
 * report.
 */
function anEthernetPage(settingsRead: Partial<typeof read> = {}) {
  const page = aSettingsPage()
  page.panel.navSvc.changeScreen('ethernetSettings')
  page.tell('getEthernetSettingsSuccess', { ...read, ...settingsRead })
  return page
}

test('edits hold the owner on the page, as long as they would count', () => {
  const { panel, settings } = anEthernetPage()
  const holds = (edit: Parameters<typeof settings.editEthernet>[0]) => {
    settings.editEthernet(edit)
    return panel.navSvc.staleDataExists
  }
  expect(holds({ staticGateway: '10.0.0.9' })).toBe(true)
  // DHCP makes the edited gateway irrelevant, but the switch to it is a change in itself.
  // Switching back lets the gateway count again, and typing the old gateway leaves no change.
  expect(holds({ dhcp: true })).toBe(true)
  expect(settings.isStale('staticGateway')).toBe(false)
  expect(holds({ dhcp: false })).toBe(true)
  expect(settings.isStale('staticGateway')).toBe(true)
  expect(holds({ staticGateway: '10.0.0.1' })).toBe(false)
  expect(holds({ preferEthernet: true })).toBe(true)
})

test('who leaves loses the edits and gets to the page that was asked for; who stays keeps them, and it is forgotten', () => {
  const { panel, settings } = anEthernetPage()
  const { navSvc } = panel
  settings.editEthernet({ staticIpAddress: '10.0.0.7' })
  navSvc.changeScreen('lights')
  expect([navSvc.currentScreen, navSvc.staleDataWarning]).toEqual(['ethernetSettings', true])
  settings.clearWarningsAndExit(false)
  expect([navSvc.staleDataWarning, settings.ethernetData?.staticIpAddress]).toEqual([false, '10.0.0.7'])
  // The owner chose to stay, so the earlier wish for the lights is gone, and this exit must lead
  // to networkSettings.
  settings.setShowEthernetSettings(false)
  settings.clearWarningsAndExit(true)
  expect([navSvc.currentScreen, settings.ethernetData?.staticIpAddress]).toEqual(['networkSettings', '10.0.0.2'])
})

test.each([
  ['10.0.0.7', 'saving'],
  ['', 'refused'],
  ['10.0.0.256', 'refused'],
  ['10.0.0', 'refused'],
  ['10.0.0.7x', 'refused'],
])('the address "%s" is %s', (staticIpAddress, state) => {
  const { settings, asked } = anEthernetPage()
  settings.editEthernet({ staticIpAddress })
  settings.saveEthernetSettings()
  expect(settings.savingEthernetSettings).toBe(state)
  // The request has names of its own: staticIpAddress goes out as ipaddress, staticSubnetMask as
  // netmask.
  const sent = { ipaddress: staticIpAddress, gateway: '10.0.0.1', netmask: '255.0.0.0', preferEthernet: false }
  expect(asked).toEqual(state === 'saving' ? [['setEthernetSettings', { ...sent, dhcp: false }]] : [])
})

test('with DHCP the stored addresses stay, and those that the port gets are read a little later', () => {
  const { panel, settings, asked, tell } = anEthernetPage()
  // This text would be refused as a static address; with DHCP on, the address that was read is
  // sent in its place.
  settings.editEthernet({ staticIpAddress: 'half typed' })
  settings.editEthernet({ dhcp: true })
  settings.saveEthernetSettings()
  // pop takes the save out of asked, so the last check sees nothing but the later read.
  expect(asked.pop()).toEqual(['setEthernetSettings', expect.objectContaining({ ipaddress: '10.0.0.2', dhcp: true })])
  tell('setEthernetSettingsSuccess', { ...read, dhcp: true })
  expect([settings.savingEthernetSettings, panel.navSvc.staleDataExists]).toEqual(['saved', false])
  vi.advanceTimersByTime(5000)
  expect(settings.savingEthernetSettings).toBeUndefined()
  expect(asked).toEqual([['getEthernetSettings']])
})

test('settings that were not saved stay on the page', () => {
  const { panel, settings, tell } = anEthernetPage()
  settings.editEthernet({ staticIpAddress: '10.0.0.7' })
  settings.saveEthernetSettings()
  tell('setEthernetSettingsFailed')
  vi.advanceTimersByTime(5000)
  // After a failed save a fresh report must not overwrite what the owner typed, or the edit would
  // have to be made again.
  tell('getEthernetSettingsSuccess', read)
  expect([settings.ethernetData?.staticIpAddress, panel.navSvc.staleDataExists]).toEqual(['10.0.0.7', true])
})

test.each([
  [0, {}, 'No issues detected'],
  [0, { preferEthernet: true }, 'Verify IP Address, Gateway, and Subnet Mask'],
  [0, { preferEthernet: true, dhcp: true }, 'No issues detected'],
  [1, { preferEthernet: true }, 'No, or faulty, cable connection detected'],
  [7, {}, 'Unknown status'],
])('the finding %i with %j reads "%s"', (finding, settingsRead, text) => {
  const { panel, settings, tell } = anEthernetPage(settingsRead)
  // The panel is connected by wifi. If Ethernet is preferred with static addresses, finding 0
  // therefore points to the addresses and not to a healthy port.
  panel.bleSocketSvc.serverConnection.transport = 'wifi'
  // The finding is the fifth byte of the report.
  tell('getEthernetStatusSuccess', Uint8Array.of(0x21, 0x20, 0, 0, finding))
  expect([settings.ethernetStatus, panel.RootState.ethernetStatus]).toEqual([text, text])
})
