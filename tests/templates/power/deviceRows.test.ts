/*
 * Checks that the battery system, the battery regulator and the chassis bridge in dcPower each
 * yield a page, in that order, and that multiBattery leaves none of them.
 */
import { expect, test } from 'vitest'
import { devicePages } from '../../../templates/power/deviceRows'
import { aCoach } from '../../coach'

test.each([
  [false, ['renogyStatus', 'razaRegulatorStatus', 'chassisBridge']],
  [true, []],
])('only devices that are read have a page: with several batteries (%s) they are %j', (multiBattery, screens) => {
  const dcPower = { batterySystem: 'renogy', batteryRegulator: 'raza', chassis: { chassisBridge: { type: 'midCity' } } }
  const coach = aCoach({ power: { multiBattery, dcPower } })
  expect(devicePages(coach).map(({ screen }) => screen)).toEqual(screens)
})
