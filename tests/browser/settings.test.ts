/*
 * Goes through the settings pages as an owner would and compares what the page says with what the
 * simulated module has stored. Most stories start paired on the settings page; the one about a
 * full module pairs by itself, because running out of places is its subject. Keys are looked up
 * inside the main part of the page, and popups are waited out before the next step.
 */
import { expect, test } from 'vitest'
import { type OpenedPanel, openCoach, openPairedCoach, pair } from './chromium'

/** A key of the page itself: the banner above it has some of the same names. */
const key = ({ page }: OpenedPanel, name: string) => page.locator('main').getByRole('button', { name, exact: true })

async function openNetworkSettings(screen: string) {
  const coach = await openPairedCoach({ customHomePage: 'settings' })
  await coach.tap(key(coach, 'Network Settings'))
  await coach.tap(key(coach, screen))
  return coach
}

test('the module joins a network once it has the right passphrase', async () => {
  const coach = await openNetworkSettings('Configure Wi-Fi')
  const { page, tap, simulator } = coach
  const { wifi } = simulator.module
  const log: string[] = []
  // Collects the console from before the first attempt, so that the last line of this story can
  // search everything logged on the way.
  page.on('console', message => log.push(message.text()))
  const join = async (passphrase: string) => {
    await tap('Road Trip')
    await page.getByLabel('Security Key').fill(passphrase)
    await tap('Connect')
  }
  await join('are-we-lost')
  await page.getByText('Connecting to Road Trip failed because a bad password was entered.').waitFor()
  // The module is back on its old network, which must not look like success.
  await expect.poll(() => wifi.hasInternet).toBe(true)
  await tap('CANCEL')
  await join('are-we-there-yet')
  await page.getByText('Road Trip Internet connected').waitFor()
  // The slot in use must hold the second passphrase; the refused one may not have stayed there.
  expect(wifi.saved[wifi.slot]).toEqual({ ssid: 'Road Trip', passphrase: 'are-we-there-yet' })
  await tap('OK')
  await tap(key(coach, 'Close'))
  await tap(key(coach, 'Back'))
  await key(coach, 'Network Connection Road Trip').waitFor()
  // Both passphrases typed above begin with "are-we", so one pattern covers the failed and the
  // successful attempt.
  expect(log.join('\n')).not.toMatch(/are-we|pinewood2027/)
})

test('saved networks are put in order and forgotten', async () => {
  const coach = await openNetworkSettings('Configure Wi-Fi')
  const { page, tap, simulator } = coach
  const { wifi } = simulator.module
  // Playwright dismisses a dialog nobody listens for, which would answer a question about
  // forgetting with no.
  page.on('dialog', dialog => dialog.accept())
  await tap('Saved Networks')
  await tap(page.locator('#footerNav .pullTab'))
  await tap(page.locator('#footerNav').getByLabel('Help'))
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Saved Networks' }))
  await page.getByText('It tries them from the top.').waitFor()
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Close' }))
  await tap(key(coach, 'Move Up Home'))
  // Home is number 2: moving it up turns the order into 2, 1, and forgetting it below leaves 1.
  await expect.poll(() => wifi.order).toEqual([2, 1])
  await tap(key(coach, 'Edit Home'))
  await tap('Forget')
  await expect.poll(() => wifi.order).toEqual([1])
  await page.locator('main').getByText('Home').waitFor({ state: 'detached' })
})

test('addresses that are not saved are not lost by accident', async () => {
  const coach = await openNetworkSettings('Configure Ethernet')
  const { page, tap, simulator } = coach
  const address = page.getByLabel('IP Address:')
  await tap(key(coach, 'DHCP:'))
  await address.fill('10.0.0.7')
  await tap(page.locator('.navIcons').getByText('Lights'))
  await page.getByText('You have unsaved changes, are you sure you wish to leave?').waitFor()
  await tap(page.locator('.popUp').getByText('Cancel'))
  // The popup must be gone before the field is used again, as it lies over the page.
  await page.locator('.popUp').waitFor({ state: 'detached' })
  expect(await address.inputValue()).toBe('10.0.0.7')
  await address.press('Enter')
  await page.getByText('Successfully saved Ethernet settings.').waitFor()
  expect(simulator.module.ethernet.fixed.slice(0, 4)).toEqual([10, 0, 0, 7])
  await page.locator('.popUp').waitFor({ state: 'detached' })

  // This second change is given up on purpose: Leave must lead on to the lights, where the Ceiling
  // key is.
  await address.fill('10.0.0.8')
  await tap(page.locator('.navIcons').getByText('Lights'))
  await tap('Leave')
  await key(coach, 'Ceiling').waitFor()
})

test('a phone for which the module has no place takes that of another one', async () => {
  const coach = await openCoach()
  const { page, tap, simulator } = coach
  const { phones } = simulator.module
  // The places have to be taken before pairing starts, or the phone would simply get a free one.
  phones.fill()
  await pair(coach)
  await tap('Remove Paired Devices')
  await tap('Guest 4')
  await tap('Remove')
  await tap('Confirm')
  await key(coach, 'Guest 4').waitFor({ state: 'detached' })
  await tap('Back')
  await page.locator('.navIcons').getByText('Lights').waitFor()
  // Nine guests must remain once Guest 4 has gone. A slot may be empty, hence the optional access.
  expect(phones.slots.map(phone => phone?.guid).filter(guid => guid?.startsWith('guest-'))).toHaveLength(9)
})

test('the panel opens on the room that its owner has chosen', async () => {
  const coach = await openPairedCoach({ customHomePage: 'settings' })
  const { page, tap } = coach
  await tap(key(coach, 'Custom Settings'))
  await tap('Change Default Landing Page')
  await tap(key(coach, 'Open on Lights'))
  await tap(key(coach, 'Rear'))
  await page.getByText('Room saved').waitFor()
  // Reloading shows that the choice outlives the page. It waits for "Room saved" first, since an
  // earlier reload could cut the saving short.
  await page.reload()
  await page.locator('.zoneSelected').getByText('Rear').waitFor()
})
