/*
 * Checks for several makes of battery that a fault is told on the bus only while it lasts, and
 * that a whole panel learns the charge and the current. The first test listens to the bare bus,
 * the second looks at the gauges of a connected panel.
 */
import { expect, test } from 'vitest'
import { aHeardCoach } from './aHeardCoach'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

test.each([
  ['quenzabar', 20, '00359 00 00 10 00'],
  ['relion', 3, '005FF 20 00 00 03 04 00'],
  ['renogy', 41, '1FECA 15 80 00 05 20'],
  ['xantrexBattery', 3, '1FE90 03 01 01 00 00'],
])('the battery of the coach %s tells its fault %i until it is mended', (name, fault, message) => {
  const { coach, heard } = aHeardCoach(name)
  const told = [0, fault, 0].map(fault => {
    coach.batteries.fault = fault
    // One second passes before the list is emptied, so that frames of the previous state are not
    // counted for the new one.
    coach.advance(1)
    heard.length = 0
    coach.advance(10)
    return heard.some(frame => frame.startsWith(message))
  })
  expect(told).toEqual([false, true, false])
})

test.each([
  'calmetra',
  'cerbo',
  'goPowerShunt',
  'lithionics',
  'quenzabar',
  'relion',
  'renogy',
  'volta',
  'xantrexBattery',
])('a panel in the coach %s knows how full the house battery is, and what flows out of it', async name => {
  const { coach, panel } = aSimulatedCoach({ coach: name })
  coach.day.speed = 0
  coach.shore(false)
  await eventually(() => {
    expect(panel.powerCtrl.houseGauge()).toMatchObject({ reading: 90, unit: '%' })
    // The panel shows current that leaves the battery as negative, the other way round than the
    // shunts on the bus.
    expect(panel.powerCtrl.houseCurrent()).toBeLessThan(-10)
  })
})
