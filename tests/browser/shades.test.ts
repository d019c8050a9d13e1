/*
 * Holds shade keys down and watches both the commands that reach the simulated module and the
 * positions in the coach. The first story is about stopping, whatever ends the press; the second
 * is about movement across different wirings and about the lock that follows the park brake.
 * Checks made inside a press prove that something other than lifting the finger had the effect.
 */
import { expect, test } from 'vitest'
import { Options } from '../../simulator/coach/Options'
import { Shades } from '../../simulator/coach/Shades'
import { openPairedCoach, showApp } from './chromium'

const [GOES_ON, STOPS] = ['1FEDF 01 FF C8 41 02 00 FF FF', '1FEDF 01 FF 00 04 00 00 FF FF']

test('a shade stops with the finger on its key, and when the app, the page or the link goes first', async () => {
  const { page, press, simulator } = await openPairedCoach({}, { coach: 'options' })
  const { coach, module } = simulator
  const latest = () => module.commands.findLast(command => command.startsWith('1FEDF 01'))
  // Waits until the shade is told to go before it runs the rest, so a stop seen afterwards cannot
  // be left over from an earlier press.
  const hold = (meanwhile: () => unknown) =>
    press(page.getByRole('button', { name: 'Shade Master Day Down' }), async () => {
      await expect.poll(latest).toBe(GOES_ON)
      await meanwhile()
    })
  const showPage = (isShown: boolean) => coach.find(Options).set(5, 1, Number(isShown))

  await hold(() => {})
  await expect.poll(latest).toBe(STOPS)
  for (const show of [(isShown: boolean) => showApp(page, isShown), showPage]) {
    await hold(async () => {
      await show(false)
      // The finger is still down here, so hiding the app or the page must have caused the stop.
      await expect.poll(latest).toBe(STOPS)
    })
    await show(true)
  }
  await hold(() => module.setReach(false))
  // The release happened out of reach, so the module still has the old command as its latest. The
  // stop has to arrive once the link is back.
  expect(latest()).toBe(GOES_ON)
  module.setReach(true)
  await expect.poll(latest).toBe(STOPS)
})

test('shades of every wiring follow their keys, and locked ones rest', async () => {
  const { page, tap, press, simulator } = await openPairedCoach({ customHomePage: 'shades' }, { coach: 'shades' })
  const { coach, module } = simulator
  const key = (name: string) => page.getByRole('button', { name, exact: true })
  const controllers = coach.find(Shades)
  await tap('Salon')
  // Some shades are found among the controllers and others among the motors; both have a position,
  // which is all the loop needs.
  for (const [name, shade] of [
    ['Window Night', controllers.find('window night')],
    ['Galley Day', coach.motors.find('galley')],
    ['Skylight Day', controllers.find('skylight')],
    ['Patio Door Day', coach.motors.find('door')],
  ] as const) {
    await tap(key(`${name} Down`))
    await expect.poll(() => shade.position).toBeLessThan(95)
    await page
      .locator('.activeBttn')
      .and(key(`${name} Down`))
      .waitFor()
  }

  const cab = controllers.find('cab')
  const cabKey = key('Side Windows Shade Down')
  const rests = (isLocked: boolean) => page.locator(`[aria-disabled=${isLocked}]`).and(cabKey).waitFor()
  coach.parkBrake(false)
  await tap('Cab')
  await rests(true)
  await press(key('Cab Master Shades Down'), 1200)
  // With the brake off the cab shade is locked, so even the master key must leave it at 100.
  expect(cab.position).toBe(100)
  for (const held of [cabKey, key('Cab Master Shades Down')]) {
    coach.parkBrake(true)
    await rests(false)
    // Read anew in each round, because the first one leaves the shade lower: from 100 it must fall
    // below 95, and the second round counts from where that ended.
    const { position } = cab
    await press(held, async () => {
      await expect.poll(() => cab.position).toBeLessThan(position - 5)
      coach.parkBrake(false)
      await rests(true)
      const toCab = () => module.commands.findLast(command => command.startsWith('1FEDF 0F'))
      await expect.poll(toCab).toBe('1FEDF 0F FF 00 04 00 00 FF FF')
    })
  }
})
