/*
 * Checks what the light page shows and what its touches do: the order of lights, whether there are
 * rooms to choose from, the choice of favourites, and the look and switching of RGB strips. A
 * helper makes one light per room, named after the room and sending its output number as the first
 * data byte. The controller is called as the page would call it, and the result is read from its
 * return value, from the services it shares with the page, or from the frames in `sent`.
 */
import { expect, test } from 'vitest'
import type { RgbZone } from '../../../app/devices/lighting/Light'
import { aCoach, type ConfigPart } from '../../coach'

/**
 * The digit is put behind "0x0", so this suits outputs 1 to 9.
 */
const command = (byte: number) => [`can,0x19FEDB00,0x0${byte},0xFF,0xC8,0x05,0xFF,0x00,0xFF,0xFF`]

/** A coach with a light in each of these rooms, on the outputs 1, 2 ... */
function withRooms(rooms: string[], more: ConfigPart = {}) {
  const lights = rooms.map((room, i) => [
    i + 1,
    { refName: `${room}Light`, type: 'light', room, press: command(i + 1) },
  ])
  return aCoach({ circuits: { dcDim: { circuits: Object.fromEntries(lights) } }, ...more })
}

test('the lights are shown by their priority, and those without one last', () => {
  const { lightControl, lightSvc } = withRooms(['a', 'b', 'c', 'd', 'e'])
  const { aLight, cLight, dLight, eLight } = lightSvc.lights
  Object.assign(cLight, { priority: 2 })
  Object.assign(dLight, { priority: 1 })
  Object.assign(eLight, { priority: 1 })
  aLight.hide = true
  // Lights d and e share priority 1 and keep their order, c follows with 2, b has none, and a is
  // hidden.
  expect(lightControl.getCurrentLights().map(({ room }) => room)).toEqual(['d', 'e', 'c', 'b'])
})

// RGB zones count as a second room beside "front", but lights in a room called "rgb" do not make
// one without an `rgb` section. A hidden redGreenBlueOption takes the zones out of the count
// again.
test.each<[string, string[], ConfigPart, boolean]>([
  ['two rooms', ['front', 'rear'], {}, true],
  ['one room and colours that are no zones', ['front', 'rgb'], {}, false],
  ['one room and RGB zones', ['front'], { rgb: {} }, true],
  [
    'one room and RGB zones that it does not offer',
    ['front'],
    {
      rgb: {},
      circuits: { dcLoad: { circuits: { 1: { refName: 'redGreenBlueOption', type: 'option', hide: true } } } },
    },
    false,
  ],
])('a coach with %s', (_, rooms, more, expected) => {
  expect(withRooms(rooms, more).lightControl.getRooms()).toBe(expected)
})

test('a touch switches a light, or chooses it for the home screen', () => {
  const { favoritesSvc, lightControl, lightSvc, sent } = withRooms(['front', 'rear', 'bath', 'bunk'])
  const { frontLight, rearLight, bathLight, bunkLight } = lightSvc.lights
  // Reads the favourites anew at each call, since the touches between the checks change them.
  const chosen = () => Object.keys(favoritesSvc.favorites.lights)

  lightControl.lightsTouchEvent(frontLight, 'press')
  expect(sent).toEqual(['19FEDB00 01 FF C8 05 FF 00 FF FF'])

  lightSvc.toggleFavoritesMode()
  // The choice is made once per touch: if press and pressRelease both toggled, the light would be
  // gone again.
  for (const event of ['press', 'pressRelease'] as const) lightControl.lightsTouchEvent(frontLight, event)
  expect([chosen(), favoritesSvc.favoriteLightLeft]).toEqual([['frontLight'], 2])
  // A touch that turns into a hold chooses the light once as well.
  for (const event of ['press', 'hold', 'holdRelease'] as const) lightControl.lightsTouchEvent(rearLight, event)
  expect(chosen()).toEqual(['frontLight', 'rearLight'])
  for (const event of ['press', 'pressRelease'] as const) lightControl.lightsTouchEvent(frontLight, event)
  expect(chosen()).toEqual(['rearLight'])

  // The rear light is still chosen, so bath and bunk fill the three places and the front light is
  // refused. The one frame in `sent` is from before favourites mode.
  for (const light of [bathLight, bunkLight, frontLight]) lightControl.lightsTouchEvent(light, 'press')
  expect(favoritesSvc.updateFavoritesMessage).toBe('Max lights favorited')
  expect([chosen().length, sent.length]).toEqual([3, 1])
})

// A lock outranks everything else. Without it, a lit strip is active if its zone gives any of four
// grounds, and green if it gives none.
test.each<[string, Partial<RgbZone>, boolean, boolean, string]>([
  ['locked', { state: true }, true, true, 'greyBttn'],
  ['free in a dark zone', {}, false, false, 'greenBttn'],
  ['lit in a dark zone', {}, true, false, 'greenBttn'],
  ['lit by itself', { unlockedOn: true }, true, false, 'activeBttn'],
  ['lit in its zone', { state: true }, true, false, 'activeBttn'],
  ['lit by another power', { altState: true }, true, false, 'activeBttn'],
  ['lit in a show', { showRunning: true }, true, false, 'activeBttn'],
  ['dark in its zone', { state: true }, false, false, ''],
])('a strip that is %s', (_, zone, isLit, locked, look) => {
  const { lightControl, lightSvc } = withRooms(['rgb'])
  lightSvc.rgbStatus = { rgbLight: { ...lightSvc.lights.rgbLight, state: isLit } }
  const { showRunning = false } = zone
  expect(lightControl.stripPowerStatus('rgbLight', zone as RgbZone, locked, showRunning)).toBe(look)
})

// A tap follows the lock and not the present state: locked sends "on" (01), unlocked sends "off"
// (02), even to a strip that is already so. A hold works on a lit strip and leaves it lit.
test.each([
  ['a tap on a dark strip', { state: false }, false, 'pressRelease', ['02'], false],
  ['a tap on a dark locked strip', { state: false }, true, 'pressRelease', ['01'], true],
  ['a tap on a lit strip', { state: true }, false, 'pressRelease', ['02'], false],
  ['a tap on a lit locked strip', { state: true }, true, 'pressRelease', ['01'], true],
  ['a hold on a lit strip', { state: true }, false, 'hold', ['03'], true],
  ['a hold on a dark strip', { state: false }, false, 'hold', [], false],
  ['a tap on a strip that cannot go on', { state: false, on: undefined }, true, 'pressRelease', [], false],
] as const)('%s', (_, given, locked, event, outputs, state) => {
  const { lightControl, sent } = withRooms([])
  // `given` is spread last, so that a row with `on: undefined` removes the command.
  const strip = { refName: 'x', name: 'X', on: command(1), off: command(2), hold: command(3), ...given }
  lightControl.rgbStripDimmable(strip, locked, event)
  // The identifier and its space take nine characters, so this cuts out the first data byte.
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(outputs)
  expect(strip.state).toBe(state)
})
