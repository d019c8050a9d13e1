/*
 * Reads the solar pages by their labels while the simulated coach supplies chargers, sunlight and
 * faults. Values are polled, since they reach the page some time after a tap or a change in the
 * coach. The stories cover battery types that are requested on demand, totals over several
 * chargers, and a coach with five of them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPairedCoach } from './chromium'

const row = (page: Page, label: string) => page.locator('main .row').filter({ hasText: label }).locator('dd')

test('a solar charger is asked for the types of its batteries, and shows them', async () => {
  const { page, screenshot, simulator, tap } = await openPairedCoach(
    { customHomePage: 'dcSettings' },
    { coach: 'goPowerSolar' },
  )
  const asked = () => simulator.module.commands.filter(command => command.startsWith('1FEB0'))
  await page.getByText('Solar', { exact: true }).waitFor()
  // Nothing may be requested before a charger's page is opened; the wait above makes sure that the
  // panel has been drawn by then.
  expect(asked()).toEqual([])
  await tap('Go Power!')
  await expect.poll(() => row(page, 'Battery Type:').textContent()).toBe('Lithium')
  expect(asked()).not.toEqual([])
  await screenshot('solarCharger')
  // On its side a phone has little room above a long page.
  await page.setViewportSize({ width: 844, height: 390 })
  await tap('Charger 2')
  await tap(page.getByLabel('Battery 2'))
  await expect.poll(() => row(page, 'Battery Type:').textContent()).toBe('Lithium')
  await expect.poll(() => row(page, 'Charge Mode:').textContent()).toBe('Not Charging')
})

test('the totals of all solar chargers follow the sun, and a charger that fails is missing in them', async () => {
  const { page, screenshot, simulator } = await openPairedCoach(
    { customHomePage: 'cumulativeCharger' },
    { coach: 'cumulativeSolar' },
  )
  const { day, faults } = simulator.coach
  // An empty reading gives NaN, which passes none of the comparisons below, so polling goes on
  // until there is a number.
  const watts = async () => Number.parseFloat((await page.locator('.reading').first().textContent()) ?? '')
  // Stops the day first, so that noon lasts as long as the checks need.
  day.speed = 0
  day.hour = 12
  await expect.poll(watts).toBeGreaterThan(500)
  await row(page, 'Temperature:').getByText('°F').waitFor()
  await screenshot('solarNoon')
  faults.fail('8B')
  // It is still noon, so the drop from above 500 to below 400 comes from the missing charger and
  // not from the sun.
  await expect.poll(watts).toBeLessThan(400)
  day.hour = 0
  await expect.poll(watts).toBe(0)
})

test('each of five chargers has its page', async () => {
  const { page, screenshot, tap } = await openPairedCoach({ customHomePage: 'fsiSolarCharger' }, { coach: 'fsiSolar' })
  await tap('Controller 5')
  await expect.poll(() => row(page, 'Solar Volt').textContent()).toBe('36.0 V')
  await screenshot('solarFsi')
})
