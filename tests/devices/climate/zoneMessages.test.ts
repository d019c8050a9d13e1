/*
 * Covers two kinds of zone message: the generator lockout notice in the message center, which
 * comes and goes with the generator status, and the warnings shown in a room. A room's warning is
 * cleared by a false condition for the same room and the same text.
 */
import { expect, test } from 'vitest'
import { aClimate } from './aClimate'

const COOL = 1
const [STOPPED, RUNS] = [0, 3]

test('the owner is told which room the generator does not feed, for as long as it runs', () => {
  const { messageCenterSvc, receive, thermostat } = aClimate({
    mid: { genOvrdeZone: 1, display: 'Galley' },
    rear: { genOvrdeZone: 2, genOvrdeCondition: { conditional: '1 === 2::yes::no', yes: true, no: false } },
  })
  const messagesAfter = (generator: number) => {
    receive('1FFDC', [generator])
    return messageCenterSvc.shown.map(({ notification }) => notification.message)
  }
  // mid has no condition and is locked; for rear 1 === 2 fails and picks no, which is false, so it
  // is not named.
  thermostat(1, COOL, 0, 72)
  expect(messagesAfter(RUNS)).toEqual(['Galley Zone is Locked By Generator.'])
  expect(messagesAfter(STOPPED)).toEqual([])
})

test('a message for a room goes only when its own condition has gone', () => {
  const { hvacSvc } = aClimate()
  const { mid, rear } = hvacSvc.climateZones
  const shown = () => [mid.hvacWarningMessage, rear.hvacWarningMessage]
  hvacSvc.processHvacWarnings('mid', 'Windows are open', 'true')
  // Another text turning false must leave the window warning in place.
  hvacSvc.processHvacWarnings('mid', 'Filter is full', 'false')
  hvacSvc.processHvacWarnings('rear', 'Windows are open', 'false')
  // This one is for the message center only.
  hvacSvc.processHvacWarnings('mid', undefined, 'true')
  expect(shown()).toEqual(['Windows are open', ''])
  hvacSvc.processHvacWarnings('mid', 'Windows are open', 'false')
  expect(shown()).toEqual(['', ''])
})
