/*
 * Drives the climate screens of a paired panel with touches and checks the outcome on both sides:
 * what the page shows, and what the simulated coach behind it has taken over. Each test opens a
 * coach of its own on a given screen, then taps, holds, reloads or meddles with the simulator
 * directly. Effects cross between panel and coach with a delay, so most are polled or waited for;
 * a plain expect stands where something must already hold at that moment. Set points begin at
 * 75°F, from which the expected numbers follow.
 */
import { expect, test } from 'vitest'
import { Variables } from '../../simulator/coach/Variables'
import { type CoachWithPanel, openPairedCoach } from './chromium'

const open = (screen = 'hvac', pace = 1) => openPairedCoach({ customHomePage: screen }, { coach: 'climate', pace })

/** The largest reading on view: "75°F". */
const setPoint = ({ page }: CoachWithPanel) => page.locator('.reading').first().textContent()
/**
 * Looks up the first thermostat of the room and gives its mode and its cooling set point as the
 * panel would show them. The simulator keeps degrees Celsius: 24 becomes 75.2 and is rounded to
 * 75.
 */
const thermostat = ({ simulator }: CoachWithPanel, room: string) => {
  const { climate } = simulator.coach
  const { thermostats } = climate.find(room)
  const { mode, cool } = climate.thermostats[thermostats[0]]
  return [mode, Math.round(cool * 1.8 + 32)]
}

test('a room is cooled until its compressor rests', async () => {
  const panel = await open()
  const { page, tap, simulator } = panel
  await tap('Cool')
  await page.getByText('cooling').waitFor()
  // Three touches from 75°F lead to 72°F, first on the page and then in the thermostat.
  for (let touches = 0; touches < 3; touches++) await tap(page.getByLabel('Front temperature -'))
  await expect.poll(() => setPoint(panel)).toBe('72°F')
  await expect.poll(() => thermostat(panel, 'front')).toEqual(['cool', 72])
  // Moves the coach ahead instead of waiting for the room to cool. The compressor then rests, but
  // the mode must stay on Cool.
  simulator.coach.advance(60)
  await page.getByText('cooling').waitFor({ state: 'detached' })
  await page.locator('.activeBttn').getByText('Cool').waitFor()
})

test('rooms in sync take over what one of them is set to', async () => {
  const panel = await open()
  const { page, tap } = panel
  await tap('Cool')
  await tap(page.getByLabel('Front temperature +'))
  await expect.poll(() => thermostat(panel, 'front')).toEqual(['cool', 76])
  await tap('Sync')
  await expect
    .poll(() => ['mid', 'rear'].map(room => thermostat(panel, room)))
    .toEqual([
      ['cool', 76],
      ['cool', 76],
    ])
  await tap('Rear')
  await page.locator('.activeBttn').getByText('Cool').waitFor()
  await expect.poll(() => setPoint(panel)).toBe('76°F')
})

test('a small generator locks a zone, and the panel says so', async () => {
  const panel = await open('hvac', 5)
  const { page, tap, simulator } = panel
  const { generator, variables } = simulator.coach
  const key = page.getByRole('button', { name: 'Cool' })
  await tap('Mid')
  await page.getByText('Heat Pump').waitFor()
  // Measured before the lock, so that the comparison below shows that the message about the zone
  // does not shift the key.
  const place = await key.boundingBox()
  variables.set(199, 1)
  generator.run(true)
  await page.getByText('Disabled Zone: Mid').waitFor()
  // Attached asks that the key is in the document, whether or not it can be seen.
  await page.getByRole('button', { name: 'Messages: 1' }).waitFor({ state: 'attached' })
  expect(await key.isDisabled()).toBe(true)
  expect(await key.boundingBox()).toEqual(place)
  generator.run(false)
  await page.getByText('Disabled Zone').waitFor({ state: 'hidden' })
  await tap('Cool')
  await expect.poll(() => thermostat(panel, 'mid')).toEqual(['cool', 75])
})

test('rooms that get no power say so on the home screen, and move none of its keys', async () => {
  const { page, simulator } = await openPairedCoach({}, { coach: 'energyManagement' })
  const { acPower, climate } = simulator.coach
  const places = () =>
    page.locator('#hvacDiv').evaluate(box =>
      Array.from(box.querySelectorAll('button'), key => {
        const { x, y, width } = key.getBoundingClientRect()
        // The height is taken from the top of the box, so a box that moves as a whole does not
        // count, but a key that moves within it does.
        return [x, y - box.getBoundingClientRect().y, width]
      }),
    )
  await page.setViewportSize({ width: 280, height: 653 })
  await page.locator('.zones .statusArea').getByText('°').first().waitFor()
  // Measured once a temperature is drawn, as a layout that is still empty would be no fair
  // comparison.
  const before = await places()
  // Sets the modes in the simulator itself, so that all rooms ask for cooling without a touch on
  // the panel.
  for (const thermostat of Object.values(climate.thermostats)) thermostat.mode = 'cool'
  acPower.setShore(15)
  await page.locator('.zones').getByText('SHED').first().waitFor()
  expect(await places()).toEqual(before)
})

test('every temperature changes its unit at once, and back', async () => {
  const panel = await open('home')
  const { page, tap } = panel
  // Takes the number from the front of each text, "75°F" giving 75. parseFloat ignores the index
  // that map also hands over, which parseInt would take for a radix.
  const inside = async () => (await page.locator('.zones .statusArea').allTextContents()).map(Number.parseFloat)
  await page.getByText('Inside').waitFor()
  // Celsius comes first because the panel starts in Fahrenheit, so both rounds really change
  // something. The two ranges do not overlap: a room still shown as 75 fails as Celsius, and one
  // left at 24 fails as Fahrenheit.
  for (const { unit, set, isWarm } of [
    { unit: '°C', set: '24.0°C', isWarm: (degrees: number) => degrees > 15 && degrees < 35 },
    { unit: '°F', set: '75°F', isWarm: (degrees: number) => degrees > 60 && degrees < 95 },
  ]) {
    await tap(page.locator('#footerNav .pullTab'))
    await tap('Settings')
    await tap(unit)
    await tap('Home')
    await page.locator('.reading').getByText(unit).waitFor()
    // Read once, without polling: as soon as one reading has the new unit, the set point and the
    // three rooms must have it too.
    expect(await setPoint(panel)).toBe(set)
    expect((await inside()).map(isWarm)).toEqual([true, true, true])
  }
})

test('a dead sensor is said to be one, where its room is and among the messages', async () => {
  const { page, simulator } = await open('hvac', 5)
  const { faults } = simulator.coach
  await page.getByText('Inside').waitFor()
  faults.fail('THERMOSTAT_AMBIENT_STATUS', 0)
  await page.getByText('Temp Sensor Error!').waitFor()
  await page.getByRole('button', { name: 'Messages: 1' }).waitFor({ state: 'attached' })
  faults.mend()
  await page.getByText('Inside').waitFor()
})

test('the schedule of a heated floor survives a reload', async () => {
  const { page, tap } = await open('floorHeat')
  await tap('Schedule')
  await tap('Edit Schedule')
  const step = (setting: string) => tap(page.getByLabel(`Day Schedule ${setting} +`))
  // A touch adds five minutes, so one on Begin gives 12:05 AM and two on End give 12:10 AM, while
  // the temperature goes up to 1.
  for (const setting of ['Temp.', 'Begin', 'End', 'End']) await step(setting)
  await tap(page.getByText('Disabled').first())
  await page.getByText('Enabled').waitFor()
  await page.getByText('12:10 AM').waitFor()

  await page.reload()
  // The panel comes back to the schedule by itself; just its editor has to be opened again.
  await page.locator('.activeBttn').getByText('Schedule').waitFor()
  await tap('Edit Schedule')
  for (const text of ['Temp. 1', 'Begin 12:05 AM', 'End 12:10 AM', 'Enabled']) await page.getByText(text).waitFor()
})

test('a held key steps a set point until the finger leaves it, and the thermostat has got every step', async () => {
  const panel = await open()
  const { page, press, tap } = panel
  await tap('Cool')
  // The finger stays down until five steps have been made, from 75 to 70. More may follow before
  // it lifts, so the final value is read below.
  await press(page.getByLabel('Front temperature -'), () => expect.poll(() => setPoint(panel)).toBe('70°F'))
  await tap('Low')
  await page.locator('.activeBttn').getByText('Low').waitFor()
  const shown = Number.parseInt(String(await setPoint(panel)), 10)
  // Allows for two steps beyond 70 at most; a key that went on stepping after the finger had left
  // would fall lower.
  expect(shown).toBeGreaterThan(67)
  await expect.poll(() => thermostat(panel, 'front')).toEqual(['cool', shown])
})

test('a held key speeds a time through the day, and lets it stay where the finger has left it', async () => {
  const { page, press, simulator, tap } = await open('floorHeat')
  // The begin of the schedule as the coach has stored it, in minutes since midnight.
  const minutes = () => simulator.coach.find(Variables).get(203)
  await tap('Edit Schedule')
  await press(page.getByLabel('Day Schedule Begin +'), () => expect.poll(minutes).toBeGreaterThan(2 * 60))
  await tap(page.getByText('Disabled').first())
  await page.getByText('Enabled').waitFor()
  const [hour, minute] = [Math.floor(minutes() / 60), String(minutes() % 60).padStart(2, '0')]
  // Writes the stored minutes as the panel does: 125 becomes "Begin 2:05 AM". The remainder 0
  // stands for 12, at midnight and at noon.
  await page.getByText(`Begin ${hour % 12 || 12}:${minute} ${hour < 12 ? 'AM' : 'PM'}`).waitFor()
})
