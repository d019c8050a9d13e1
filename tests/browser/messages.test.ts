/*
 * Drives a paired panel in a browser and checks how tank levels set in a simulated coach become
 * messages on the page. Levels go in through simulator.coach and results are read from the page,
 * so each wait spans the whole way from the coach to the screen. The second test first turns one
 * message off by touch, then fills two tanks.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPairedCoach } from './chromium'

test('a full tank is a warning in the banner, is opened and read, and is gone once the tank is emptied', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  simulator.coach.tank('black', 95)
  await tap(page.getByLabel('Messages: 1'))
  await tap('Black tank is full')
  await page.getByText('There is no more room for waste from the toilet.').waitFor()

  const time = () => page.locator('.message small').textContent()
  const before = await time()
  // Kathmandu is 5 hours 45 minutes ahead of UTC, so even the minutes differ from a zone of whole
  // hours: 12:00 UTC reads 17:45 there.
  await enterTimeZone(page, 'Asia/Kathmandu')
  await expect.poll(time).not.toBe(before)

  simulator.coach.tank('black', 0)
  await page.getByText('No messages.').waitFor()
  await page.getByLabel('Messages: 0').waitFor()
})

/** The coach crosses into it. */
async function enterTimeZone(page: Page, timezoneId: string) {
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setTimezoneOverride', { timezoneId })
}

test('a notification that is switched off in the settings stays silent', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  await tap(page.locator('#footerNav .pullTab'))
  await tap('Messages')
  await tap(page.locator('main').getByRole('button', { name: 'Notification Settings' }))
  await tap(page.locator('.entryRow', { hasText: 'Batteries' }))
  await page.getByText('House Battery: Warning', { exact: true }).waitFor()
  await tap('Back')
  await tap(page.locator('.entryRow', { hasText: 'Tanks' }))
  const line = page.locator('.row', { hasText: 'Black tank is full' })
  await tap(line.getByLabel('messages'))
  // Waits until the switch shows as off, so that the tank is not filled while the choice is still
  // on its way.
  await line.locator('[aria-pressed=false]').waitFor()

  simulator.coach.tank('black', 95)
  simulator.coach.tank('grey', 95)
  await tap(page.getByLabel('Messages: 1'))
  await page.locator('.message', { hasText: 'Grey tank is full' }).waitFor()
  // Black was filled before grey, so once the grey message is shown, a missing black one is not
  // merely late.
  expect(await page.getByText('Black tank is full').count()).toBe(0)
})
