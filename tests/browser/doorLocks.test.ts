/*
 * Works the door keys of the panel and watches the locks in the simulated coach.
 */
import { expect, test } from 'vitest'
import { Doors } from '../../simulator/coach/Doors'
import { openPairedCoach } from './chromium'

test('a door is locked, then unlocked at once, and ends unlocked', async () => {
  const { page, simulator, tap, screenshot } = await openPairedCoach(
    { customHomePage: 'doorLocks' },
    { coach: 'doorLocks' },
  )
  const [entry, cargo] = simulator.coach.find(Doors).all
  const key = (name: string) => page.getByRole('button', { name, exact: true })
  await screenshot('doorLocks')
  await tap(key('Lock Entry Door'))
  await tap(key('Unlock Entry Door'))
  // Both touches are already made here. The door must still be seen locked first and unlocked
  // afterwards, which shows that the second command does not swallow the first.
  await expect.poll(() => entry.isLocked).toBe(true)
  await expect.poll(() => entry.isLocked).toBe(false)
  await tap(key('Lock Cargo Door'))
  await expect.poll(() => [entry.isLocked, cargo.isLocked]).toEqual([false, true])
})
