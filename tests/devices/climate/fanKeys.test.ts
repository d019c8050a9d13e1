/*
 * Presses the fan keys and the fan slider of a simulated coach and compares the frames that leave
 * it, or the speed that is shown. `thermostat` and `receive` play the part of the bus, while
 * `sent` collects what the controller answers. Because the mode last reported decides which keys
 * work, a status has to arrive before the touch wherever frames depend on it.
 */
import { expect, test, vi } from 'vitest'
import { aClimate } from './aClimate'

const [OFF, COOL, HEAT, AUTO] = [0, 1, 2, 3]

const heater = { heatPump: false, heatable: true, AHZone: '07' }

// Each frame is cut to instance, mode byte and speed, in the order high, low, auto: C8 is 200 and
// 64 is 100. While the zone cools, the low half of the mode byte is F instead of 4 or 0, so that a
// new speed leaves the cooling alone.
test.each<[string, object, number, (string | undefined)[]]>([
  ['rests', {}, OFF, ['01 D4 C8', '01 D4 64', '01 C0 00']],
  ['cools', {}, COOL, ['01 DF C8', '01 DF 64', '01 CF 00']],
  ['heats with its pump', {}, HEAT, []],
  ['chooses its mode by itself', {}, AUTO, []],
  ['has a thermostat for its heat pump', { HPZone: '06' }, OFF, ['06 D4 C8', '06 D4 64', '06 C0 00']],
  ['is dried', { refName: 'gree', dehumidStatus: true }, OFF, []],
  [
    'has commands of its own',
    { canMessages: { fanLow: ['can,0x19FEF900,5,5,5'] } },
    OFF,
    ['01 D4 C8', '05 05 05', '01 C0 00'],
  ],
])('the speeds of a zone that %s', (_, zone, mode, frames) => {
  const { hvacPaneCtrl, thermostat, sent } = aClimate({ mid: zone })
  thermostat(1, mode)
  // The count ties both halves together: a key that does not rest sends one frame, and touches on
  // the others, such as `med` in the first row, send none.
  expect(hvacPaneCtrl.fanKeys('mid').filter(({ rests }) => !rests)).toHaveLength(frames.length)
  for (const speed of ['high', 'med', 'low', 'auto'] as const) hvacPaneCtrl.setFan('mid', speed)
  expect(sent.map(frame => frame.slice(9, 17))).toEqual(frames)
})

test('without a thermostat, a touch shows at once, and then the circuits of the room tell its fan speed', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const circuits = { 1: { refName: 'midFanHigh', type: 'relay' }, 2: { refName: 'midFanLow', type: 'relay' } }
  const { hvacPaneCtrl, receive } = aClimate({ mid: { type: 'nonRvc' } }, { circuits: { dcLoad: { circuits } } })
  const lit = () => [
    ...hvacPaneCtrl.fanKeys('mid').flatMap(({ speed, isOn }) => (isOn ? speed : [])),
    ...hvacPaneCtrl.modeKeys('mid').flatMap(({ mode, isOn }) => (isOn ? mode : [])),
  ]
  hvacPaneCtrl.setFan('mid', 'high')
  // Circuit 2, the low speed, reports itself on right after the touch on high. The touch keeps the
  // display for now, but the report is remembered and shows after three seconds without being
  // repeated.
  receive('1FFBD', [2, 0xff, 200])
  expect(lit()).toEqual(['high'])
  vi.advanceTimersByTime(3000)
  expect(lit()).toEqual(['low'])
  receive('1FFBD', [2, 0xff, 0])
  expect(lit()).toEqual(['auto', 'off'])
})

test('the speed of a fan shows at once, and an older status leaves it', () => {
  const { hvacPaneCtrl, hvacSvc, thermostat } = aClimate()
  hvacPaneCtrl.setFan('mid', 'high')
  thermostat(1, OFF)
  expect(hvacSvc.climateZones.mid.statuses.fanSp).toBe('High')
  // In heat the pump needs the fan for itself, so the touch on low that follows must not change
  // the speed shown.
  thermostat(1, HEAT + 0x10, 200)
  hvacPaneCtrl.setFan('mid', 'low')
  expect(hvacSvc.climateZones.mid.statuses.fanSp).toBe('High')
})

// The frame goes to the thermostat in `AHZone` where there is one, otherwise to the zone's own.
test.each([
  [heater, '07'],
  [{ ...heater, AHZone: undefined }, '01'],
])('in a coach without heat pumps the hydronic heat runs the fan, if the zone has any', (zone, instance) => {
  const { hvacPaneCtrl, thermostat, sent } = aClimate({ mid: zone }, { heatPump: false })
  thermostat(1, OFF)
  hvacPaneCtrl.setFan('mid', 'high')
  expect(sent).toEqual([`19FEF900 ${instance} D4 C8 FF FF FF FF FF`])
})

test('the slider sends the speed of its own zone when the finger leaves it', () => {
  const slider = (zone: string) => ({
    hasSlider: true,
    canMessages: {
      fanSlider: { conditional: 'hvacSvc.showScheduleMode::::manual', manual: [`can,0x19FEF900,${zone}`] },
      changeFan: [`can,0x19FED900,${zone},{instance},{speed}`],
    },
  })
  const { hvacPaneCtrl, hvacSvc, sent } = aClimate({ mid: slider('1'), rear: slider('2') })
  const { front, mid, rear } = hvacSvc.climateZones
  hvacPaneCtrl.fanSlide(mid)
  Object.assign(mid, { fanValue: 5 })
  Object.assign(rear, { fanValue: 100 })
  // The speed is written in hex, so 5 becomes 05 and 100 becomes 64. `front` has no slider and
  // adds no frame.
  for (const zone of [mid, rear, front]) hvacPaneCtrl.sendFanValue(zone)
  expect(sent.map(frame => frame.slice(0, 17))).toEqual(['19FEF900 01 00 00', '19FED900 01 96 05', '19FED900 02 96 64'])
  expect(mid.statuses.fanSp).toBe('fanSlider')
})
