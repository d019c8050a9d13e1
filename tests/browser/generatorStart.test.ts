/*
 * Checks what has to happen before the generator may run, from the panel and by itself, and how it
 * is stopped. The tests touch the settings or the generator screen and read the result from the
 * variables and the generator of the simulated coach. Permission needs a confirmation or a long
 * press, while taking it back and stopping need a single tap.
 */
import { expect, test } from 'vitest'
import { OnanGenerator } from '../../simulator/coach/OnanGenerator'
import { inUse, openPairedCoach, showApp } from './chromium'

test('the generator may start by itself only after a warning and a long press', async () => {
  const { page, press, tap, simulator } = await openPairedCoach({ customHomePage: 'agsSettings' })
  const { variables } = simulator.coach
  const isAllowed = () => variables.get(1) === 1
  const isHeld = () => page.locator('.popUp .activeBttn').waitFor()
  await tap('Disabled')
  await page.getByText('Enabling AGS in an enclosed or unventilated space may cause injury or death.').waitFor()
  // Lifts after 1.5 seconds, which is too short to count.
  await press('Enable', 1500)
  // Holds long enough for the key to become active, but sends the app to the background before the
  // finger lifts. Neither this attempt nor the short one may have given permission.
  await press('Enable', async () => {
    await isHeld()
    await showApp(page, false)
  })
  await showApp(page, true)
  await inUse(page)
  expect(isAllowed()).toBe(false)

  // The same long press with the app in view throughout does give it.
  await press('Enable', isHeld)
  await expect.poll(isAllowed).toBe(true)
  await tap('Enabled')
  await expect.poll(isAllowed).toBe(false)
})

test('the climate may start the generator once that is confirmed, and its key stays beside the others', async () => {
  const { page, simulator, tap } = await openPairedCoach(
    { customHomePage: 'acSettings' },
    { coach: 'energyManagement' },
  )
  const { variables } = simulator.coach
  const [climate, battery] = ['HVAC Load', 'Low Volts'].map(name => page.getByRole('button', { name }))
  await tap(climate)
  // Somebody else allows it while the question is open.
  variables.set('startsForClimate', 1)
  // Makes sure that the panel has learnt of the change before YES is tapped. The answer must leave
  // the permission on, not switch it back.
  await page.locator('.activeBttn', { hasText: 'HVAC' }).waitFor()
  await tap('YES')
  await page.getByRole('button', { name: 'Insf. Shore' }).waitFor()
  // Measured while the additional key is there and compared after it has gone, so its coming and
  // going must not push this one aside.
  const place = await battery.boundingBox()
  await tap(climate)
  await expect.poll(() => variables.get('startsForClimate')).toBe(0)
  await page.getByRole('button', { name: 'Insf. Shore' }).waitFor({ state: 'detached' })
  expect(await battery.boundingBox()).toEqual(place)
})

test('the generator starts after a question, tells of its fault until that was read, and stops at once', async () => {
  const { page, tap, simulator } = await openPairedCoach(
    { customHomePage: 'onanGenerator' },
    { coach: 'onan', pace: 5 },
  )
  const { generator } = simulator.coach
  await tap('START')
  await tap('Cancel')
  // Cancel must leave the generator untouched, so its stage is read without waiting.
  expect(generator.stage).toBe('stopped')
  await tap('START')
  await tap('Start')
  await page.getByText('Running', { exact: true }).waitFor()

  simulator.coach.find(OnanGenerator).fail(45)
  await page.getByText('Unable to determine engine speed.').waitFor()
  await tap('Clear Fault')
  await page.locator('.popUp').waitFor({ state: 'detached' })
  // Ends the fault in the coach itself, as clearing it on the panel has just closed the message,
  // and then starts once more.
  simulator.coach.faults.mend()
  await tap('START')
  await tap('Start')
  await expect.poll(() => generator.isRunning).toBe(true)
  await tap('STOP')
  await expect.poll(() => generator.isRunning).toBe(false)
})
