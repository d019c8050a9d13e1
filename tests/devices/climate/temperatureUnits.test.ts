/*
 * Checks that a change between Fahrenheit and Celsius reaches set points, measured temperatures,
 * presets and the stored unit together. Bus reports first fill the zones, then changeTempUnits
 * flips the unit and a second call flips it back. Set points must survive the round trip exactly,
 * while a preset may come back slightly changed.
 */
import { expect, test } from 'vitest'
import { aClimate, onBus } from './aClimate'

const COOL = 1

/**
 * The order is front, mid, rear, then the cooling and heating values of mid, then floor heat; the
 * expected lists below depend on it.
 */
function everySetPoint({ hvacSvc }: ReturnType<typeof aClimate>) {
  const { front, mid, rear } = hvacSvc.climateZones
  return [
    ...[front, mid, rear].map(({ statuses }) => statuses.tempSetPoint),
    ...[mid.statuses.coolTempSetPoint, mid.statuses.heatTempSetPoint],
    hvacSvc.Hvac.floorHeat?.zones.front.temp,
  ]
}

test('a change of units converts every set point once, and back again leaves each as it was', () => {
  const floorHeat = { zones: { front: { zone: '04', type: 'floorHeatAdvanced' } } }
  // The front shows what the rear is set to, and the mid room has two sensors.
  const coach = aClimate({
    front: { mirrorTempZone: 'rear' },
    mid: { stopTempMax: 80 },
    rear: { thermostatCircuit: '01' },
    floorHeat,
  })
  const { hvacSvc, thermostat, platform } = coach
  thermostat(2, COOL, 0, 70, 60)
  thermostat(0, COOL, 0, 72, 60)
  thermostat(1, COOL, 0, 73, 65)
  thermostat(4, COOL, 0, undefined, 81)
  const fahrenheit = everySetPoint(coach)
  expect(fahrenheit).toEqual([70, 73, 70, 73, 65, 81])
  hvacSvc.changeTempUnits()
  // Celsius values go down to a half degree: 73 °F is 22.78 °C and gives 22.5.
  expect(everySetPoint(coach)).toEqual(['21.0', '22.5', '21.0', '22.5', '18.0', '27.0'])
  expect(hvacSvc.climateZones.mid.stopTempMax).toBe(80)
  expect(platform.storage.get('tempUnits')).toBe('Celsius')
  hvacSvc.changeTempUnits()
  expect(everySetPoint(coach)).toEqual(fahrenheit)
})

test('measured temperatures and presets follow, by their whole degrees', () => {
  const { hvacSvc, favoritesSvc, receive } = aClimate()
  const { front, mid } = hvacSvc.climateZones
  const { fav1 } = favoritesSvc.favorites.hvac
  receive('1FF9C', [1, ...onBus(72)])
  receive('1FF9C', [0, 0xff, 0xff])
  hvacSvc.changeTempUnits()
  expect([mid.temp, hvacSvc.zoneTemp[1], front.temp]).toEqual([22.2, 22.2, '--'])
  expect([fav1.mainSetPoint, fav1.secondarySetPoint]).toEqual([22.7, 21.1])
  expect(favoritesSvc.updateFavoritesMessage).toBe('Hvac favorites updated')
  hvacSvc.changeTempUnits()
  // On the way back 22.7 counts as 22, and 22 × 1.8 + 32 is 71.6.
  expect(fav1.mainSetPoint).toBe(71.6)
})
