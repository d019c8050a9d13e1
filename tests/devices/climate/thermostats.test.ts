/*
 * Feeds thermostat statuses into a simulated coach and checks what the climate zones make of them:
 * mode, fan and set points, and the effects on vent fans, gateway units, generator lockout and
 * block heater. A report finds its room by instance number, here 0 for front, 1 for mid, 2 and 3
 * for rear. Many tests depend on the order of the reports, because a later one may leave earlier
 * values standing.
 */
import { expect, test, vi } from 'vitest'
import { aClimate, onBus } from './aClimate'

/**
 * The fan flag is added to the mode in the same byte, so COOL + MANUAL_FAN is 0x11.
 */
const [OFF, COOL, HEAT, AUTO, MANUAL_FAN] = [0, 1, 2, 3, 0x10]

// The front room has one thermostat for itself and its hydronic heat, and no heat pump; the rear room has one for each.
test.each<[string, string, [instance: number, operation: number, fanSpeed?: number][], object, object | undefined]>([
  [
    'cools',
    'front',
    [[0, COOL + MANUAL_FAN, 200]],
    { coolStatus: true, fanSp: 'High', fanMode: 'manual' },
    { zone: 'cool' },
  ],
  ['heats with its only heater', 'front', [[0, HEAT]], { aquaHotStatus: true }, { zone: 'aquaHot', AHZone: 'aquaHot' }],
  ['hears of a heat pump that it lacks', 'front', [[6, HEAT]], { heatPumpStatus: true, tempSetPoint: '--' }, undefined],
  [
    'has a heater of its own',
    'rear',
    [
      [2, COOL],
      [3, HEAT],
    ],
    { coolStatus: true, aquaHotStatus: true },
    { zone: 'cool', AHZone: 'aquaHot' },
  ],
  ['heats by its pump', 'mid', [[1, HEAT]], { heatPumpStatus: true }, { zone: 'heatPump' }],
  ['does as it sees fit', 'mid', [[1, AUTO]], { auto: true, coolStatus: false, fanSp: 'Auto' }, { zone: 'auto' }],
  ['only blows', 'mid', [[1, 4 + MANUAL_FAN, 100]], { coolStatus: false, fanSp: 'Low' }, { zone: 'off' }],
  ['dries', 'mid', [[1, 9]], { coolStatus: true }, { zone: 'off' }],
  [
    'has nothing to report',
    'mid',
    [
      [1, COOL],
      [1, 0xff, 0xff],
    ],
    { coolStatus: true, auto: false },
    { zone: 'cool' },
  ],
])('a zone that %s', (_, room, reports, statuses, opMode) => {
  const { hvacSvc, thermostat } = aClimate()
  // The reports of a row run in order on one coach; in the last row the second one, with 0xff for
  // mode and fan, must leave the cooling set by the first.
  for (const report of reports) thermostat(...report)
  expect(hvacSvc.climateZones[room].statuses).toMatchObject(statuses)
  if (opMode) expect(hvacSvc.climateZones[room].opMode).toMatchObject(opMode)
  else expect(hvacSvc.climateZones[room].opMode).toBeUndefined()
})

// Speeds count in half percents, so 200 is full speed. 150 is Med where the zone has that speed
// and Low otherwise, 199 is Low even then, and 200 falls to Low where high is false.
test.each([
  [{}, 0, 'Low'],
  [{}, 150, 'Low'],
  [{ med: true }, 150, 'Med'],
  [{ med: true }, 199, 'Low'],
  [{ high: false }, 200, 'Low'],
  [{}, 200, 'High'],
])('with the fan speeds %j, %i half percents are %s', (speeds, speed, name) => {
  const { hvacSvc, thermostat } = aClimate({ mid: { compressorFanSpeeds: speeds } })
  thermostat(1, COOL + MANUAL_FAN, 100)
  thermostat(1, COOL + MANUAL_FAN, speed)
  expect(hvacSvc.climateZones.mid.statuses.fanSp).toBe(name)
})

test.each([0xff, 0xfb])('a set point that a status leaves out, or has an error in place of, stays as it was', low => {
  const { hvacSvc, receive, thermostat } = aClimate()
  thermostat(1, COOL, 0, 72, 66)
  // The heating set point comes first and moves from 66 to 67. The cooling one after it has 0xff
  // as its high byte and is unreadable, so 72 stays.
  receive('1FFE2', [1, COOL, 0, ...onBus(67), low, 0xff])
  expect(hvacSvc.climateZones.mid.statuses).toMatchObject({ tempSetPoint: 72, heatTempSetPoint: 67 })
})

test('another thermostat may tell the shown set point, and the own one those for heating and cooling', () => {
  const { hvacSvc, thermostat } = aClimate({ mid: { setTempZone: '09', altZone: '09' } })
  const read = () => {
    const { tempSetPoint, coolTempSetPoint, heatTempSetPoint } = hvacSvc.climateZones.mid.statuses
    return [tempSetPoint, coolTempSetPoint, heatTempSetPoint]
  }
  thermostat(1, COOL, 0, 72, 66)
  thermostat(9, COOL, 0, 75, 60)
  // 75 comes from instance 9, while 72 and 66 are still those of instance 1, the zone's own.
  expect(read()).toEqual([75, 72, 66])
  // A step shows at once, and stays until both have reported it.
  hvacSvc.setPointUp('mid')
  thermostat(1, COOL, 0, 73, 66)
  thermostat(9, COOL, 0, 76, 60)
  vi.advanceTimersByTime(3000)
  expect(read()).toEqual([76, 73, 66])
})

test('a status without a mode tells its set points all the same', () => {
  const { hvacSvc, thermostat } = aClimate()
  thermostat(1, COOL, 0, 72, 66)
  // 0xff for mode and fan means no data, so cooling stays on while the set points move to 74 and
  // 67.
  thermostat(1, 0xff, 0xff, 74, 67)
  const setPoints = { tempSetPoint: 74, heatTempSetPoint: 67 }
  expect(hvacSvc.climateZones.mid.statuses).toMatchObject({ ...setPoints, coolStatus: true })
})

test('of two thermostats the one counts that a condition chooses', () => {
  const { hvacSvc, RootState, thermostat } = aClimate({
    mid: { altZone: '09', altZoneCondtion: '$rootScope.blockHeater' },
  })
  const shown = () => hvacSvc.climateZones.mid.statuses.tempSetPoint
  RootState.blockHeater = false
  thermostat(1, COOL, 0, 72)
  // In both halves the thermostat that must not count reports last, so its value would show if it
  // were taken: 60 here, 72 once the condition is true.
  thermostat(9, COOL, 0, 60)
  expect(shown()).toBe(72)
  RootState.blockHeater = true
  thermostat(9, COOL, 0, 60)
  thermostat(1, COOL, 0, 72)
  expect(shown()).toBe(60)
})

test('after a touch, only the next status of the touched room tells nothing but the fan', () => {
  const { hvacSvc, thermostat } = aClimate()
  const { mid, rear } = hvacSvc.climateZones
  mid.delayStatus = true
  thermostat(2, COOL)
  // This status uses up the delay, which the one for the rear room did not: its fan speed is read,
  // its mode COOL passed over.
  thermostat(1, COOL + MANUAL_FAN, 200)
  expect(rear.statuses.coolStatus).toBe(true)
  expect(mid.statuses).toMatchObject({ coolStatus: false, fanSp: 'High' })
  thermostat(1, COOL)
  expect(mid.statuses.coolStatus).toBe(true)
})

test('a vent fan cannot run by itself while a room that lists it heats or cools', () => {
  const fan = (refName: string) => ({
    refName,
    type: 'fan',
    fanModes: { currentMode: 'auto', auto: { disableCondition: 'hvac' } },
  })
  const { ventFanSvc, thermostat } = aClimate(
    { mid: { disable: { fans: ['galley', 'bath'] } }, rear: { disable: { fans: ['galley'] } } },
    { circuits: { dcLoad: { circuits: { 1: fan('galley'), 2: fan('bath') } } } },
  )
  const disabled = () =>
    ['galley', 'bath'].map(name => (ventFanSvc.fans[name].fanModes as { auto: { disabled?: boolean } }).auto.disabled)
  thermostat(1, COOL)
  thermostat(2, COOL)
  expect(disabled()).toEqual([true, true])
  // Both rooms list the galley fan, so it stays disabled while rear cools; the bath fan, listed by
  // mid alone, is free at once.
  thermostat(1, OFF)
  expect(disabled()).toEqual([true, false])
  thermostat(2, OFF)
  expect(disabled()).toEqual([false, false])
})

test('behind a gateway a unit runs by what the zone needs, unless it is shed', () => {
  const { hvacSvc, RootState, thermostat, receive } = aClimate({ dometicIndicatorZones: { 1: 'mid' } })
  const { mid } = hvacSvc.climateZones
  const running = () => [mid.indicators.AC.status, mid.indicators.HP.status]
  thermostat(1, AUTO, 0, 72)
  // These bytes make 30.75 °C, about 87 °F, well above the set point of 72, so the zone needs
  // cooling.
  receive('1FF9C', [1, 0xe8 + 16, 0x25])
  thermostat(1, AUTO, 0, 72)
  expect(running()).toEqual([true, false])
  RootState.circuits.midAC = { refName: 'midAC', shed: true }
  thermostat(1, AUTO, 0, 72)
  expect(running()).toEqual([false, false])
})

test('the generator leaves out the zone that the coach names, and of several conditions the last that holds', () => {
  // 1 === 1 holds and picks the key yes, so mid and rear both qualify and Rear, the later one, is
  // taken.
  const lockable = { genOvrdeZone: 2, genOvrdeCondition: { conditional: '1 === 1::yes::no', yes: true } }
  const { hvacSvc, thermostat } = aClimate({ front: { genOvrdeZone: 1 }, mid: lockable, rear: lockable })
  thermostat(2, COOL)
  thermostat(2, COOL)
  expect(hvacSvc.activeDisabled).toBe('Rear')
  // A zone named by number goes before the conditions, which still hold for mid and rear; 1 is the
  // genOvrdeZone of front.
  hvacSvc.namedOnGen = 1
  thermostat(2, COOL)
  expect(hvacSvc.activeDisabled).toBe('Front')
})

test('the block heater is free again after a second in which no unit spoke', () => {
  const { RootState, thermostat } = aClimate()
  RootState.circuits.blockHeaterStatus = { refName: 'blockHeaterStatus', disabled: true }
  thermostat(1, COOL)
  expect(RootState.circuits.blockHeaterStatus.disabled).toBe(false)
  RootState.circuits.blockHeaterStatus.disabled = true
  // Less than a second has passed since the last status, so the block heater stays disabled; after
  // 1001 ms of silence the next one frees it.
  thermostat(2, COOL)
  expect(RootState.circuits.blockHeaterStatus.disabled).toBe(true)
  vi.advanceTimersByTime(1001)
  thermostat(1, COOL)
  expect(RootState.circuits.blockHeaterStatus.disabled).toBe(false)
})
