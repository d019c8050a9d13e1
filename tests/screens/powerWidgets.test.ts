/*
 * Checks what the home screen shows of the power system, and which solar charger its widget
 * follows. Coaches are built from partial configurations, and the controllers are asked directly.
 */
import { expect, test } from 'vitest'
import { aCoach, type ConfigPart } from '../coach'

const noBatteries = { house: { hide: true }, chassis: { hide: true } }
const bothPages = { acSettings: true, dcSettings: true }

// A generator alone is enough only while it has no page of its own. Hiding just the house battery
// leaves the chassis one, so the first row still shows the power.
test.each<[string, ConfigPart, boolean]>([
  ['a battery', { power: { dcPower: { house: { hide: true } } } }, true],
  ['nothing', { power: { dcPower: noBatteries } }, false],
  ['a generator', { power: { dcPower: noBatteries }, generator: true }, true],
  [
    'a generator that has a page',
    { power: { dcPower: noBatteries }, generator: true, views: { acSettings: true } },
    false,
  ],
  ['pages to lead to', { power: { dcPower: noBatteries }, views: bothPages }, true],
  ['a Victron Cerbo', { power: { dcPower: noBatteries, cerbo: { devices: { bms: {} } } } }, true],
])('the home screen of a coach with %s shows the power: %j', (_, document, isShown) => {
  expect(aCoach(document).HomeCtrl.showPowerOnHome()).toBe(isShown)
})

test('a charger that was chosen stays on view, but the page for any make begins with the first', () => {
  const { HomeCtrl, RootState, powerCtrl, powerSvc } = aCoach({
    power: { dcPower: { solar: { chargers: ['', 'goPower', 'goPower'] } } },
  })
  HomeCtrl.setSolarObj(powerSvc.solarChargers[2])
  // Opening goSolarCharger puts this selection back to 1 but keeps the chosen charger. Opening
  // solarCharger changes the charger too.
  powerCtrl.selectedBatteryInstance = 2
  RootState.changeScreen('goSolarCharger')
  expect([HomeCtrl.updateSolarWidget('getDisplayName'), powerCtrl.selectedBatteryInstance]).toEqual(['Charger 2', 1])
  RootState.changeScreen('solarCharger')
  expect(HomeCtrl.updateSolarWidget('getDisplayName')).toBe('Charger 1')
})
