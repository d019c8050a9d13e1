/*
 * Moves a seat and warms a cushion through the page, then reads the result from the simulated
 * coach's motors and cushions instead of from the screen alone. The second half depends on the
 * favourite being marked under Temp before the home screen is opened.
 */
import { expect, test } from 'vitest'
import { Seats } from '../../simulator/coach/Seats'
import { openPairedCoach } from './chromium'

test('a seat moves with the finger on its key, and a favourite is warmed from the home screen', async () => {
  const { page, press, tap, simulator } = await openPairedCoach({ customHomePage: 'seating' }, { coach: 'seats' })
  const { motors } = simulator.coach
  const { cushions } = simulator.coach.find(Seats)
  const slide = motors.find('driverSeatSlide')
  // The finger stays down until the slide has passed 70, so the command checked next follows its
  // release.
  await press(page.getByText('Forward').first(), () => expect.poll(() => slide.position).toBeGreaterThan(70))
  await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FEDB 46 FF C8 03 00 00 FF FF')
  const others = ['driverSeatBack', 'passengerSeatSlide', 'passengerSeatBack'].map(name => motors.find(name).position)
  expect(others).toEqual([50, 50, 50])

  await tap('Temp')
  await tap(page.getByLabel('Favorite Passenger'))
  await tap('Home')
  const level = (name: string) => page.locator('#seatingDiv').getByRole('button', { name: `Passenger ${name}` })
  for (const name of ['High', 'Low']) {
    await tap(level(name))
    await page.locator('[aria-pressed=true]').and(level(name)).waitFor()
  }
  // Low was seen pressed just before, so High must have let go by now.
  expect(await level('High').getAttribute('aria-pressed')).toBe('false')
  await expect.poll(() => cushions.map(({ warmth }) => warmth > 0)).toEqual([false, true])
})
