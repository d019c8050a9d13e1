/*
 * Levels two kinds of simulated coach from the panel. The first test follows the jacks themselves,
 * through automatic leveling and a jack moved by hand, down to the last command on the bus. The
 * second holds back or spoils status messages and checks what the page tells meanwhile.
 */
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
  // Both conditions must hold for the same button, so this waits until "Auto Level" itself shows
  // as pressed.
  await page.locator('[aria-pressed=true]').and(key('Auto Level')).waitFor()
  await page.setViewportSize({ width: 390, height: 844 })
  await screenshot('leveling')
  // The jacks move by themselves: what stops them stays in view, however little of the page does.
  await page.setViewportSize({ width: 844, height: 390 })
  await key('Extend Rear').scrollIntoViewIfNeeded()
  // With the page scrolled down to the rear key, the top edge of "Stop" must still be inside the
  // window. A missing box gives `undefined` and fails too.
  expect((await key('Stop').boundingBox())?.y).toBeGreaterThan(0)
  await page.setViewportSize({ width: 390, height: 844 })
  // The jacks have to be level before one is moved by hand, so that what follows is due to the
  // finger alone.
  await expect.poll(() => jacks.isLevel).toBe(true)
  await press(key('Extend Front'), () => expect.poll(() => jacks.out[3]).toBeGreaterThan(30))
  const { out } = jacks
  // Letting go must end in this command as the last one. The jack at index 0 then still stands at
  // about 30, though the one at index 3 has gone past it.
  await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FFEE 00 00 00 00 FF FF FF FF')
  expect(out[0]).toBeCloseTo(30, 0)
})

test('jacks with a touchpad tell what they do, and a fault for as long as it lasts', async () => {
  const { page, simulator, tap } = await openPairedCoach(
    { customHomePage: 'levelingConfirm' },
    { coach: 'lippertLeveling' },
  )
  const { faults } = simulator.coach
  await tap('Confirm')
  // They can be aborted before the panel hears that they run.
  faults.silence('LEVELING_CONTROL_STATUS')
  // With the status held back, "Abort Process" has to be offered on the strength of the tap alone.
  await tap('Auto Level')
  await tap('Abort Process')
  faults.mend()
  await tap('Auto Level')
  await page.getByText('Auto Leveling in Progress').waitFor()
  faults.fail('LEVELING_SENSOR_STATUS')
  await page.getByText('Operating Voltage Dropout').waitFor()
  faults.mend()
  await page.getByText('Operating Voltage Dropout').waitFor({ state: 'detached' })
})
