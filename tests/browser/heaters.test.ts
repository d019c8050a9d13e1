/*
 * Operates the pages of three heaters in a simulated coach and checks the result twice: by what
 * the page shows, and by what the simulated heater has taken over. The heaters hold their set
 * points in Celsius while the panel starts in Fahrenheit, so each of these tests sets a value,
 * changes the unit and sets another. The last test holds back a heater's status and moves the
 * page's clock on to see the warning come and go.
 */
import { expect, test } from 'vitest'
import { AquaGo } from '../../simulator/coach/AquaGo'
import { CombiHeater } from '../../simulator/coach/CombiHeater'
import { VarioHeat } from '../../simulator/coach/VarioHeat'
import { type CoachWithPanel, isQuiet, openPairedCoach } from './chromium'

const setPoint = ({ page }: CoachWithPanel) => page.locator('main .reading.big')

/**
 * Rounds to whole degrees as the page shows them: 41 °C is 105.8 and gives 106, and 20.5 °C is
 * 68.9 and gives 69.
 */
const fahrenheit = (celsius: number) => Math.round(celsius * 1.8 + 32)

/** Goes over to the other unit, and back to a screen of the footer. */
async function changeUnit({ page, tap }: CoachWithPanel, unit: '°C' | '°F', screen: string) {
  await tap(page.locator('#footerNav .pullTab'))
  await tap('Settings')
  await tap(unit)
  await tap(page.locator('#footerNav').getByText(screen))
}

test('the water heater gets its set point, whatever the unit', async () => {
  const panel = await openPairedCoach({}, { coach: 'aquaGo', pace: 5 })
  const { page, simulator, tap } = panel
  const heater = simulator.coach.find(AquaGo)
  const entry = (text: string) => page.getByRole('button', { name: `AquaGo ${text}` })
  await tap(entry('Eco 104°F'))
  await tap('COMFORT')
  // Two steps lead from 104 to 106 °F, which has to reach the heater as a whole 41 °C.
  for (let touches = 0; touches < 2; touches++) await tap(page.getByLabel('Set Point +'))
  await tap('SAVE')
  await entry('Comfort 106°F').waitFor()
  await expect.poll(() => [heater.mode, heater.setPoint]).toEqual([2, 41])
  // The set point alone is not enough: the simulated water has to warm up to it.
  await expect.poll(() => heater.water).toBe(41)

  await changeUnit(panel, '°C', 'Home')
  await tap(entry('Comfort 41°C'))
  await tap(page.getByLabel('Set Point -'))
  await tap('SAVE')
  // In Celsius one step is a whole degree, from 41 to 40.
  await expect.poll(() => heater.setPoint).toBe(40)
})

test('the air heater gets its set point, whatever the unit', async () => {
  const panel = await openPairedCoach({ customHomePage: 'hvac' }, { coach: 'varioHeat' })
  const { page, simulator, tap } = panel
  const heater = simulator.coach.find(VarioHeat)
  await tap(page.getByRole('button', { name: 'VarioHeat OFF' }))
  await page.getByText('Select a VarioHeat Energy').waitFor()
  await tap('GAS')
  await tap('ELECTRIC')
  await tap(page.getByLabel('Set Point +'))
  await tap('SAVE')
  await page.getByRole('button', { name: 'VarioHeat GAS + ELECTRIC 42°F' }).waitFor()
  // Compared in Fahrenheit, because 42 °F lies between 5.28 and 5.83 °C when rounded, so the
  // heater's own value is not a whole number.
  await expect.poll(() => [heater.mode, fahrenheit(heater.setPoint)]).toEqual([4, 42])

  await changeUnit(panel, '°C', 'Climate')
  await tap(page.getByRole('button', { name: 'VarioHeat GAS + ELECTRIC 6°C' }))
  await tap(page.getByLabel('Set Point +'))
  await tap('SAVE')
  // The page rounds the old value to 6 °C. The next step must give exactly 7, not the unrounded
  // value plus one.
  await expect.poll(() => heater.setPoint).toBe(7)
})

test('the combi heater gets its set point, whatever the unit', async () => {
  const panel = await openPairedCoach({ customHomePage: 'hvac' }, { coach: 'combiHeater' })
  const { page, simulator, tap } = panel
  const heater = simulator.coach.find(CombiHeater)
  await tap('Combi')
  await tap('Air Heater')
  await tap('Water Heater')
  await expect.poll(() => [heater.heatsAir, heater.waterSetPoint]).toEqual([true, 40])
  await setPoint(panel).getByText('68').waitFor()
  await tap(page.getByLabel('Set Point +'))
  await expect.poll(() => fahrenheit(heater.airSetPoint)).toBe(69)

  await changeUnit(panel, '°C', 'Climate')
  await tap('Combi')
  // 69 °F is about 20.56 °C and is shown to the half degree. One step adds half a degree and gives
  // 21.
  await setPoint(panel).getByText('20.5').waitFor()
  await tap(page.getByLabel('Set Point +'))
  await expect.poll(() => heater.airSetPoint).toBe(21)
})

test.each([
  ['aquaGo', AquaGo, 'WATERHEATER_STATUS'],
  ['varioHeat', VarioHeat, 'THERMOSTAT_STATUS_1'],
] as const)('the page %s says that its heater has fallen silent, until that speaks again', async (...heater) => {
  const [screen, kind, message] = heater
  // The name in the first column serves twice, as the coach to simulate and as the page to open.
  const { page, simulator } = await openPairedCoach({ customHomePage: screen }, { coach: screen })
  const { coach } = simulator
  await page.getByText('SAVE').waitFor()
  // From here on time can be moved, and the silence begins after the next status.
  await isQuiet(simulator)
  await page.clock.install()
  coach.find<AquaGo | VarioHeat>(kind).isBusy = true
  // A busy heater turns SAVE into BACK. Seeing it shows that a status still got through after the
  // clock was replaced.
  await page.getByText('BACK').waitFor()
  coach.faults.silence(message)
  await isQuiet(simulator)
  // The page's timers pass 90 seconds at once, so the test does not have to wait for them.
  await page.clock.fastForward(90_000)
  await page.getByText(/No communication from the \w+ detected./).waitFor()
  // Changed while the heater is still silent, so SAVE can only come back with a status that
  // arrives after `mend`.
  coach.find<AquaGo | VarioHeat>(kind).isBusy = false
  coach.faults.mend()
  await page.getByText('SAVE').waitFor()
})
