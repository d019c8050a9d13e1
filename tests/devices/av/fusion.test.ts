/*
 * Speaks to a coach as a Fusion stereo would, in frames of bytes on the CAN bus, and checks the
 * state that the radio derives and the frames that the coach sends back. The helper aFusion builds
 * the coach, and its says splits a message into numbered frames; sent collects the answers. Much
 * of it is about timing: what a finger has set must hold against late reports, and give way once
 * it is confirmed or its time is up. The order of messages matters, because the source told last
 * decides how later ones are read.
 */
import { expect, test, vi } from 'vitest'
import type { FusionCommands } from '../../../classes/Radios/FusionRadio'
import { aCoach } from '../../coach'

/**
 * The address the stereo speaks from. Commands must go back to it, which is why expected
 * identifiers read 19EF0C00.
 */
const ADDRESS = 0x0c
const [SOURCE, TOTAL_TIME, TRACK, ARTIST, ELAPSED, TUNER, MUTE, VOLUMES, POWER] = [2, 4, 5, 6, 9, 11, 23, 29, 32]
const [AM, FM, USB, USB_PHONE, BT] = [0, 1, 6, 7, 8]

/** The configured commands, each with a second frame for another device, and what they make once the stereo was heard. */
const names = ['requestStatuses', 'powerOn', 'powerOff', 'mute', 'unMute', 'sourceUSB', 'sourceUSBAndroid', 'playPause']
/**
 * The position in the list is the first data byte, which makes each command recognisable in what
 * was sent: mute is 3, so its frames begin with 03. Only the 19EF identifier receives the stereo's
 * address; the 18FF one must go out unchanged.
 */
const commands = Object.fromEntries(names.map((name, i) => [name, [`can,0x19EF0000,${i}`, `can,0x18FF0000,${i}`]]))
const configured = (name: string) =>
  ['19EF0C00', '18FF0000'].map(id => `${id} 0${names.indexOf(name)} 00 00 00 00 00 00 00`)

/** A coach with a Fusion stereo, which says a message in frames of bytes: `says(MUTE, [1])`. */
function aFusion(fusionRadio: FusionCommands = commands) {
  const coach = aCoach({
    views: { fusionRadio: true },
    DGN: { status: { FUSION_RADIO_STATUS: 'FF04' } },
    fusionRadio,
  })
  const radio = coach.radioSvc.fusion
  // Makes a missing radio fail here with a clear message, and lets the type checker rule out
  // undefined for the tests.
  if (!radio) throw new Error('The coach has no Fusion')
  let messages = 0
  const says = (message: number, first: number[], ...others: number[][]) => {
    // The upper three bits number the message and wrap after eight; the lower five count its
    // frames. The second message begins with 0x20 and goes on with 0x21.
    const number = (messages++ % 8) << 5
    // The first frame has room for six bytes after the length, each later one for seven. A lone
    // frame counts its four header bytes and the data: MUTE with one byte gives 5. With further
    // frames the first must carry exactly two data bytes, and the later ones count as full even if
    // shorter.
    const length = others.length > 0 ? 6 + 7 * others.length : 4 + first.length
    coach.receive('1FF04', [number, length, 0xa3, 0x99, message, 128, ...first], ADDRESS)
    for (const [i, frame] of others.entries()) coach.receive('1FF04', [number + i + 1, ...frame], ADDRESS)
  }
  return Object.assign(coach, { radio, says })
}

const text = (value: string) => [...value].map(character => character.charCodeAt(0))

test.each([
  ['AM', [[SOURCE, [0, AM]]], { fusionSource: 'AM', fusionSourceInstance: 0 }],
  ['an iPod', [[SOURCE, [0, USB], [0, 197]]], { activeUSB: 'ipod', fusionSourceInstance: 6 }],
  ['a phone', [[SOURCE, [0, USB_PHONE], [0, 0, 0, 77]]], { activeUSB: 'android', fusionSourceInstance: 7 }],
  ['an unknown source', [[SOURCE, [0, 5]]], { fusionSource: '- - -', fusionSourceInstance: 255 }],
  [
    'a station on AM',
    [
      [SOURCE, [0, AM]],
      [TUNER, [0, 0], [0xb0, 0x53, 0x10, 0, 90]],
    ],
    { radioFrequency: 1070, radioSignalStrength: 90 },
  ],
  [
    'a station on FM',
    [
      [SOURCE, [0, FM]],
      [TUNER, [0, 1], [0xe0, 0xa9, 0x06, 0x06]],
    ],
    { radioFrequency: 101.1, scanMode: true },
  ],
  [
    'a length',
    [
      [SOURCE, [0, BT]],
      [TOTAL_TIME, [0, 1], [], [0, 0, 0xe8, 0x6e, 0x03, 0]],
    ],
    { totalTrackTime: '3:45', playState: true },
  ],
  [
    'a length on another source',
    [
      [SOURCE, [0, BT]],
      [TOTAL_TIME, [0, 33], [], [0, 0, 0x80, 0xee, 0x36, 0]],
    ],
    { totalTrackTime: '0:00', playState: false },
  ],
  ['the time', [[ELAPSED, [0, 0xe8], [0x6e, 0x03, 0]]], { trackTimeElapsed: '3:45' }],
  [
    'a track',
    [[TRACK, [0, 2], [1, 0, 0, 9, ...text('Sho')], text('re Pow')]],
    { trackName: 'Shore Pow', trackNumber: 258 },
  ],
  ['a name that breaks off', [[ARTIST, [0, 0], [0, 0, 0, 20, ...text('Oak')]]], { artistName: 'Oak' }],
  ['muted', [[MUTE, [1]]], { muteState: [true, 'Muted'] }],
  [
    'not muted',
    [
      [MUTE, [1]],
      [MUTE, [2]],
    ],
    { muteState: [false, 'Mute'] },
  ],
  ['on', [[POWER, [1]]], { powerStatus: true }],
] as [string, [number, number[], ...number[][]][], object][])('it says %s', (_, messages, state) => {
  // Numbers come low byte first and may cross frames. On AM, b0 53 10 00 is 1070000 Hz, shown as
  // 1070; on FM, e0 a9 06 06 is 101100000 Hz, shown as 101.1. The times e8 6e 03 00 are 225000 ms,
  // so 3:45. Track 258 is 2 in the first frame plus 1 times 256 in the second. A name is shown as
  // far as it came, even if its length promises more.
  const { radio, says } = aFusion()
  for (const message of messages) says(...message)
  expect(radio).toMatchObject(state)
})

test.each([
  [
    'all zones in one message',
    ['zone1', 'zone2', 'zone3', 'zone4'],
    [10, 7, 15, 9, 15],
    ['40 08 A3 99 19 00 07 04', '41 0C 06 FF FF FF FF FF'],
  ],
  [
    'each shown zone, and none that is hidden',
    ['zone1', 'zone3'],
    [10, 0, 15, 0, 15],
    ['00 06 A3 99 18 00 00 07', '00 06 A3 99 18 00 02 0C'],
  ],
])('the global volume is that of the loudest zone, and sets %s', (_, volumeZones, volumes, frames) => {
  const { radio, radioSvc, says, sent } = aFusion({ volumeZones })
  // Two frames carry the four zones: 10, 7, 15 and 9. The global volume is the last entry of
  // volumeLevel and the highest of the shown zones, here 15; hidden zones read 0.
  says(VOLUMES, [10, 7], [15, 9])
  expect(radio.volumeLevel).toEqual(volumes)
  // From 15 to 12 is 3 down for each zone, giving 7, 4, 12 and 6. With all four shown they fit one
  // message; otherwise each shown zone gets its own.
  radioSvc.sendGlobalVolume(12)
  // The two calls together must leave just one set of frames.
  radioSvc.sendVolumeCommand('global', 12)
  expect(sent).toEqual(frames.map(frame => `19EF0C00 ${frame}`))
  // A report of two zones leaves the others as last told: zone 3 is still at 15, not at the 12
  // that was sent.
  says(VOLUMES, [20, 7])
  expect(radio.volumeLevel).toEqual([20, volumes[1], 15, volumes[3], 20])
})

test('zones keep the distance that they have as a finger comes to the global volume, also over 0', () => {
  const { radio, says } = aFusion({ volumeZones: ['zone1', 'zone2'] })
  const { global, zone1 } = radio.volumeZones
  const slide = (level: number) => {
    radio.setVolume(global, level)
    return radio.volumeLevel.slice(0, 2)
  }
  // The stereo goes no higher than 15.
  radio.setVolume(zone1, 24)
  // The slide has to end and 3 s have to pass before the told 15 and 10 replace the 24 that was
  // set by hand.
  radio.endSlide()
  says(VOLUMES, [15, 10], [0, 0])
  vi.advanceTimersByTime(3000)
  expect(slide(0)).toEqual([0, 0])
  // The stereo now says 0 for both zones while the slide goes on. The distance of 5 must come from
  // the start of the slide, or 20 would give 20 and 20 instead of 20 and 15.
  says(VOLUMES, [0, 0], [0, 0])
  expect(slide(20)).toEqual([20, 15])
})

test('a zone that is hidden has no part in the global volume', () => {
  const { radio, says } = aFusion({ volumeZones: ['zone1', 'zone2'] })
  const { global, zone1, zone2 } = radio.volumeZones
  says(VOLUMES, [2, 2], [0, 0])
  // This lifts both shown zones by 22. Had the hidden ones been lifted with them, the global
  // volume would stay at 22 when the shown zones go down to 4.
  radio.setVolume(global, 24)
  radio.endSlide()
  for (const zone of [zone1, zone2]) radio.setVolume(zone, 4)
  expect(radio.volumeLevel).toEqual([4, 4, 0, 0, 4])
  radio.setVolume(global, 10)
  expect(radio.volumeLevel).toEqual([10, 10, 0, 0, 10])
})

test('a zone that comes on view has the volume that the stereo has told, and its part in the global one', () => {
  const { radio, radioSvc, says, sent } = aFusion()
  // Without configured zones only zone 1 is shown, yet the 15 of zone 2 must be remembered for
  // when it appears.
  says(VOLUMES, [10, 15], [0, 0])
  expect(radio.volumeLevel).toEqual([10, 0, 0, 0, 10])
  radio.shownVolumeZones = ['zone1', 'zone2']
  // Assigning the list alone is not enough for this test; this call brings the levels in line with
  // it. Global 16 is then 1 above the loudest, so 10 becomes 0B and 15 becomes 10 in hexadecimal.
  radio.setVolumeZones()
  expect(radio.volumeLevel).toEqual([10, 15, 0, 0, 15])
  radioSvc.sendGlobalVolume(16)
  expect(sent).toEqual(['19EF0C00 00 06 A3 99 18 00 00 0B', '19EF0C00 00 06 A3 99 18 00 01 10'])
})

test('a frame that the module holds back is as it was last, and what came before it takes nothing back', () => {
  const { radio, receive, says } = aFusion()
  // Feeds raw frames, chosen one by one, where says would send whole messages in order, and
  // returns the track name as it stands right after them.
  const hears = (...frames: number[][]) => {
    for (const frame of frames) receive('1FF04', frame, ADDRESS)
    return radio.trackName
  }
  // The length 20 is six bytes plus two frames of seven. Of the name's frame, the fifth byte is
  // the length of the text, 10, as in "Shore Powe".
  const begins = (number: number) => [number, 20, 0xa3, 0x99, TRACK, 128, 0, 1]
  const name = (number: number, start: string) => [number, 0, 0, 0, 10, ...text(start)]
  expect(hears(begins(0x40), name(0x41, 'Sho'))).toBeUndefined()
  expect(hears([0x42, ...text('re Powe')])).toBe('Shore Powe')
  // In the order in which a module repeats them after a connection
  expect(hears(name(0x61, 'Two'), begins(0x60), [0x62, ...text(' Lanes!')])).toBe('Two Lanes!')
  // Only the middle frame of message 0x40 has changed. It waits 500 ms for the others, then is
  // completed with those received earlier: "Sto" and "re Powe".
  expect(hears(name(0x41, 'Sto'))).toBe('Two Lanes!')
  vi.advanceTimersByTime(500)
  expect(radio.trackName).toBe('Store Powe')
  // This frame is waiting in the same way when a whole newer message arrives. When its time is up
  // it must not replace "Oak".
  hears(name(0x61, 'New'))
  says(TRACK, [0, 1], [0, 0, 0, 3, ...text('Oak')])
  vi.advanceTimersByTime(500)
  expect(radio.trackName).toBe('Oak')
})

test('frames of a message belong to it whatever they hold, and those of another one do not', () => {
  const { radio, receive, says } = aFusion()
  // The length 2 wins over the three letters that follow, so the artist is "Oa".
  says(ARTIST, [0, 0], [0, 0, 0, 2, ...text('Oak')])
  // Its second frame looks like the beginning of a message that says "off".
  says(POWER, [1])
  // The bytes 32, 128 and 2 sit just where a first frame has message, 128 and value. Read as tuner
  // data, the 128 is the signal strength, and the power stays on.
  says(TUNER, [0, 0], [0, 0, 0, POWER, 128, 2])
  expect([radio.powerStatus, radio.radioSignalStrength]).toEqual([true, 128])
  says(TRACK, [0, 1], [0, 0, 0, 9, ...text('Sho')])
  // 0x1f is frame 31 of message number 0, which was the artist's, and far beyond its length. It
  // must change neither that name nor the track that is still incomplete.
  receive('1FF04', [0x1f, ...text('nothing')], ADDRESS)
  expect([radio.trackName, radio.artistName]).toEqual(['Sho', 'Oa'])
})

/**
 * The last byte is the action: 01 plays, 02 pauses, 04 and 06 skip.
 */
const playback = (source: string, action: string) => [`19EF0C00 ${source} ${action}`]
/**
 * The length 0A covers six bytes in the first frame and four in the second; FF fills the rest.
 */
const tuner = (step: string) => [`19EF0C00 80 0A A3 99 05 00 01 ${step}`, '19EF0C00 81 05 A3 99 11 FF FF FF']

test.each<[string, [number, number[], ...number[][]][], string, string[]]>([
  ['off', [[POWER, [2]]], 'power', configured('powerOn')],
  ['on', [[POWER, [1]]], 'power', configured('powerOff')],
  ['loud', [[MUTE, [2]]], 'mute', configured('mute')],
  ['muted', [[MUTE, [1]]], 'mute', configured('unMute')],
  ['on FM', [[SOURCE, [0, FM]]], 'sourceUSB', configured('sourceUSB')],
  ['on a phone', [[SOURCE, [0, USB_PHONE], [0, 0, 0, 77]]], 'sourceUSB', configured('sourceUSBAndroid')],
  ['on FM', [[SOURCE, [0, FM]]], 'skipForward', tuner('01')],
  ['on FM', [[SOURCE, [0, FM]]], 'rewind', tuner('04')],
  ['on USB', [[SOURCE, [0, USB]]], 'skipForward', playback('E0 06 A3 99 03 00 06', '04')],
  ['on USB', [[SOURCE, [0, USB]]], 'skipReverse', playback('E0 06 A3 99 03 00 06', '06')],
  ['silent', [[SOURCE, [0, BT]]], 'playPause', [...playback('00 06 A3 99 03 00 08', '01'), ...configured('playPause')]],
  [
    'playing',
    [
      [SOURCE, [0, BT]],
      [TOTAL_TIME, [0, 1], [], []],
    ],
    'playPause',
    [...playback('00 06 A3 99 03 00 08', '02'), ...configured('playPause')],
  ],
])('while it is %s, %j leads from "%s" to its command', (_, messages, name, frames) => {
  const { radioSvc, says, sent } = aFusion()
  // The same key sends different frames depending on what was said before: skipping on FM steps
  // the tuner, on USB it skips a track, and playPause sends its playback frame ahead of the
  // configured ones.
  for (const message of messages) says(...message)
  radioSvc.sendCommand(name)
  expect(sent).toEqual(frames)
})

test('its page asks for its state, and again for each shown zone that is silent', () => {
  const { RootState, says, sent } = aFusion({ ...commands, volumeZones: ['zone1', 'zone2', 'zone3'] })
  // Zones 2 and 3 are shown and at 0, so two more requests follow the first, three in all. Zone 4
  // is at 0 too, but hidden.
  says(VOLUMES, [10, 0], [0, 0])
  RootState.changeScreen('fusion', 'footer')
  expect(sent).toEqual(configured('requestStatuses'))
  vi.advanceTimersByTime(500)
  expect(sent).toEqual(Array(3).fill(configured('requestStatuses')).flat())
})

test('a radio that was on, and was turned off at the unit, is turned on', () => {
  const { radioCtrl, says, sent } = aFusion()
  radioCtrl.sendCommand('power')
  // The first report confirms the touch, the second comes from the unit itself. The next touch
  // must start from that "off", not from what was sent last.
  for (const state of [1, 2]) says(POWER, [state])
  vi.advanceTimersByTime(3000)
  // Emptied in place, because the coach goes on adding to this same array.
  sent.length = 0
  radioCtrl.sendCommand('power')
  expect(sent).toEqual(configured('powerOn'))
})

test('what a key turns over holds for a minute if the stereo says nothing of it, and not at all without a command', () => {
  // A copy of the commands, since this test deletes one further down and the table is shared by
  // the other tests.
  const { radio, radioCtrl, says } = aFusion({ ...commands })
  const state = () => [radio.powerStatus, radio.isMuted, radio.playState]
  const touch = () => {
    for (const name of ['power', 'mute', 'playPause']) radioCtrl.sendCommand(name)
    return state()
  }
  says(SOURCE, [0, BT])
  expect(touch()).toEqual([true, true, true])
  // Nothing has confirmed the three touches, so each value falls back to what it was, which for
  // power and playback is unknown.
  vi.advanceTimersByTime(60_000)
  expect(state()).toEqual([undefined, false, undefined])
  says(POWER, [1])
  says(TOTAL_TIME, [0, 1], [], [])
  expect(touch()).toEqual([false, true, false])
  // One millisecond before the minute is up the touched state still holds; at the full minute the
  // reported one returns.
  vi.advanceTimersByTime(59_999)
  expect(state()).toEqual([false, true, false])
  vi.advanceTimersByTime(1)
  expect(state()).toEqual([true, false, true])
  // Without a command there is nothing to send, so mute must not flip, while the other two still
  // do.
  delete radio.commands.mute
  expect(touch()).toEqual([false, false, false])
})

test('another configuration of the same coach finds the stereo where it was heard', () => {
  const { configLoaderSvc, radioSvc, receive } = aFusion()
  // Sent by hand, as says is bound to the usual address; here the stereo speaks from 0x0a.
  receive('1FF04', [0, 5, 0xa3, 0x99, MUTE, 128, 1], 0x0a)
  // Loading the configuration again builds the state anew, and the address heard before has to
  // survive it.
  if (configLoaderSvc.inForce) configLoaderSvc.populateData(configLoaderSvc.inForce)
  expect(radioSvc.volumeDgn).toBe('0x19EF0a00')
})

test('touched again before the stereo has answered, a key takes the first touch back', () => {
  const { radioCtrl, says, sent } = aFusion()
  const report = () => {
    says(POWER, [2])
    says(MUTE, [2])
    says(TOTAL_TIME, [0, 2], [], [])
  }
  says(SOURCE, [0, BT])
  // Each key comes twice, and before every touch the stereo repeats its old state: off, not muted,
  // paused. If that counted, the second round would send powerOn again instead of powerOff.
  for (const name of ['power', 'mute', 'playPause', 'power', 'mute', 'playPause']) {
    report()
    radioCtrl.sendCommand(name)
  }
  const play = (action: string) => [...playback('00 06 A3 99 03 00 08', action), ...configured('playPause')]
  expect(sent).toEqual([
    ...[...configured('powerOn'), ...configured('mute'), ...play('01')],
    ...[...configured('powerOff'), ...configured('unMute'), ...play('02')],
  ])
})

test('a volume stays where a finger has put it while the stereo still tells the one before', () => {
  const { radio, says } = aFusion({ volumeZones: ['zone1', 'zone2'] })
  const { global, zone1 } = radio.volumeZones
  const report = () => says(VOLUMES, [10, 7], [0, 0])
  report()
  radio.setVolume(zone1, 17)
  // Still the old 10 and 7: zone 1 must stay at 17, and the global volume with it.
  report()
  expect(radio.volumeLevel).toEqual([17, 7, 0, 0, 17])
  // From 17 to 12 is 5 down, so zone 2 goes from 7 to 2. The distance is taken from the levels on
  // view, not from the late report.
  radio.setVolume(global, 12)
  report()
  expect(radio.volumeLevel).toEqual([12, 2, 0, 0, 12])
  says(VOLUMES, [12, 2], [0, 0])
  // Once the hold has run out, the confirmed levels must read the same, without a jump.
  vi.advanceTimersByTime(3000)
  expect(radio.volumeLevel).toEqual([12, 2, 0, 0, 12])
})

test('a Rero in its place takes configured commands, and has neither volumes nor a state', () => {
  const { RootState, radioCtrl, sent } = aCoach({ views: { reroRadio: true, fusionRadio: true }, rero: commands })
  RootState.changeScreen('fusion', 'footer')
  vi.advanceTimersByTime(500)
  for (const name of ['mute', 'playPause']) radioCtrl.sendCommand(name)
  radioCtrl.sendGlobalVolume(10)
  // Keeps the first data byte of each frame to the radio: 00, 03 and 07 are the positions of
  // requestStatuses, mute and playPause. The request is not repeated, and the volume sends
  // nothing.
  expect(sent.filter(frame => frame.startsWith('19EF')).map(frame => frame.slice(9, 11))).toEqual(['00', '03', '07'])
})
