/*
 * Compares what the battery gets from the sun with what the chargers report, at noon and at
 * midnight, with a failed charger and with a silent one. The last test looks from the panel's side
 * and waits until its chargers have answered with battery type and serial number.
 */
import { expect, test } from 'vitest'
import { GoPowerController } from '../../classes/Power/GoPowerController'
import { aHeardCoach } from './aHeardCoach'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

test.each([
  ['goPowerSolar', '8A'],
  ['jaboniSolar', '8D'],
  ['fsiSolar', '8E'],
])('%s: chargers give what the sun gives; one that fails says so and gives nothing', (name, address) => {
  const { coach, heard } = aHeardCoach(name)
  const { batteries, day, faults } = coach
  day.speed = 0
  /** What the battery gets at an hour, and whether its chargers are well. */
  const at = (hour: number) => {
    // Old frames must go, or findLast could return one from an earlier hour; a silent charger then
    // gives undefined.
    heard.length = 0
    day.hour = hour
    coach.advance(6)
    const health = heard.findLast(frame => frame.startsWith('1FECA') && frame.slice(9, 11) === address)
    return [Math.round(batteries.sources.sun), health?.slice(6, 8)]
  }
  const [noon] = at(12)
  expect([at(0), at(12)]).toEqual([
    [0, '05'],
    [noon, '05'],
  ])
  faults.fail(address)
  const [failed, health] = at(12)
  expect([Number(failed) < Number(noon), health]).toEqual([true, '14'])
  faults.mend()
  faults.silence(address)
  // Silence stops only the reports: the battery gets as much as at the first noon.
  expect(at(12)).toEqual([noon, undefined])
})

test('a panel learns who its chargers are, and of what kind their batteries, by asking them', async () => {
  const { panel } = aSimulatedCoach({ coach: 'goPowerSolar' })
  const { powerSvc } = panel
  const chargers = () => powerSvc.solarChargers.filter(charger => charger instanceof GoPowerController)
  await eventually(() => expect(chargers().map(charger => charger.getBatteryType(2))).toEqual(['Lithium', 'Lithium']))
  await eventually(() =>
    expect(chargers().map(({ serialNumber }) => serialNumber)).toEqual(['21070300114', '21070300115']),
  )
})
