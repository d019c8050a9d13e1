/*
 * Sets the colours of light zones by key and by slider, and compares them with the variable in
 * which the simulated coach reports the status of a zone. Red sits in the low five bits of that
 * number and green in the six above.
 */
import { expect, test } from 'vitest'
import { ModuleRgb } from '../../simulator/coach/ModuleRgb'
import { openPairedCoach } from './chromium'

test('a zone takes the colour of a key and of a slider, and a strip the brightness that a finger gives it', async () => {
  const { page, press, swipe, tap, simulator } = await openPairedCoach({}, { coach: 'moduleRgb' })
  const { coach } = simulator
  const [{ status }] = coach.find(ModuleRgb).zones
  const color = () => coach.variables.get(status)
  await tap(page.locator('#footerNav').getByText('RGB'))
  await tap('Orange')
  // Full red, 0x001f, with some green, 0x0280.
  await expect.poll(color).toBe(0x029f)
  await page.locator('.chosenColor').getByText('Orange').waitFor()
  // From the middle of the slider to its end, which is red.
  await swipe(page.getByLabel('RGB', { exact: true }), 180, 0)
  await expect.poll(color).toBe(0x001f)

  await tap('Mode Setup')
  const level = () => coach.light('rgbPower106')
  await tap('Floor')
  await expect.poll(level).toBe(100)
  // Holding the key dims the strip from 100 until it is below 90; it must still be lit after the
  // finger has lifted.
  await press('Floor', () => expect.poll(level).toBeLessThan(90))
  await page.locator('.lightActive').getByText('Floor').waitFor()
  expect(level()).toBeGreaterThan(0)
})

test('a zone of the first version shows its colours until it is given one', async () => {
  const { tap, simulator } = await openPairedCoach({ customHomePage: 'lights' }, { coach: 'firstModuleRgb' })
  const { coach } = simulator
  const [{ command, status }] = coach.find(ModuleRgb).zones
  const color = () => coach.variables.get(status)
  const colors = [0x001f, 0x07e0, 0xf800]
  await tap('RGB')
  await tap('Show/Cycle')
  await tap('Mode: Cycle')
  for (const shown of colors) await expect.poll(color).toBe(shown)
  await tap('Color Selection')
  await tap('Yellow')
  // The lowest bit of the command goes out when a fixed colour ends the cycle. Time is moved on
  // after that, to show that the zone stays yellow, which is red and green together: 0x07ff.
  await expect.poll(() => coach.variables.get(command) & 1).toBe(0)
  coach.advance(5)
  expect(color()).toBe(0x07ff)
})
