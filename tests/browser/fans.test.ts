/*
 * Runs the galley fan from the panel and reads its blower and lid from the simulated coach. The
 * tests share one way in, which opens the page of the fans and hands back the keys and the state
 * of that one fan. They cover its timer, the rain that overrules it, and the difference between a
 * tap, a held key and a finger that moves away.
 */
import { expect, test } from 'vitest'
import { VentFans } from '../../simulator/coach/VentFans'
import { openPairedCoach } from './chromium'

/** The page of the fans, of which the first is over the galley. */
async function openFans() {
  const opened = await openPairedCoach({}, { coach: 'fans', pace: 5 })
  const { page, simulator, tap } = opened
  const galley = page.locator('.contentBox').filter({ hasText: 'Galley' })
  await tap(page.locator('#footerNav').getByText('Climate'))
  await tap('Fans')
  const fans = simulator.coach.find(VentFans)
  return {
    ...opened,
    fans,
    galley,
    key: (name: string) => galley.getByRole('button', { name: `Galley ${name}`, exact: true }),
    /** Whether the fan blows, and how far its lid is open. */
    state: () => [fans.fans[0].operation > 0, fans.fans[0].lid],
  }
}

test('a fan runs for as long as its timer says, and closes its lid', async () => {
  const { galley, key, simulator, state, tap } = await openFans()
  // Holds the time of the coach still, so that the minutes do not run down between the touches.
  // Each touch adds five, and the clock goes on once ten are set.
  simulator.coach.day.speed = 0
  for (const minutes of [5, 10]) {
    await tap(key('Timer +'))
    await galley.getByText(`Time Left ${minutes}`).waitFor()
  }
  await expect.poll(state).toEqual([true, 100])
  simulator.coach.day.speed = 600
  await galley.getByText('Time Left 0').waitFor()
  await expect.poll(state).toEqual([false, 0])
})

test('the rain closes a lid, and only a finger that holds its key opens it all the same', async () => {
  const { fans, galley, key, press, state, tap } = await openFans()
  await tap(key('Up'))
  await expect.poll(state).toEqual([true, 100])
  fans.rain(true)
  await galley.getByText('! RAIN DETECTED !').waitFor()
  await expect.poll(state).toEqual([false, 0])
  // A mere tap does not lift the rain lock; holding the same key does. The lid then opens without
  // starting the fan.
  await tap(key('Up'))
  expect(fans.fans[0].isOverridden).toBe(false)
  await press(key('Up'), () => galley.getByText('! RAIN OVERRIDE MODE !').waitFor())
  await expect.poll(state).toEqual([false, 100])
})

test('a finger that slips off the key of a lid, or scrolls on, leaves that where it is', async () => {
  const { fans, galley, key, press, simulator } = await openFans()
  await press(key('Up'), async move => {
    await expect.poll(() => fans.fans[0].lid).toBeGreaterThan(0)
    // Slides up in steps of ten pixels once the lid has begun to move. The last command is checked
    // before the finger lifts, so it is the sliding that has caused it.
    for (let moved = 10; moved <= 100; moved += 10) await move(0, -moved)
    await expect.poll(() => simulator.module.commands.at(-1)).toBe('1FFE0 51 FF 00 FF FF FF FF FF')
  })
  await galley.waitFor()
})
