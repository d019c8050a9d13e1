import { expect, test } from 'vitest'
import { openPairedCoach, showApp } from './chromium'

test('the generator may start by itself only after a warning and a long press', async () => {
  const { page, press, tap, simulator } = await openPairedCoach({ customHomePage: 'agsSettings' })
  const { variables } = simulator.coach
  const isAllowed = () => variables.get(1) === 1
  const isHeld = () => page.locator('.popUp .activeBttn').waitFor()
  await tap('Disabled')
  await page.getByText('Enabling AGS in an enclosed or unventilated space may cause injury or death.').waitFor()
  await press('Enable', 1500)
  await press('Enable', async () => {
    await isHeld()
    await showApp(page, false)
  })
  await showApp(page, true)
  await page.locator('.cover').waitFor({ state: 'detached' })
  expect(isAllowed()).toBe(false)

  await press('Enable', isHeld)
  await expect.poll(isAllowed).toBe(true)
  await tap('Enabled')
  await expect.poll(isAllowed).toBe(false)
})
