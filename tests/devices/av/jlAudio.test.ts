/*
 * Lets a coach hear a JL Audio stereo and checks what its radio shows and sends. Frames of the
 * current file carry source, times and frequency, those of the library carry title and artist, and
 * a third kind carries zone volumes. The helper aStereo builds the coach and adds plays, which
 * sets the source that later keys and frames are judged by. The key tests compare the frames in
 * sent, often emptying it between steps.
 */
import { expect, test, vi } from 'vitest'
import type { AudioSystem } from '../../../classes/Radios/JLAudio'
import { aCoach } from '../../coach'

/**
 * Identifiers under which the frames arrive. Their last four digits must match the status entries
 * given to the coach in aStereo.
 */
const [FILE, LIBRARY, VOLUME] = ['1FE09', '1FE0A', '1FE16']
const [AM, FM, AUX, USB, CD, BT] = [1, 2, 5, 6, 7, 11]

/**
 * A function, so that every coach gets zone objects of its own and no volume leaks from one test
 * into the next.
 */
const zones = () => ({ zone1: { name: 'Salon' }, zone2: { name: 'Bed' }, sub: { name: 'Sub' } })
const sources = { AM: {}, FM: {}, AUX: {}, USB: {}, BT: { hide: true } }

/** A coach with a stereo of JL Audio, whose source can be set: `plays(FM)`. */
function aStereo(audio: Partial<AudioSystem> = {}) {
  const coach = aCoach({
    DGN: {
      status: {
        JL_AUDIO_PGN_FILE_CURRENT: 'FE09',
        JL_AUDIO_PGN_FILE_LIBRARY: 'FE0A',
        JL_AUDIO_PGN_ZONE_VOLUME: 'FE16',
      },
    },
    audio: { type: 'JLAudio', sources: sources as unknown as AudioSystem['sources'], volumeZones: zones(), ...audio },
  })
  const stereo = coach.radioSvc.JLAudio
  if (!stereo) throw new Error('The coach has no stereo')
  // First frame of a longer message: only its last byte, the source, differs between calls.
  return Object.assign(coach, { stereo, plays: (source: number) => coach.receive(FILE, [0x20, 20, 0, source]) })
}

const text = (value: string) => [...value].map(character => character.charCodeAt(0))

test('it tells source, station, times and whether it plays', () => {
  const { stereo, plays, receive } = aStereo()
  // Silences the expected complaint about the CD source and records it for the last check.
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  plays(FM)
  // Low byte first, the last three bytes are 10110064, in units of 10 Hz, shown as "101.1".
  receive(FILE, [0x22, 0, 0, 0, 0, 0x70, 0x44, 0x9a])
  // The bytes 2d 01 are 301 seconds, shown as "5:01".
  receive(FILE, [0x21, 0, 1, 0x2d, 0x01, 0x10, 0x0e])
  expect(stereo).toMatchObject({ activeSource: 'FM', frequency: '101.1', playButtonToggle: 1 })
  expect([stereo.elapseTime, stereo.totalTime]).toEqual(['5:01', '0:00'])
  plays(AM)
  // Here f8 a1 01 is 107000 in the same units. On AM the result is the number 1070, not a text.
  receive(FILE, [0x22, 0, 0, 0, 0, 0xf8, 0xa1, 0x01])
  expect(stereo.frequency).toBe(1070)
  // Neither a source that is hidden nor one that the coach doesn't have takes its place.
  plays(BT)
  plays(CD)
  expect(stereo.activeSource).toBe('AM')
  expect(error).toHaveBeenCalledWith('CD source is not programmed')
})

test('title and artist show once they are whole; the stereo is asked for them once', () => {
  const { stereo, plays, receive, sent } = aStereo()
  // Going away from USB and back must not repeat the question: the four frames are one message.
  for (const source of [USB, AUX, USB]) plays(source)
  expect(sent).toEqual([
    '19ED0500 00 16 00 0A FE 01 FF FF',
    '19ED0500 01 FF FF FF FF 04 01 06',
    '19ED0500 02 02 00 03 00 00 00 00',
    '19ED0500 03 04 00 FF FF FF FF FF',
  ])
  // The 7 counts itself and the byte after it, which leaves five letters; four fit here, so the
  // title stays "----" until the "e" comes.
  receive(LIBRARY, [0x41, 0, 7, 1, ...text('Shor')])
  expect([stereo.title, stereo.artist]).toEqual(['----', '----'])
  receive(LIBRARY, [0x42, ...text('e'), 0, 0, 0, 0, 0, 0])
  // The artist's length stands at the end of this frame and its letters in the next, so only the
  // title is complete.
  receive(LIBRARY, [0x43, 0, 0, 0, 0, 0, 0, 5])
  expect([stereo.title, stereo.artist]).toEqual(['Shore', '----'])
  receive(LIBRARY, [0x44, 1, ...text('Oak'), 0, 0, 0])
  expect([stereo.title, stereo.artist]).toEqual(['Shore', 'Oak'])
  // The next track, and one of which the module holds back what the first has said.
  const next = [[0, 7, 1, ...text('Nigh')], text('t'), [0, 0, 0, 0, 0, 0, 5], [1, ...text('Elm')]]
  for (const [i, bytes] of next.entries()) receive(LIBRARY, [0x61 + i, ...bytes])
  expect([stereo.title, stereo.artist]).toEqual(['Night', 'Elm'])
  // Only the changed frame of the first message comes again. It is joined at once with the "e" and
  // the artist kept from that message.
  receive(LIBRARY, [0x41, 0, 7, 1, ...text('Stor')])
  expect([stereo.title, stereo.artist]).toEqual(['Store', 'Oak'])
})

test.each([
  [
    1,
    [0, '-64.0'],
    [26, '-38.0'],
    [27, '-37.3'],
    [52, '-18.5'],
    [53, '-18.0'],
    [78, '-5.5'],
    [79, '-5.3'],
    [100, '0.0'],
  ],
  [3, [0, '-20.0'], [50, '-5.0'], [66, '0.0'], [82, '4.0'], [100, '10.0']],
] as [number, ...[number, string][]][])('zone %i has its percents in decibels', (zone, ...levels) => {
  const { stereo, receive } = aStereo()
  for (const [percent, volume] of levels) {
    // The slope for zone 1 falls from 1 dB per percent up to 26, to 0.75 up to 52, 0.5 up to 78
    // and 0.25 above: 27 is -37.25, shown as "-37.3". The subwoofer, zone 3, has its own curve,
    // which passes 0 at 66 and ends at 10.
    receive(VOLUME, [zone, percent])
    expect(Object.values(stereo.volumeZones)[zone - 1]).toMatchObject({ volumePercent: percent, volume })
  }
})

/** The second frames of what sets the volume of zones. */
const volumes = (...levels: [zone: number, percent: string][]) =>
  levels.flatMap(([zone, percent]) => [
    '19ED0500 00 0A 01 16 FE 01 8F 02',
    `19ED0500 01 01 0${zone} 02 ${percent} FF FF FF`,
  ])

test('a zone whose volume is unknown is not stepped', () => {
  const { radioCtrl, receive, sent } = aStereo()
  radioCtrl.updateJLGlobalVolume('up')
  // 255 is no percentage, so zone 2 still counts as unknown and only zone 1 is stepped. At 100 it
  // stays at 100, hexadecimal 64.
  receive(VOLUME, [2, 255])
  receive(VOLUME, [1, 100])
  radioCtrl.updateJLGlobalVolume('up')
  expect(sent.splice(0)).toEqual(volumes([1, '64']))
  // Lets the step from before lapse, so that the reports below count. Down from 0 stays at 0, and
  // 40 becomes 39, hexadecimal 27.
  vi.advanceTimersByTime(3000)
  receive(VOLUME, [1, 0])
  receive(VOLUME, [2, 40])
  radioCtrl.updateJLGlobalVolume('down')
  expect(sent.splice(0)).toEqual(volumes([1, '00'], [2, '27']))
  // The fraction is cut off, 37.5 giving 37 or hexadecimal 25, and a zone that does not exist
  // sends nothing.
  for (const zone of ['zone2', 'attic']) radioCtrl.changeJLZoneVolume(zone, 37.5)
  expect(sent).toEqual(volumes([2, '25']))
})

test('touched again before the stereo has answered, a key goes on from the touch before', () => {
  const { radioCtrl, plays, receive, sent, stereo } = aStereo()
  // Keeps the question for title and artist from being sent, which would shift the frames picked
  // out below.
  stereo.runOnce = false
  plays(USB)
  const report = () => {
    receive(FILE, [0x21, 0, 0])
    for (const zone of [1, 2, 3]) receive(VOLUME, [zone, 40])
  }
  report()
  // The old state is reported between two touches. Each command takes two frames, and the odd ones
  // hold the value, so only those are returned.
  const touchTwice = (touch: () => void) => {
    touch()
    report()
    touch()
    return sent.splice(0).filter((_, i) => i % 2 === 1)
  }
  // From 40 the first touch gives 41 and the second 42, although 40 was reported again. The
  // subwoofer is not stepped along.
  const steps = touchTwice(() => radioCtrl.updateJLGlobalVolume('up'))
  expect(steps).toEqual(volumes([1, '29'], [2, '29'], [1, '2A'], [2, '2A']).filter((_, i) => i % 2 === 1))
  const [PAUSE, PLAY] = ['19ED0500 01 01 00 05 01 FF FF FF', '19ED0500 01 01 00 05 00 FF FF FF']
  expect(touchTwice(() => radioCtrl.execRadioControlCommand('togglePlayback'))).toEqual([PAUSE, PLAY])
  radioCtrl.updateJLGlobalVolume('mute')
  // All zones still say 40, and this late report must not lift the mute.
  report()
  expect(stereo.globalMute).toBe(true)
})

test('it is muted while all its zones are at 0, and comes back at 20 %', () => {
  const { radioCtrl, receive, sent, stereo } = aStereo()
  // The state is read after each zone: with the subwoofer still unknown it is not yet muted.
  const muted = [1, 2, 3].map(zone => {
    receive(VOLUME, [zone, 0])
    return stereo.globalMute
  })
  expect(muted).toEqual([false, false, true])
  radioCtrl.updateJLGlobalVolume('unmute')
  expect(sent).toEqual(volumes([1, '14'], [2, '14'], [3, '14']))
})

test.each([
  ['no subwoofer', ['zone1', 'zone2'], [1, 2, 3]],
  ['a fourth zone', ['zone1', 'zone2', 'zone3', 'sub'], [1, 2, 3, 4]],
])('with %s, one key mutes all zones and brings them back', (_, keys, numbers) => {
  const { radioCtrl, receive, sent, stereo } = aStereo({
    volumeZones: Object.fromEntries(keys.map(name => [name, { name }])),
  })
  for (const [action, percent, isMuted] of [
    ['mute', 0, true],
    ['unmute', 20, false],
  ] as const) {
    // Muting needs no known volume, unlike stepping: nothing has been reported on the first pass.
    // Three zones are addressed even where two are configured, and the fourth only if it exists.
    radioCtrl.updateJLGlobalVolume(action)
    expect(sent.splice(0)).toEqual(volumes(...numbers.map((zone): [number, string] => [zone, isMuted ? '00' : '14'])))
    for (const zone of numbers) receive(VOLUME, [zone, percent])
    expect(stereo.globalMute).toBe(isMuted)
  }
})

test.each([
  ['seekUp', '0F', '0B', '0F'],
  ['seekDown', '10', '0C', '10'],
  ['tuneUp', '13', '03', '13'],
  ['tuneUpHold', '13', '04', undefined],
  ['tuneDown', '14', '07', '14'],
  ['tuneDownHold', '14', '08', undefined],
  ['togglePlayback', undefined, '01', undefined],
  ['play', undefined, '00', '00'],
])('"%s" is %s to a tuner, %s to a player and %s to anything else', (action, ...expected) => {
  const { radioCtrl, plays, sent, stereo } = aStereo()
  stereo.runOnce = false
  // The third round has no source at all. An undefined code means that nothing was sent, as for
  // tuneUpHold without a source.
  const codes = [FM, USB, undefined].map(source => {
    if (source) plays(source)
    else stereo.activeSource = ''
    radioCtrl.execRadioControlCommand(action)
    const [first, second] = sent.splice(0)
    if (first) expect(first).toBe('19ED0500 00 0A 01 09 FE 01 8F 02')
    // Matches the whole second frame and takes out the one byte that tells the action.
    return second?.match(/^19ED0500 01 01 00 05 (..) FF FF FF$/)?.[1]
  })
  expect(codes).toEqual(expected)
})

test('a source is chosen by the first number of its name', () => {
  const { radioCtrl, sent } = aStereo()
  // "Tape" has no number, so only the two frames for USB go out, with 06 as the source.
  for (const source of ['USB', 'Tape']) radioCtrl.selectJLSource(source)
  expect(sent).toEqual(['19ED0500 00 0A 01 09 FE 01 8F 02', '19ED0500 01 01 00 02 06 FF FF FF'])
})
