/*
 * Switches a light in the simulated coach and waits until the dot in its row turns from off to
 * good.
 */
import { test } from 'vitest'
import { openPairedCoach } from './chromium'

test('the list of outputs tells which of them are on', async () => {
  const { page, simulator } = await openPairedCoach({ customHomePage: 'circuitStatus' })
  const output = page.locator('.row', { hasText: '12 - Vanity Lt' })
  await output.locator('.dot.off').waitFor()
  simulator.coach.light('rear vanity', 50)
  await output.locator('.dot.good').waitFor()
})
