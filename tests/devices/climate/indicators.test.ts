/*
 * Feeds load levels to a coach and reads which systems and fan speed its middle room shows as
 * running. `shownAfter` hangs the load under test on dimmer 5 and turns the indicators into one
 * short text for each level. A circuit finds its room through its name or through `room`,
 * `additionalRooms` and `system`.
 */
import { expect, test } from 'vitest'
import { aClimate } from './aClimate'

/** What is shown to run in the middle room after each level of its dimmer 5. */
function shownAfter(indicator: object, levels: number[], others: object = {}, burner = 'Furnace') {
  const { hvacSvc, receive } = aClimate(
    { aquahotBurner: { name: burner } },
    { circuits: { dcDim: { circuits: { 5: { type: 'hvacIndicator', ...indicator }, ...others } } } },
  )
  // Taken once and read after every message, so the service has to update these objects in place.
  const { AC, AH, HP, fan } = hvacSvc.climateZones.mid.indicators
  return levels.map(level => {
    receive('1FEDA', [5, 0xff, level, 0xfc])
    return [AC.status && 'AC', AH.status && 'AH', HP.status && 'HP', fan.speed].filter(Boolean).join(' ')
  })
}

// A lower-case `off` is the fan's initial value, which no load has touched; `Off` was told by a
// fan circuit. In the last row the condition picks 0, hence false, and the level of 200 changes
// nothing.
test.each([
  [{ refName: 'midAC' }, ['AC off', 'off']],
  [{ refName: 'midHPStatus' }, ['HP off', 'off']],
  [{ refName: 'midFanHigh' }, ['High', 'Off']],
  [{ refName: 'midFanSpeed', room: 'mid' }, ['On', 'Off']],
  [{ refName: 'compressor', room: 'rear', system: 'AC', additionalRooms: ['mid'] }, ['AC off', 'off']],
  [{ refName: 'sharedAC', room: ['rear', 'mid'] }, ['AC off', 'off']],
  [{ refName: 'midAC', condition: { conditional: '1 === 2::1::0', _key: 'state', 1: true, 0: false } }, ['off', 'off']],
])('the load %j tells what runs', (indicator, shown) => {
  expect(shownAfter(indicator, [200, 0])).toEqual(shown)
})

// The highest threshold that the level reaches decides: 120 is Med with thresholds 1, 100 and 150,
// and falls back to Low when `med` is absent.
test('one circuit may tell all speeds of a fan', () => {
  const levels = [0, 1, 120, 150]
  const speeds = { refName: 'midFanSpeed', room: 'mid', low: 1, med: 100, high: 150 }
  expect(shownAfter(speeds, levels)).toEqual(['Off', 'Low', 'Med', 'High'])
  expect(shownAfter({ ...speeds, med: undefined }, levels)).toEqual(['Off', 'Low', 'Low', 'High'])
})

test('only a furnace is told by loads; other hydronic heaters tell of themselves', () => {
  expect(shownAfter({ refName: 'midAH' }, [200])).toEqual(['AH off'])
  expect(shownAfter({ refName: 'midAH' }, [200], {}, 'Aqua Hot')).toEqual(['off'])
})

test('a room is cooled until both of its compressors rest', () => {
  const { hvacSvc, RootState, receive } = aClimate(
    {},
    {
      circuits: {
        dcDim: {
          circuits: {
            5: { refName: 'midAC', type: 'hvacIndicator', dualCompressors: 'midAC2' },
            6: { refName: 'midAC2' },
          },
        },
      },
    },
  )
  const { AC } = hvacSvc.climateZones.mid.indicators
  // Set directly, without a message for circuit 6. Each time a report of circuit 5 follows, and
  // its level of 0 ends the cooling only once the second compressor is off too.
  RootState.circuits.midAC2.state = true
  receive('1FEDA', [5, 0xff, 0, 0xfc])
  expect(AC.status).toBe(true)
  RootState.circuits.midAC2.state = false
  receive('1FEDA', [5, 0xff, 0, 0xfc])
  expect(AC.status).toBe(false)
})
