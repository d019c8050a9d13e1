/*
 * Opens coaches with different battery systems in a browser and checks what their pages show as
 * the simulated coach changes. A test acts either on the simulator, with faults, sun or shore
 * power, or on the page, and then waits for the other side to follow. Most tests start with open,
 * which makes the DC page the home page and taps the button of the device there. row reads a value
 * by its label, and its results are polled because the page updates with a delay.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Raza } from '../../simulator/coach/Regulator'
import { type CoachWithPanel, openPairedCoach } from './chromium'

/** The page of a device, by the way that leads there from the DC page. */
async function open(coach: string, name: string): Promise<CoachWithPanel> {
  const panel = await openPairedCoach({ customHomePage: 'dcSettings' }, { coach })
  await panel.tap(panel.page.getByRole('button', { name }))
  return panel
}

/**
 * The label may match any part of a row, and reading the text fails if more than one value is
 * found, so it has to be specific enough for the page.
 */
const row = (page: Page, label: string) => page.locator('main .row').filter({ hasText: label }).locator('dd')

const changeUnit = async ({ page, tap }: CoachWithPanel, unit: '°C' | '°F') => {
  await tap(page.locator('#footerNav .pullTab'))
  await tap('Settings')
  await tap(unit)
}

test('a day on battery, from a green gauge to a red one, and back by the sun', async () => {
  // The gauge is on the DC page itself, so no device page is opened.
  const { page, screenshot, simulator } = await openPairedCoach(
    { customHomePage: 'dcSettings' },
    { coach: 'lithionics' },
  )
  const { batteries, day } = simulator.coach
  const house = page.locator('main .bar > i').first()
  const becomes = (color: string) => expect.poll(() => house.getAttribute('class')).toBe(color)
  await becomes('good')
  simulator.coach.shore(false)
  // The day runs much faster, so that without shore power the battery runs down while the test
  // waits.
  day.speed = 2000
  await becomes('warning')
  await screenshot('empty')
  // Power from the panels alone has to bring the gauge back, as the shore stays disconnected.
  batteries.panels = 200
  await becomes('good')
})

test('the fault of a pack is raised, explained and gone', async () => {
  const { page, screenshot, simulator, tap } = await open('goPowerShunt', 'Go Power! Shunt')
  await expect.poll(() => row(page, 'Status:').textContent()).toContain('Charging')
  simulator.coach.batteries.fault = 2
  await expect.poll(() => row(page, 'Status:').textContent()).toContain('Fault')
  await screenshot('fault')
  await tap(page.locator('.banner').getByLabel(/message/i))
  await page.getByText('High Voltage Disconnect').waitFor()
  await screenshot('message')
  // Clearing the fault must remove the open explanation without another touch.
  simulator.coach.batteries.fault = 0
  await page.getByText('High Voltage Disconnect').waitFor({ state: 'detached' })
})

test('each of two shunts has its own page', async () => {
  const { page, tap } = await open('goPowerShunt', 'Go Power! Shunt')
  await expect.poll(() => row(page, 'Capacity:').textContent()).toBe('300 AH')
  await expect.poll(() => row(page, 'Battery Type:').textContent()).toBe('LFP')
  // Both values differ between the shunts, 300 AH and LFP against 100 AH and AGM, so data mixed up
  // between the tabs would show.
  await tap('Shunt 2')
  await expect.poll(() => row(page, 'Capacity:').textContent()).toBe('100 AH')
  await expect.poll(() => row(page, 'Battery Type:').textContent()).toBe('AGM')
})

test('two Lithionics systems lie behind their tabs', async () => {
  const { page, tap } = await open('lithionics', 'Battery Status')
  await expect.poll(() => row(page, 'Num Of Modules:').textContent()).toBe('3')
  await expect.poll(() => row(page, 'Serial Number:').textContent()).toBe('ND021041187')
  await tap('Rear')
  await page.locator('main').getByText('LITHIONICS BATTERY 2').waitFor()
  await expect.poll(() => row(page, 'Num Of Modules:').textContent()).toBe('2')
  // The second system has no row for a serial number. The count is taken at once, which is sound
  // because the wait for 2 modules has shown that the page has changed.
  expect(await row(page, 'Serial Number:').count()).toBe(0)
})

test('a Raza charges as a generator once its key was held for 3 seconds, and until it is touched again', async () => {
  const { page, press, screenshot, simulator, tap } = await open('raza', 'Arco Raza')
  const raza = simulator.coach.find(Raza)
  const mode = page.getByLabel('Generator Mode')
  const enable = page.getByRole('button', { name: 'Enable', exact: true })
  // The ignition is switched on before the mode is tried.
  simulator.coach.ignition(true)
  await tap(mode)
  // Half of the 3 seconds is too short. After Back the mode is still off, so the next tap on it
  // asks for Enable again.
  await press(enable, 1500)
  await tap('Back')
  await enable.waitFor({ state: 'detached' })
  await tap(mode)
  // Here the key is held until it is shown as active, and the screenshot is taken while the finger
  // is still down.
  await press(enable, () =>
    expect
      .poll(() => enable.getAttribute('class'))
      .toContain('activeBttn')
      .then(() => screenshot('hold')),
  )
  await expect.poll(() => mode.textContent()).toBe('Enabled')
  // Checks the simulated device too, not just the label on the page.
  expect(raza.isGenerator).toBe(true)
  // Switching off takes a single tap, without holding a key.
  await tap(mode)
  await expect.poll(() => mode.textContent()).toBe('Disabled')
})

test('the breaker of a Volta is stepped, and its inverter switched', async () => {
  const { page, simulator, tap } = await open('volta', 'Battery & I/C')
  const [inverter] = simulator.coach.acPower.inverters
  // Waits for the first value from the coach, so that the steps down to 25 and up to 30 start from
  // a known limit.
  await page.getByText('Breaker : 30 A').waitFor()
  await tap(page.getByLabel('Breaker -'))
  await page.getByText('Breaker : 25 A').waitFor()
  await expect.poll(() => inverter.shoreLimit).toBe(25)
  await tap(page.getByLabel('Breaker +'))
  await page.getByText('Breaker : 30 A').waitFor()
  await tap(page.getByLabel('Inverter Passthru'))
  // The label changes with the state, so the same button has to be found by its new name for the
  // way back.
  await page.getByLabel('Inverter Disabled').waitFor()
  expect(inverter.inverts).toBe(false)
  await tap(page.getByLabel('Inverter Disabled'))
  await page.getByLabel('Inverter Passthru').waitFor()
})

test('a Xantrex battery tells which of its packs is at fault', async () => {
  const { page, simulator, tap } = await open('xantrexBattery', 'Battery Status')
  await expect.poll(() => row(page, 'Connected').textContent()).toBe('3 / 3')
  // The number of the fault reappears as the pack in the message, Pack 2.
  simulator.coach.batteries.fault = 2
  await page.locator('main').getByLabel('Fault', { exact: true }).waitFor()
  await tap(page.getByLabel('Messages: 1'))
  await tap('Xantrex Pack 2 Faulting')
  await page.getByText('Xantrex Pack 2 in Cluster 1 is faulting').waitFor()
  simulator.coach.batteries.fault = 0
  await page.getByLabel('Messages: 0').waitFor()
})

// Labels are written as on each page, some with a colon and some without.
test.each([
  ['lithionics', 'Battery Status', 'BMS Internal Temp:'],
  ['goPowerShunt', 'Go Power! Shunt', 'Temperature:'],
  ['wakespeed', 'WS500 Status', 'Temperature'],
  ['raza', 'Arco Raza', 'Alternator Temp'],
  ['quenzabar', 'Battery Status', 'Temperature'],
  ['renogy', 'Battery Status', 'Temperature'],
  ['calmetra', 'Calmetra Status', 'Temperature'],
  ['volta', 'Battery & I/C', 'Temperature'],
])('%s tells its temperature in the unit of the owner', async (coach, name, label) => {
  const panel = await open(coach, name)
  const { page, simulator, tap } = panel
  // The day is set to speed 0 before the first reading, because two readings taken at different
  // times are compared.
  simulator.coach.day.speed = 0
  const degrees = async () => (await row(page, label).textContent()) ?? ''
  await expect.poll(degrees).toMatch(/^[\d.]+ °F$/)
  const fahrenheit = Number.parseInt(await degrees(), 10)
  await changeUnit(panel, '°C')
  // The settings page is open now. Home leads to the DC page, from which the device is opened
  // again.
  await tap(page.locator('#footerNav').getByText('Home'))
  await tap(page.getByRole('button', { name }))
  await expect.poll(degrees).toMatch(/°C$/)
  // 25 °C, for example, gives 25 * 1.8 + 32 = 77 °F. The margin of 3 degrees covers rounding on
  // the page and the fraction that parseInt cuts off.
  expect(Math.abs(Number.parseFloat(await degrees()) * 1.8 + 32 - fahrenheit)).toBeLessThan(3)
})
