/*
 * Works the power pages of the panel against a simulated coach: shore breaker, load shedding,
 * generator, automatic start and the faults they report. Touches on the page are checked in the
 * coach, and changes in the coach on the page. Tests that depend on elapsed time move the clock of
 * the coach or that of the page, which run apart from each other.
 */
import { expect, test } from 'vitest'
import { type CoachWithPanel, isQuiet, openPairedCoach, switchLink } from './chromium'

const acPage = { customHomePage: 'acSettings' }

/** What a line says: "Washer Shed". */
const line = ({ page }: CoachWithPanel, text: string) => page.locator('.row').filter({ hasText: text })

test('the breaker is set to 30 A, and reaches the main controller as 30 A', async () => {
  const { page, simulator, tap } = await openPairedCoach(acPage, { coach: 'smallShore' })
  const { variables } = simulator.coach
  // Each tap goes one size further, so the page must show the new size before the next tap. The
  // coach is asked as well, since the label alone would not prove that the value had arrived.
  for (const size of [15, 20, 30]) {
    await tap(page.getByRole('button', { name: 'Shore breaker' }))
    await page.getByRole('button', { name: `Shore breaker ${size} A` }).waitFor()
    await expect.poll(() => variables.get('shoreBreaker')).toBe(size)
  }
})

test('one page shows all power at a glance, and leads to the rest', async () => {
  const { page, screenshot, tap } = await openPairedCoach(acPage, { coach: 'onePowerPage' })
  for (const box of ['House Battery', 'Shore', 'Generator', 'Solar']) {
    await page.getByRole('heading', { name: box }).waitFor()
  }
  await page.getByText('Charge', { exact: true }).waitFor()
  await screenshot('power')
  await tap('I/C')
  await page.getByRole('heading', { name: 'I / C Status' }).waitFor()
})

test('the energy management sheds a load and gives it back', async () => {
  const panel = await openPairedCoach(acPage, { coach: 'energyManagement' })
  const { page, simulator, tap } = panel
  await tap('Galley Outlets')
  await tap('Fireplace')
  // Both loads must be running before the supply shrinks, or there would be nothing to shed.
  await expect
    .poll(() => ['galleyOutlets', 'fireplace'].map(load => simulator.coach.acLoads.runs(load)))
    .toEqual([true, true])
  simulator.coach.acPower.setShore(15)
  await page.getByRole('button', { name: 'Fireplace SHED' }).waitFor()
  await tap('EMS')
  // The name and the state of a load stand side by side without a space in the text of the line.
  await line(panel, 'FireplaceShed').waitFor()
  simulator.coach.shore(true)
  await line(panel, 'FireplaceOn').waitFor()
})

test('shore power is unplugged, and the generator started behind its question', async () => {
  const { page, simulator, tap } = await openPairedCoach(acPage, { pace: 5 })
  const { coach } = simulator
  await page.getByRole('heading', { name: 'Shore' }).waitFor()
  coach.shore(false)
  // With shore power gone, the box is headed by another name, which tells that the page has taken
  // the change in.
  await page.getByRole('heading', { name: 'AC Power' }).waitFor()
  await tap('START')
  await page.getByText('Would you like to start the generator?').waitFor()
  // START only brings up the question. The generator must still be stopped until Start is tapped
  // in it.
  expect(coach.generator.stage).toBe('stopped')
  await tap('Start')
  await page.getByText('Running').waitFor()
  await tap('STOP')
  await expect.poll(() => coach.generator.isRunning).toBe(false)
})

test('the automatic start is switched on behind its warning, and starts the generator on a low battery', async () => {
  const { page, press, simulator, tap } = await openPairedCoach(acPage, { pace: 5 })
  const { coach } = simulator
  await tap('Disabled')
  // The finger stays down while the callback runs, so the key can be seen lit before it is let go.
  await press('Enable', () => page.locator('.popUp .activeBttn').waitFor())
  await page.getByText('Enabled').waitFor()
  // Shore power goes first, so that the battery runs low with no supply from outside. The coach is
  // then moved on by its own clock instead of waiting in real time.
  coach.shore(false)
  coach.batteries.charge = 0.01
  coach.advance(90)
  await page.getByText('Running').waitFor()
})

test('a generator that falls silent with the transfer switch counts as faulty until both are back', async () => {
  const { page, simulator } = await openPairedCoach(acPage, { pace: 5 })
  const { coach } = simulator
  const messages = (count: number) =>
    page.getByRole('button', { name: `Messages: ${count}` }).waitFor({ state: 'attached' })
  // From here on time can be moved, and the silence begins after the next status.
  await isQuiet(simulator)
  await page.clock.install()
  coach.generator.run(true)
  await page.getByText('120.0 V').waitFor()
  // The generator and the transfer switch fall silent together, and yet a single message is
  // expected below.
  for (const message of ['ATS_AC_STATUS_1', 'ATS_STATUS', 'GENERATOR_STATUS_1']) coach.faults.silence(message)
  // What was said before that has been heard once this is.
  coach.variables.set('startsByItself', 1)
  await page.getByText('Enabled').waitFor()
  await isQuiet(simulator)
  // Only the page leaps ahead by 90 seconds. To it the three messages are now long overdue, while
  // the simulator has hardly moved.
  await page.clock.fastForward(90_000)
  await messages(1)
  coach.faults.mend()
  await messages(0)
})

test('away from the coach, nothing starts the generator', async () => {
  const panel = await openPairedCoach(acPage)
  const { page, simulator, tap } = panel
  const { coach } = simulator
  await switchLink(panel, 'Remote')
  await tap(page.locator('#footerNav .pullTab'))
  await tap(page.locator('.navIcons').getByText('AC Power'))
  // The start and both automatic modes must each be refused with the same explanation, which has
  // to be acknowledged before the next key can be reached.
  for (const key of ['START, locked', 'Disabled', 'HVAC']) {
    await tap(page.getByRole('button', { name: key }))
    await page.getByText('To operate the generator or AGS you must be connected locally').waitFor()
    await tap('Acknowledge')
  }
  const { generator, variables } = coach
  // The coach itself is asked, as a refusal on the page would be worth little if a command had
  // gone out all the same.
  expect([generator.stage, variables.get('startsByItself'), variables.get('startsForClimate')]).toEqual([
    'stopped',
    0,
    0,
  ])
})
