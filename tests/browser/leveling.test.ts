import { expect, test } from 'vitest'
import { LevelingJacks } from '../../simulator/coach/LevelingJacks'
import { openPairedCoach } from './chromium'

test('the coach is leveled, and a jack moves as long as a finger is on its key', async () => {
  const { page, simulator, tap, press, screenshot } = await openPairedCoach(
    { customHomePage: 'levelingConfirm' },
    { coach: 'leveling' },
  )
  const jacks = simulator.coach.find(LevelingJacks)
  await tap('Confirm')
  const key = (name: string) => page.getByRole('button', { name, exact: true })
  await tap('Auto Level')
  await page.locator('[aria-pressed=true]').and(key('Auto Level')).waitFor()
  await page.setViewportSize({ width: 390, height: 844 })
  await screenshot('leveling')
  await expect.poll(() => jacks.isLevel).toBe(true)
  await press(key('Extend Front'), () => expect.poll(() => jacks.out[3]).toBeGreaterThan(30))
  const { out } = jacks
  await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FFEE 00 00 00 00 FF FF FF FF')
  expect(out[0]).toBeCloseTo(30, 0)
})
