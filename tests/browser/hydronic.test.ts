/*
 * Runs a simulated hydronic heater from the panel: heating with diesel or electricity, clearing a
 * fault, and the test mode. Taps go through the page, while temperature, faults and test mode are
 * read from the heater itself. Simulated time is advanced by hand where warmth matters, and `open`
 * gives each test its own coach with the heater at hand.
 */
import { expect, test } from 'vitest'
import { HydronicHeater } from '../../simulator/coach/HydronicHeater'
import { inUse, openPairedCoach, showApp } from './chromium'

/** A page of the panel in a coach with a hydronic heater. */
async function open(customHomePage: string) {
  const opened = await openPairedCoach({ customHomePage }, { coach: 'hydronicHeater' })
  return { ...opened, heater: opened.simulator.coach.find(HydronicHeater) }
}

test('the water is heated with diesel, then with shore power', async () => {
  const { heater, page, simulator, tap } = await open('hvac')
  const { coach } = simulator
  const key = (name: string) => page.getByRole('button', { name })
  const lit = (name: string) => page.locator('.hvacOrange', { hasText: name })
  /** How much warmer it is after so many minutes, which the coach passes in as many seconds. */
  const warmthAfter = (minutes: number) => {
    const before = heater.temperature
    coach.advance(minutes)
    return heater.temperature - before
  }
  await page.getByText('BurnerOff').waitFor()
  await tap(key('Diesel'))
  await page.getByText('BurnerRunning').waitFor()
  await lit('Diesel').waitFor()
  // Diesel has to give more than 5 degrees in 5 minutes, while electricity is only asked for more
  // than 1 in 10.
  expect(warmthAfter(5)).toBeGreaterThan(5)

  await tap(key('Diesel'))
  await page.getByText('BurnerOff').waitFor()
  await tap(key('Electric'))
  await lit('Electric').waitFor()
  expect(warmthAfter(10)).toBeGreaterThan(1)
  // Switched off and on by its key first, so that the next time it goes out can be put down to the
  // lost shore power.
  await tap(key('Electric'))
  await lit('Electric').waitFor({ state: 'detached' })
  await tap(key('Electric'))
  await lit('Electric').waitFor()
  coach.shore(false)
  await lit('Electric').waitFor({ state: 'detached' })
  // Without shore power the water cools, so the change is negative. The key being dark would not
  // prove that the heating has stopped.
  expect(warmthAfter(10)).toBeLessThan(0)
  await tap(page.locator('.navIcons').getByText('Home'))
  await page.locator('#tanksDiv').getByText('Aqua-Hot Electric: Shed').waitFor()
})

test('a fault of the burner is told, looked up and reset', async () => {
  const { heater, page, press, tap } = await open('hvac')
  heater.fail('burner')
  await page.getByLabel('Messages: 2').waitFor()
  await page.locator('.flashit', { hasText: 'FAULT: Clear & Cycle' }).waitFor()
  await tap(page.locator('#footerNav .pullTab'))
  // Each entry is on the page that the one before it opens, so the order matters.
  for (const entry of ['Settings', 'Diagnostics', 'Aqua-Hot Diagnostics', 'FAULTS']) await tap(entry)
  await tap('Burner Fault')
  await page.getByText('Initial Fault Date:').waitFor()

  await tap('RESET')
  // One second on "OK" is too short: the fault must still be there. The next press lasts until the
  // heater has cleared it.
  await press('OK', 1000)
  expect(heater.broken.size).toBe(1)
  await press('OK', () => expect.poll(() => heater.broken.size, { timeout: 10_000 }).toBe(0))
  await page.getByText('No Fault').waitFor()
  await page.getByLabel('Messages: 0').waitFor()
})

test('the heater is in its test mode only while somebody looks at its test', async () => {
  const { heater, page, simulator, tap } = await open('aquahotDiagnostics')
  // Returns an unfinished assertion, so the caller adds the expected value. Each call starts a new
  // poll of up to 20 seconds.
  const isInTest = () => expect.poll(() => heater.isInTest, { timeout: 20_000 })
  const startTest = async () => {
    await tap('TEST')
    await tap('Next')
    await isInTest().toBe(true)
    await tap('BURNER')
    // The burner's test has to be running on the page before a test leaves it, or there would be
    // nothing to end.
    await page.locator('.activeBttn', { hasText: 'BURNER' }).waitFor()
  }

  await startTest()
  await tap('DIAG')
  await isInTest().toBe(false)

  await startTest()
  await showApp(page, false)
  await isInTest().toBe(false)
  await showApp(page, true)
  await inUse(page)
  // Coming back must not resume the test: the page is at HOME again.
  await page.locator('.activeBttn', { hasText: 'HOME' }).waitFor()

  await startTest()
  // Nobody leaves the page this time. The heater has to get out of its test mode although the link
  // was cut.
  simulator.module.dropLink()
  await isInTest().toBe(false)
  await page.locator('.activeBttn', { hasText: 'HOME' }).waitFor()
})
