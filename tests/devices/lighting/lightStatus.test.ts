/*
 * Feeds status frames to the coach and checks the level, state and colour that its lights take
 * from them. Output 3 exists on three boards, so a frame has to find its light by board as well as
 * by number. Lights are shared between the light service and RootState, and the tests look at
 * both, at the list of RGB lights and at the list of outputs in use.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'

const light = (refName: string, more: object = {}) => ({ refName, type: 'light', room: 'front', ...more })

const circuits = {
  dcDim: { circuits: { 3: light('ceiling', { matchingRefName: 'porch' }), 4: { refName: 'pump', type: 'load' } } },
  dcDim1: { circuits: { 3: light('accent', { room: 'frontRGB' }) } },
  P8DcLoad: { circuits: { 3: light('porch'), 4: light('steady', { isPWM: false }) } },
}
/**
 * These are the identifiers the boards report under; the tests receive them with a 1 in front, as
 * 1FEBB and 16300.
 */
const status = { DC_DIMMER_STATUS_1: 'FEBB', P8_DC_LOAD_STATUS: '6300' }

// Levels are halved: 0x64 is 100 and reads as 50. The dimmer's state does not follow from its
// level: in the second row C8 still reads as 100 while the light is off. The module has the output
// in its second byte, and 255 there as a level gives 127.5 but counts as off.
test.each([
  ['a dimmer at half', '1FEDA', [3, 255, 0x64, 0, 255, 0, 0x04], 'ceiling', { value: 50, state: true }],
  [
    'a dimmer that is off and keeps its level',
    '1FEDA',
    [3, 255, 0xc8, 0, 255, 0, 0xfb],
    'ceiling',
    { value: 100, state: false },
  ],
  [
    'a coloured light',
    '1FEBB',
    [3, 0x64, 0xc8, 0x32, 0, 255, 0x64],
    'accent',
    { value: 50, state: true, RGBStatus: { redLevel: 100, greenLevel: 25, blueLevel: 0, whiteLevel: 50 } },
  ],
  [
    'a coloured light that is off and keeps its colour',
    '1FEBB',
    [3, 0, 0xc8, 0, 0, 255, 0xff],
    'accent',
    { value: 0, state: false, RGBStatus: { redLevel: 100, greenLevel: 0, blueLevel: 0, whiteLevel: 0 } },
  ],
  ['an output of the module', '16300', [0, 3, 0, 1], 'porch', { value: 0.5, state: true }],
  ['an output of the module without a level', '16300', [0, 3, 0, 255], 'porch', { value: 127.5, state: false }],
])('%s', (_, DGN, data, refName, expected) => {
  const coach = aCoach({ circuits, DGN: { status } })
  coach.receive(DGN, data)
  expect(coach.lightSvc.lights[refName]).toMatchObject(expected)
  // It has to be the very same object, so that a change through one is seen through the other.
  expect(coach.RootState.circuits[refName]).toBe(coach.lightSvc.lights[refName])
})

test('all lights on an output are off with it, though it keeps its level', () => {
  const { receive, lightSvc } = aCoach({
    circuits: { dcDim: { circuits: { '12a': light('left'), '12b': light('right') } } },
  })
  receive('1FEDA', [12, 255, 0xc8, 0, 255, 0, 0xfb])
  expect(lightSvc.lights).toMatchObject({ left: { state: false }, right: { state: false } })
})

test('a light takes its match along, and the lights of RGB rooms are listed once they report', () => {
  const { receive, lightSvc } = aCoach({ circuits, DGN: { status } })
  receive('1FEDA', [3, 255, 0xc8, 0, 255, 0, 0x04])
  // The porch is on another board and has not reported; its state comes from the ceiling light,
  // which names it as its match.
  expect(lightSvc.lights.porch.state).toBe(true)
  expect(lightSvc.rgbStatus).toEqual({})
  receive('1FEBB', [3, 0x64])
  expect(lightSvc.rgbStatus).toEqual({ accent: lightSvc.lights.accent })
})

test('an output is a light’s as long as an option has a light there', () => {
  const { lightSvc } = aCoach({ circuits })
  // There is one entry per light, so 3 appears three times. The pump is a load and adds nothing.
  expect(lightSvc.lightCircuits).toEqual([3, 3, 3, 4])
  lightSvc.addRemoveLight({ refName: 'fan', type: 'fan', circuit: 3 })
  // A fan on output 3 takes out all three entries at once, and the light put back below adds a
  // single one.
  expect(lightSvc.lightCircuits).toEqual([4])
  lightSvc.addRemoveLight(lightSvc.lights.ceiling)
  expect(lightSvc.lightCircuits).toEqual([4, 3])
})
