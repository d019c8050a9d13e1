/*
 * Touches + and - for set points and checks the value shown against the steps sent. A frame
 * carries only a step, never the target temperature, so the display counts along by itself and
 * later has to be reconciled with what the thermostat reports. For that, reports are fed in
 * various orders and the faked clock is moved past the hold.
 */
import { expect, test, vi } from 'vitest'
import { aClimate } from './aClimate'

const [COOL, AUTO] = [1, 3]
const steps = [73, 74, 75, 76, 77, 78, 79, 80, 81, 82]

// Whatever the order, 82 stays. Once the target itself has been reported, older values that come
// later, such as the 79 behind it, are dropped for good and do not return after the hold.
test.each([
  ['in order', steps],
  ['in reverse', steps.toReversed()],
  ['after an old one', [72, ...steps]],
  ['before a late one', [...steps, 79]],
  ['only the last', [82]],
  ['none', []],
])('ten quick touches show their value at once and keep it, whatever is reported: %s', (_, reported) => {
  const { hvacSvc, thermostat, sent } = aClimate()
  const shown = () => hvacSvc.climateZones.mid.statuses.tempSetPoint
  thermostat(1, COOL, 0, 72)
  for (const value of steps) {
    hvacSvc.setPointUp('mid')
    expect(shown()).toBe(value)
  }
  for (const value of reported) {
    thermostat(1, COOL, 0, value)
    expect(shown()).toBe(82)
  }
  vi.advanceTimersByTime(10_000)
  expect(shown()).toBe(82)
  expect(sent).toEqual(steps.map(() => '19FEF900 01 FF FF FF FF FA FF FF'))
  thermostat(1, COOL, 0, 70)
  expect(shown()).toBe(70)
})

test('a thermostat that ends at its own limit, or has lost a step, is believed a moment after the last touch', () => {
  const { hvacSvc, thermostat } = aClimate()
  thermostat(1, COOL, 0, 72)
  for (const _ of steps) hvacSvc.setPointUp('mid')
  // Here the target of 82 is never reported, so after the hold the last value heard, 75, replaces
  // it.
  for (const value of [73, 74, 75]) thermostat(1, COOL, 0, value)
  vi.advanceTimersByTime(10_000)
  expect(hvacSvc.climateZones.mid.statuses.tempSetPoint).toBe(75)
})

// FA is a step up, and its place tells which set point moves: sixth byte for cooling, fourth for
// heating. Without a known set point, or at the limit, nothing is sent.
test.each<[string, object, number | undefined, string[]]>([
  ['is unknown', {}, undefined, []],
  ['is at its limit', { stopTempMax: 72 }, 72, []],
  ['has a second thermostat', { altZone: '09' }, 72, ['01 FF FF FF FF FA FF FF', '09 FF FF FF FF FA FF FF']],
  ['only heats', { coolable: false }, 72, ['01 FF FF FA FF FF FF FF']],
  ['has commands', { canMessages: { setPointUp: ['can,0x19FEF900,7'] } }, 72, ['07 00 00 00 00 00 00 00']],
])('a touch on the + of a zone that %s', (_, zone, setPoint, frames) => {
  const { hvacSvc, thermostat, sent } = aClimate({ mid: zone })
  thermostat(1, COOL, 0, setPoint, setPoint)
  hvacSvc.setPointUp('mid')
  expect(sent).toEqual(frames.map(frame => `19FEF900 ${frame}`))
})

test('rooms that step each other are stepped once by every touch', () => {
  // Each room names the other as its second. Every touch must still reach both just once, so two
  // touches take 72 to 70 and 70 to 68.
  const { hvacSvc, thermostat, sent } = aClimate({
    mid: { secondSetPoint: 'rear', secondSetPointCondition: '1 === 1' },
    rear: { secondSetPoint: 'mid', secondSetPointCondition: '1 === 1' },
  })
  thermostat(1, COOL, 0, 72)
  thermostat(2, COOL, 0, 70)
  hvacSvc.setPointDown('mid')
  hvacSvc.setPointDown('mid')
  const [rear, mid] = ['19FEF900 02 FF FF FF FF F9 FF FF', '19FEF900 01 FF FF FF FF F9 FF FF']
  expect(sent).toEqual([rear, mid, rear, mid])
  expect([hvacSvc.climateZones.mid, hvacSvc.climateZones.rear].map(({ statuses }) => statuses.tempSetPoint)).toEqual([
    70, 68,
  ])
})

test('in Celsius a set point moves by half a degree, and its limits stay in Fahrenheit', () => {
  const { hvacSvc, thermostat, sent } = aClimate({ mid: { stopTempMax: 80 } }, {}, { tempUnits: 'Celsius' })
  thermostat(1, COOL, 0, 79)
  const shown = [0, 1, 2].map(() => {
    hvacSvc.setPointUp('mid')
    return hvacSvc.climateZones.mid.statuses.tempSetPoint
  })
  // The limit of 80 °F is about 26.7 °C. 26.5 is still below it, so another half degree follows;
  // 27.0 is 80.6 °F, and the third touch changes nothing.
  expect(shown).toEqual(['26.5', '27.0', '27.0'])
  expect(sent[0]).toBe('19FEF900 01 FF FF FF FF FC FF FF')
})

test('where heating and cooling have a set point each, a touch moves one of them', () => {
  const { hvacSvc, thermostat, sent } = aClimate({ mid: { heatable: true } }, { hvacSettings: { setPoints: 'two' } })
  thermostat(1, AUTO, 0, 76, 68)
  hvacSvc.setPointUp('mid', 'heat')
  const shown = { heatTempSetPoint: 69, coolTempSetPoint: 76, tempSetPoint: 76 }
  expect(hvacSvc.climateZones.mid.statuses).toMatchObject(shown)
  // This status still has the old 68 for heating and must not undo the 69 just shown.
  // `tempSetPoint` stays with the cooling value throughout.
  thermostat(1, AUTO, 0, 76, 68)
  expect(hvacSvc.climateZones.mid.statuses).toMatchObject(shown)
  expect(sent).toEqual(['19FEF900 01 FF FF FA FF FF FF FF'])
})
