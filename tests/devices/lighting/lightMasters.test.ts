/*
 * Checks which lights the masters for rooms and locations reach, and with which frames. A helper
 * puts lights on the dimmer outputs, with output 5 present in every coach, and the tests change
 * their room, location or visibility, or add sections to the configuration. A master of the light
 * service is then called, and the frames in `sent` are compared in order, since own lights,
 * special lights and additions follow one another. The last test covers action buttons, which send
 * fixed commands and then set the brightness of lit lights.
 */
import { expect, test } from 'vitest'
import type { Coach, ConfigPart } from '../../coach'
import { aCoach } from '../../coach'

const command = (byte: string) => [`can,0x19FEDF00,${byte},0x00,0x00,0x00,0x00,0x00,0x00,0x00`]
const commandSent = (byte: string) => `19FEDF00 ${byte} 00 00 00 00 00 00 00`

/** A coach with a light on output 5, and whatever else a test adds there or elsewhere. */
function withLights(lights: Record<string, object> = {}, more: ConfigPart = {}): Coach {
  // A test that names output 5 itself replaces the empty entry. Its fields also win over the
  // default room and location.
  const all = Object.entries({ 5: {}, ...lights }).map(([number, light]) => [
    number,
    { refName: `light${number}`, type: 'light', room: 'front', location: 'interior', ...light },
  ])
  // The circuits are taken out and merged, so a test can add another board without losing the
  // lights on dcDim.
  const { circuits, ...sections } = more
  return aCoach({ circuits: { dcDim: { circuits: Object.fromEntries(all) }, ...circuits }, ...sections })
}

/** The first four bytes after the identifier: output, group, level and command. */
const brief = (frames: string[]) => frames.map(frame => frame.slice(9, 20))

// A level counts half percents, so C8 (200) is 100 %. A dimmer has its command in the fourth byte,
// a load on 19FFBC00 in the fifth: "off" is 00 06 for the one and 00 00 06 for the other. A timed
// dimmer gets its own timed command after the plain "on", but nothing extra for "off".
test.each<[string, object, (coach: Coach) => void, string[]]>([
  ['off', {}, ({ lightSvc }) => lightSvc.toggleMaster('interior', 'off'), ['19FEDB00 05 FF 00 06 FF 00 FF FF']],
  ['on', {}, ({ lightSvc }) => lightSvc.toggleMaster('interior', 'on'), ['19FEDB00 05 FF FB 00 FF 00 FF FF']],
  ['fully on', {}, ({ lightSvc }) => lightSvc.fullOnMaster('interior'), ['19FEDB00 05 FF C8 01 FF 00 FF FF']],
  [
    'on for a time',
    { pressRelease: ['can,0x19FEDB00,0x05,0xFF,0xFB,0x05,0x1E,0x00,0xFF,0xFF'] },
    ({ lightSvc }) => lightSvc.toggleRoom('front', 'on'),
    ['19FEDB00 05 FF FB 00 FF 00 FF FF', '19FEDB00 05 FF FB 05 1E 00 FF FF'],
  ],
  [
    'off, though it is timed',
    { pressRelease: ['can,0x19FEDB00,0x05,0xFF,0xFB,0x05,0x1E,0x00,0xFF,0xFF'] },
    ({ lightSvc }) => lightSvc.toggleRoom('front', 'off'),
    ['19FEDB00 05 FF 00 06 FF 00 FF FF'],
  ],
  [
    'on as a load, which knows no time',
    { messagePGN: '0x19FFBC00', pressRelease: ['can,0x19FFBC00,0x05,0xFF,0xFB,0x05,0x1E,0x00,0xFF,0xFF'] },
    ({ lightSvc }) => lightSvc.toggleRoom('front', 'on'),
    ['19FFBC00 05 FF FB 00 00 FF FF FF'],
  ],
  [
    'off as a load',
    { messagePGN: '0x19FFBC00' },
    ({ lightSvc }) => lightSvc.toggleRoom('front', 'off'),
    ['19FFBC00 05 FF 00 00 06 FF FF FF'],
  ],
])('a master switches a light %s', (_, light, touch, frames) => {
  const coach = withLights({ 5: light })
  touch(coach)
  expect(coach.sent).toEqual(frames)
})

test('a hidden light is left alone, unless it is the second half of another', () => {
  // Light 8 counts as the second half because its name is that of light 7 with an "A" behind it.
  // For lampA there is no lamp, so it stays hidden and untouched.
  const { lightSvc, sent } = withLights({
    6: { hide: true },
    7: { refName: 'sconce' },
    8: { refName: 'sconceA', hide: true },
    9: { refName: 'lampA', hide: true },
  })
  lightSvc.toggleMaster('interior', 'off')
  expect(brief(sent)).toEqual(['05 FF 00 06', '07 FF 00 06', '08 FF 00 06'])
})

test('a light that an option of the coach hides is left alone before any page has shown it', () => {
  const options = { refName: 'controller', type: 'options', byte1: { refName: 'hasBunk' } }
  const bunk = { disable: '$rootScope.options.hasBunk.state === 0' }
  const { lightSvc, receive, sent } = withLights({ 6: bunk }, { circuits: { E210: { circuits: { 1: options } } } })
  // The first byte picks options record 1, the second sets hasBunk to 0, which makes the disable
  // expression of light 6 true. No page is asked for its lights in between, so the master itself
  // has to heed the expression.
  receive('1E210', [1, 0])
  lightSvc.toggleMaster('interior', 'off')
  expect(brief(sent)).toEqual(['05 FF 00 06'])
})

test('a room has exceptions, additions and the lights of the room "special"', () => {
  const { lightSvc, sent } = withLights(
    { 6: {}, 7: { room: 'special', location: 'masterExt' } },
    {
      circuits: { dcLoad: { circuits: { 1: { refName: 'fireplace', type: 'load', press: command('0x01') } } } },
      roomMasterExclusions: { front: { lights: ['light6'] } },
      roomMasterAdditions: { front: { off: { fireplace: 'press' } } },
    },
  )
  lightSvc.toggleRoom('front', 'off')
  // Light 6 is excluded. The special light follows the room's own and gets full level even here,
  // and the fireplace comes last, by its own press command.
  expect(brief(sent)).toEqual(['05 FF 00 06', '07 FF C8 01', '01 00 00 00'])
  // Empties the array in place, because the coach goes on writing to this same one.
  sent.length = 0
  lightSvc.fullOnRoom('front', 'on')
  // The fireplace is missing because its addition is listed under "off".
  expect(brief(sent)).toEqual(['05 FF C8 01', '07 FF C8 01'])
})

// The lists are the outputs for on, off and fully on. A light in masterExt joins for on and off,
// one in masterOff for off, and neither for fully on. Own commands replace the lights for their
// event: pressRelease for on, hold for fully on. An empty list still switches the location's own
// light, but drops masterExt.
test.each<[string, ConfigPart, string[], string[], string[]]>([
  ['without a configuration of its own', {}, ['05', '06'], ['05', '06', '07'], ['05']],
  [
    'with commands of its own',
    {
      customLightMaster: { on: { pressRelease: { a: command('0x0A'), b: command('0x0B') }, hold: [command('0x0C')] } },
    },
    ['0A', '0B'],
    ['05', '06', '07'],
    ['0C'],
  ],
  [
    'with an empty list of its own',
    { customLightMaster: { on: { pressRelease: [] } } },
    ['05'],
    ['05', '06', '07'],
    ['05'],
  ],
  [
    'with additions',
    { lightMasterAdditions: { on: { light5: 'press' } } },
    ['05', '06', '0D'],
    ['05', '06', '07'],
    ['05', '0D'],
  ],
])('the light master %s switches the lights of its location and of all locations', (_, sections, on, off, full) => {
  // Light 5 has a press command of its own with the byte 0D, so an addition can be told from the
  // master's frame to output 05.
  const { lightSvc, sent } = withLights(
    { 5: { press: command('0x0D') }, 6: { location: 'masterExt' }, 7: { location: 'masterOff' } },
    sections,
  )
  // Taking the frames out leaves the array empty for the next master.
  const outputs = () => sent.splice(0).map(frame => frame.slice(9, 11))
  lightSvc.toggleMaster('interior', 'on')
  expect(outputs()).toEqual(on)
  lightSvc.toggleMaster('interior', 'off')
  expect(outputs()).toEqual(off)
  lightSvc.fullOnMaster('interior')
  expect(outputs()).toEqual(full)
})

test('an action button sends its commands and sets the brightness of the lights that are on', () => {
  const { lightSvc, sent } = withLights({ 12: {} })
  const brightness = { lightCircuits: [5, 12], brightness: '50%' }
  const evening = {
    displayName: 'Evening',
    on: command('0x01'),
    off: command('0x02'),
    conditionals: [
      { refName: 'other', on: brightness },
      { refName: 'customBrightness', on: brightness, off: brightness },
    ],
    state: false,
  }
  // Light 5 stays dark, so it gets no frame although the brightness lists it.
  lightSvc.lights.light12.state = true
  lightSvc.processActionItem(evening, 'on')
  expect(evening.state).toBe(true)
  lightSvc.processActionItem(evening, 'off')
  expect(evening.state).toBe(false)
  // Half brightness is 100 half percents, or 64. It follows the button's own command, with command
  // byte 00 after "on" and 01 after "off".
  expect(sent).toEqual([
    commandSent('01'),
    '19FEDB00 0C FF 64 00 FF 00 FF FF',
    commandSent('02'),
    '19FEDB00 0C FF 64 01 FF 00 FF FF',
  ])
})
