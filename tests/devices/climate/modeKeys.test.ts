/*
 * Touches the mode keys of a room and checks which ones light up and which frames leave the coach.
 * A touch shows at once and holds for a while against statuses that may be older than it; after
 * that, the last status reported wins. `litIn` asks the controller anew at every call, so it gives
 * the state of that moment. Several tests therefore interleave touches, statuses and jumps of the
 * faked clock, and the order of these steps is the very thing under test.
 */
import { expect, test, vi } from 'vitest'
import { aClimate, type ClimateCoach } from './aClimate'

const [OFF, COOL, HEAT] = [0, 1, 2]

const keysOf = ({ hvacPaneCtrl }: ClimateCoach, room: string) => hvacPaneCtrl.modeKeys(room)
/**
 * Gives a list because nothing forces exactly one key to be lit: a zone may show none.
 */
const litIn = (coach: ClimateCoach, room: string) => keysOf(coach, room).flatMap(({ mode, isOn }) => (isOn ? mode : []))

test('a zone has a key for whatever it can do', () => {
  // `rear` loses its heat, auto and off keys through its settings and gains two others, of which
  // one takes its label from `customButton`.
  const coach = aClimate({
    rear: { customButton: { name: 'Turbo' }, trumaNight: true, heatable: false, autoOrOff: false, hideAuto: true },
  })
  expect(['front', 'mid', 'rear'].map(room => keysOf(coach, room).map(({ name }) => name))).toEqual([
    ['Cool', 'Aqua Hot', 'Auto', 'Off'],
    ['Cool', 'Heat Pump', 'Off'],
    ['Cool', 'Turbo', 'Night'],
  ])
})

test('a mode goes on and off with its key, which shows it at once', () => {
  const coach = aClimate()
  coach.thermostat(1, OFF)
  expect(litIn(coach, 'mid')).toEqual(['off'])
  coach.hvacPaneCtrl.pressMode('mid', 'cool')
  expect(litIn(coach, 'mid')).toEqual(['cool'])
  coach.thermostat(1, COOL)
  coach.hvacPaneCtrl.pressMode('mid', 'cool')
  expect(litIn(coach, 'mid')).toEqual(['off'])
  coach.thermostat(1, COOL)
  coach.hvacPaneCtrl.pressMode('mid', 'off')
  expect(litIn(coach, 'mid')).toEqual(['off'])
  // The second touch on cool sends F0, which ends the mode and leaves the fan alone. The off key
  // sends C0, whose upper half also returns the fan to automatic.
  expect(coach.sent).toEqual([
    '19FEF900 01 F1 FF FF FF FF FF FF',
    '19FEF900 01 F0 FF FF FF FF FF FF',
    '19FEF900 01 C0 FF FF FF FF FF FF',
  ])
})

test('a key that is touched quickly switches to and fro, whatever its thermostat still says', () => {
  const coach = aClimate()
  // The second OFF fits the second touch only by chance; the touches alone decide, which gives on,
  // off, on. Had the first OFF been believed, the second touch would have sent F1 again.
  const shown = [OFF, OFF, COOL].map(older => {
    coach.hvacPaneCtrl.pressMode('mid', 'cool')
    coach.thermostat(1, older)
    return litIn(coach, 'mid')
  })
  expect(shown).toEqual([['cool'], ['off'], ['cool']])
  expect(coach.sent.map(frame => frame.slice(9, 14))).toEqual(['01 F1', '01 F0', '01 F1'])
  // Another mode came of it.
  coach.thermostat(1, HEAT)
  vi.advanceTimersByTime(3000)
  expect(litIn(coach, 'mid')).toEqual(['heatPump'])
})

test('the key that switches a zone off gives up the speed of its fan, whatever its thermostat still says', () => {
  const coach = aClimate()
  // Mode off with 0x10 added and a speed of 200 is a zone at rest whose fan was set by hand. The
  // same status comes again after the touch and must not bring the manual fan back.
  const manualFan = () => coach.thermostat(1, OFF + 0x10, 200)
  manualFan()
  coach.hvacPaneCtrl.pressMode('mid', 'off')
  manualFan()
  expect(litIn(coach, 'mid')).toEqual(['off'])
})

test('a mode ends as another one begins, so that the next touch on its key begins it again', () => {
  const coach = aClimate()
  coach.thermostat(1, COOL)
  // The last cool has to light up again. If off had not ended the earlier cool, this touch would
  // count as the second one and switch it off.
  const lit = (['heatPump', 'cool', 'off', 'cool'] as const).map(mode => {
    coach.hvacPaneCtrl.pressMode('mid', mode)
    return litIn(coach, 'mid')
  })
  expect(lit).toEqual([['heatPump'], ['cool'], ['off'], ['cool']])
})

test('where a coach chooses between two heats, a status from before the touch changes nothing but the fan', () => {
  const coach = aClimate({ mid: { hpToggle: 'heatPump' } })
  coach.thermostat(1, COOL)
  coach.hvacPaneCtrl.pressMode('mid', 'heatPump')
  // Repeats the mode from before the touch, so the heat pump stays lit. The OFF further down is
  // news, but it too has to wait for the hold to end.
  coach.thermostat(1, COOL)
  expect(litIn(coach, 'mid')).toEqual(['heatPump'])
  coach.thermostat(1, OFF)
  vi.advanceTimersByTime(3000)
  expect(litIn(coach, 'mid')).toEqual(['off'])
})

test('behind one thermostat for two heats the key is lit of the one that the coach has chosen', () => {
  // Both heats share thermostat 01, so its HEAT status cannot tell them apart. Circuit 210 does: 1
  // stands for the heat pump and 2 for the hydronic heat.
  const heats = { HPZone: '01', AHZone: '01', heatable: true, aquaHot: true }
  const chosen = { refName: 'midHeat', type: 'hvacHpToggle', room: 'mid' }
  const coach = aClimate({ mid: heats }, { circuits: { agsStatus: { circuits: { 210: chosen } } } })
  const lit = [1, 2].map(heat => {
    coach.receive('15FCE', [210, 0, heat, 0, 0, 0, 0, 0])
    coach.thermostat(1, HEAT)
    return litIn(coach, 'mid')
  })
  expect(lit).toEqual([['heatPump'], ['aquaHot']])
})

test('commands may depend on the state of the coach', () => {
  // The condition names the key for true first and the one for false second. With the ignition off
  // `fast` sends 02, and once it is on `slow` sends 01.
  const cool = {
    conditional: '$rootScope.ignitionSwitchStatus::slow::fast',
    slow: ['can,0x19FEF900,1'],
    fast: ['can,0x19FEF900,2'],
  }
  const heatPump = { on: { ...cool }, off: ['can,0x19FEF900,3'] }
  const { hvacPaneCtrl, RootState, sent } = aClimate({ mid: { canMessages: { cool, heatPump } } })
  hvacPaneCtrl.pressMode('mid', 'cool')
  RootState.ignitionSwitchStatus = true
  hvacPaneCtrl.pressMode('mid', 'cool')
  // Unlike `cool`, which has one list and sends it at each touch, this command has an on and an
  // off side, so two touches send 01 and then 03.
  for (const _ of ['on', 'off']) hvacPaneCtrl.pressMode('mid', 'heatPump')
  expect(sent.map(frame => frame.slice(0, 11))).toEqual(['19FEF900 02', '19FEF900 01', '19FEF900 01', '19FEF900 03'])
})

test('a zone that the generator does not feed has keys that do nothing, until the generator stops', () => {
  const coach = aClimate({ mid: { genOvrdeZone: 1, disabledOpModes: ['cool'], display: 'Galley' } })
  const press = () => {
    coach.sent.length = 0
    // Touches every key once, including those that rest. Of Cool, Heat Pump and Off, two send a
    // frame while the generator runs and all three do afterwards.
    for (const { mode } of keysOf(coach, 'mid')) coach.hvacPaneCtrl.pressMode('mid', mode)
    return [coach.sent.length, keysOf(coach, 'mid').flatMap(({ mode, rests }) => (rests ? mode : []))]
  }
  coach.receive('1FFDC', [3])
  coach.thermostat(1, OFF)
  expect(press()).toEqual([2, ['cool']])
  coach.receive('1FFDC', [0])
  expect(press()).toEqual([3, []])
})

test('zones that share a custom mode show it together', () => {
  const custom = { on: ['can,0x19FEF900,9,2'], off: ['can,0x19FEF900,9,0'] }
  // A new object for each room, so that a mode lit in both must come from the common zone 09 and
  // not from shared settings.
  const shared = () => ({ custZone: '09', customButton: { name: 'Ion', custZone: '09' }, canMessages: { custom } })
  const coach = aClimate({ front: shared(), rear: shared() })
  coach.hvacPaneCtrl.pressMode('front', 'custom')
  expect([litIn(coach, 'front'), litIn(coach, 'rear')]).toEqual([['custom'], ['custom']])
  // HEAT confirms the touch and OFF then ends the mode, which clears the key in both rooms after
  // the hold.
  coach.thermostat(9, HEAT)
  coach.thermostat(9, OFF)
  vi.advanceTimersByTime(3000)
  expect([litIn(coach, 'front'), litIn(coach, 'rear')]).toEqual([[], []])
})

// The first touch depends on the state at the start: with nothing known it switches on with F1,
// while a circuit that is already on makes it F0. No status arrives in between, so the second
// touch must build on the first.
test.each([
  ['of its own', {}, ['19FEF900 01 F1', '19FEF900 01 F0']],
  [
    'that a circuit tells',
    { 1: { refName: 'midCool', type: 'relay', state: true } },
    ['19FEF900 01 F0', '19FEF900 01 F1'],
  ],
])('a zone without a thermostat has a state %s, and a quick second touch undoes the first', (_, circuits, frames) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const coach = aClimate({ mid: { type: 'nonRvc' } }, { circuits: { dcLoad: { circuits } } })
  for (const _ of frames) coach.hvacPaneCtrl.pressMode('mid', 'cool')
  expect(coach.sent.map(frame => frame.slice(0, 14))).toEqual(frames)
})
