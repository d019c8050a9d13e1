/*
 * Follows tanks, dump valves and level sensors from the simulated coach to the page and back.
 * Levels and faults are set in the coach and read on the home screen, while valves are worked by
 * finger and checked by position. For valves it matters when a check runs: inside the press the
 * finger is still down, after it the finger has left.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { isQuiet, openPairedCoach } from './chromium'

/** The box of a tank on the home screen, by its title. */
const tank = (page: Page, title: string) => page.locator('.uprightTanks > div', { hasText: title })

test('people use water until the fresh tank is almost empty and the grey one full, and the panel warns of both', async () => {
  const { page, simulator, tap } = await openPairedCoach()
  const { coach } = simulator
  coach.tank('fresh', 25)
  coach.tank('grey', 75)
  await tank(page, 'FRESH').getByText('25%').waitFor()
  // An hour of showers takes six seconds.
  Object.assign(coach.day, { hour: 7, speed: 600 })
  await tap(page.getByLabel('Messages: 2'))
  await page.getByText('Fresh tank is almost empty').waitFor()
  await page.getByText('Grey tank is full').waitFor()
})

test('the level of a tank whose sensor falls silent is no longer told', async () => {
  const { page, simulator } = await openPairedCoach()
  const { coach } = simulator
  await isQuiet(simulator)
  await page.clock.install()
  coach.tank('black', 60)
  // The level must have been shown once, or the dashes below could merely mean that no report ever
  // came.
  await tank(page, 'BLACK').getByText('60%').waitFor()
  coach.faults.silence('TANK_STATUS', 1)
  await isQuiet(simulator)
  // The link doesn't survive the leap either, and afterwards the module repeats what it heard last.
  await Promise.all([tank(page, 'BLACK').getByText('--').waitFor(), page.clock.fastForward('02:00')])
})

test('a valve opens only once its warning was confirmed, and closes at a touch', async () => {
  const { page, press, simulator, tap } = await openPairedCoach({}, { coach: 'tanks', pace: 5 })
  const valve = simulator.coach.motors.find('fresh dump')
  const key = page.getByRole('button', { name: 'Fresh Dump' })
  await tap(key)
  await tap('Cancel')
  // Cancelling must leave the page scrolled to where the key is, not throw it back to the top.
  expect(await page.locator('.contentArea').evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0)
  await tap(key)
  // Neither the cancelled tap nor this second one may have moved the valve; its warning is still
  // open.
  expect(valve.position).toBe(0)
  // The finger rests on Confirm until the valve is fully open.
  await press('Confirm', () => expect.poll(() => valve.position).toBe(100))
  await page.locator('[aria-pressed=true]').and(key).waitFor()
  // Closing asks nothing, so one tap has to bring the valve from 100 back to 0.
  await tap(key)
  await expect.poll(() => valve.position).toBe(0)
})

test('a valve stays where it is when its page is left with a finger on the key', async () => {
  const { page, press, simulator, tap } = await openPairedCoach({}, { coach: 'tanks' })
  const valve = simulator.coach.motors.find('black dump')
  await tap('Tank Dumps')
  await press(page.getByRole('button', { name: 'Open Black' }), async () => {
    await expect.poll(() => valve.position).toBeGreaterThan(0)
    // The click is dispatched directly because the one finger is still busy holding the valve's
    // key.
    await page.locator('.navIcons').getByText('Home').dispatchEvent('click')
    await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FEDB 8C FF C8 03 00 00 FF FF')
  })
  // Less than 100 shows that the valve stopped on its way instead of running on to fully open.
  expect(valve.position).toBeLessThan(100)
})

test('a finger that slips off the key of a valve, or scrolls on, leaves that where it is', async () => {
  const { page, press, simulator, tap } = await openPairedCoach({}, { coach: 'tanks' })
  const valve = simulator.coach.motors.find('black dump')
  await tap('Tank Dumps')
  await press(page.getByRole('button', { name: 'Open Black' }), async move => {
    await expect.poll(() => valve.position).toBeGreaterThan(0)
    // Ten small moves, from 10 to 100 upwards, look like a finger that travels; one jump would not
    // test the same thing.
    for (let moved = 10; moved <= 100; moved += 10) await move(0, -moved)
    await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FEDB 8C FF C8 03 00 00 FF FF')
  })
  expect(valve.position).toBeLessThan(100)
})

test('an ultrasonic sensor shows the strength of its echo, and when it has lost that', async () => {
  const { page, press, simulator, tap } = await openPairedCoach({}, { coach: 'ultrasonicTanks' })
  const fresh = tank(page, 'FRESH')
  // A percentage can be marked as doubtful, so this waits for one without that mark.
  await fresh.locator('span:not(.doubtful)', { hasText: '%' }).waitFor()
  await press(fresh, () => page.locator('main').getByText('Sondrel Diagnostics').waitFor())
  const card = page.locator('.contentBox', { hasText: 'FRESH' })
  // An exact match, as 28 could also be part of a longer number on the card.
  await card.getByText('28', { exact: true }).waitFor()
  simulator.coach.faults.fail('SONDREL_SIGNAL_STRENGTH', 0)
  await card.getByText('N/A').waitFor()
  await tap(card.getByRole('button'))
  await card.getByText('Invalid').waitFor()
})
