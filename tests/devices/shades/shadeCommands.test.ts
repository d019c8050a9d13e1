/*
 * Checks which frames a touch on a shade key puts on the bus, in which order, and that no shade
 * runs on once the touch is over. The first tables hand events to the shade service one by one;
 * later tests use a simulated finger on a key, and the last ones add a simulated coach behind a
 * slow link. A press on an ordinary shade goes through `shadeToggle`, a master's press and the
 * other events through `shadeCanMessages`, with each release sent as 'stop'. Frames with 19FEDF00
 * address shade controllers, those with 19FEDB00 single outputs.
 */
import { expect, test, vi } from 'vitest'
import { type CircuitEvent, circuitTouch } from '../../../app/core/gestures'
import type { Shade, ShadeCommand, Side } from '../../../app/devices/shades/Shade'
import type { Services } from '../../../app/services'
import { Shades } from '../../../simulator/coach/Shades'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'
import { settle } from '../../settle'
import { aSimulatedCoach, eventually } from '../../simulator/aSimulatedCoach'

const tap: CircuitEvent[] = ['press', 'pressRelease']
/**
 * A hold starts with the same press as a tap but ends with a release of its own, so a stop tied to
 * `pressRelease` is not reached this way.
 */
const hold: CircuitEvent[] = ['press', 'hold', 'holdRelease']

/** What a finger on the key of a shade puts on the bus, as a page tells its touches. */
async function finger(
  shades: Record<string, Shade>,
  events: CircuitEvent[],
  way: ShadeCommand,
  side: Side = 'dayCircuit',
) {
  const { shadeSvc, sent } = aCoach({ shades, shadeButtons: ['front'] })
  // Only the first shade is touched. The room falls back to an empty text, so that a shade without
  // one counts as no master.
  const [name, { room = '' }] = Object.entries(shades)[0]
  for (const event of events) {
    const command = event.endsWith('Release') ? 'stop' : way
    if (event === 'press' && !/master/i.test(room)) shadeSvc.shadeToggle(name, command, side, event)
    else shadeSvc.shadeCanMessages(name, command, side, event)
    // Lets the work of one event finish before the next, so that the frames are listed in the
    // order of the touches.
    await settle()
  }
  return sent
}

/** A text of the configuration: its first byte is the shade, its second tells which text it is. */
const text = (digits: string) => [`can,0x19FEDF00,{shadeCircuits},0x${digits},0,0,0,0,0,{shadeCircuits}`]
/**
 * The placeholder stands in the first and the last byte, so the number of the shade shows at both
 * ends: output 12 gives 0C twice.
 */
const sentText = (shade: string, digits: string) => `19FEDF00 ${shade} ${digits} 00 00 00 00 00 ${shade}`
const texts = { up: text('01'), down: text('02'), stop: text('03') }
/**
 * Outputs look up the text of a hold as `upHold`, whereas a controller's text for that touch is
 * `holdUp`, as in the table below.
 */
const outputTexts = { ...texts, upHold: text('04') }

// In the frames that need no text, the fourth byte after the id is the command: 85 runs a
// controller up and 45 down, 81 and 41 keep a joggable one going, 04 stops it. A plain shade sends
// nothing at the hold, as its run has begun. With outputs, the opposite one stops first: going up
// on 12 against 13 sends a stop to 0D, then the start to 0C. The release stops both of them and
// the night side too. `ignorePress` leaves the start to the hold, and `sendMotorZero` puts 00 in
// place of C8.
test.each<[what: string, Shade, CircuitEvent[], ShadeCommand, string[]]>([
  ['a tapped shade runs by itself', { dayCircuit: [5] }, tap, 'up', ['19FEDF00 05 FF C8 85 1E 00 FF FF']],
  [
    'a held one stops with the finger',
    { dayCircuit: [5] },
    hold,
    'down',
    ['19FEDF00 05 FF C8 45 1E 00 FF FF', '19FEDF00 05 FF 00 04 00 00 FF FF'],
  ],
  [
    'a joggable one goes on while it is held',
    { location: 'joggable', dayCircuit: { joggable: [7] } },
    hold,
    'down',
    ['19FEDF00 07 FF C8 45 1E 00 FF FF', '19FEDF00 07 FF C8 41 02 00 FF FF', '19FEDF00 07 FF 00 04 00 00 FF FF'],
  ],
  [
    'a tapped joggable one runs by itself',
    { location: 'joggable', dayCircuit: { joggable: [7] }, sendMotorZero: true },
    tap,
    'up',
    ['19FEDF00 07 FF 00 85 1E 00 FF FF'],
  ],
  [
    'one that ignores a press can be held',
    { location: 'joggable', dayCircuit: { joggable: [7] }, ignorePress: true },
    hold,
    'up',
    ['19FEDF00 07 FF C8 81 02 00 FF FF', '19FEDF00 07 FF 00 04 00 00 FF FF'],
  ],
  [
    'texts of its own are sent to each controller',
    { dayCircuit: [5, 6], canMessages: texts },
    tap,
    'up',
    [sentText('05', '01'), sentText('06', '01')],
  ],
  [
    'a text for this very touch comes first',
    { dayCircuit: [5], canMessages: { ...texts, holdUp: text('11'), holdReleaseStop: text('13') } },
    hold,
    'up',
    [sentText('05', '01'), sentText('05', '11'), sentText('05', '13')],
  ],
  [
    'the output of the other direction stops first, and both sides with the finger',
    {
      location: 'z4',
      dayCircuit: { z4: { up: [12], down: [13] } },
      nightCircuit: { z4: { up: [14] } },
      canMessages: outputTexts,
    },
    hold,
    'up',
    [
      sentText('0D', '03'),
      sentText('0C', '01'),
      sentText('0D', '03'),
      sentText('0C', '04'),
      sentText('0C', '03'),
      sentText('0D', '03'),
      sentText('0E', '03'),
    ],
  ],
  [
    'outputs that open and close are driven by the same keys',
    { location: 'z4', dayCircuit: { z4: { open: [12] } }, canMessages: texts },
    tap,
    'up',
    [sentText('0C', '01')],
  ],
  [
    'every part of a mixed shade stops',
    {
      location: 'mixed',
      dayCircuit: { shadeModel: [5], z4: { up: [12], down: [13] }, joggable: [7] },
      z4CanMessages: texts,
    },
    ['press', 'holdRelease'],
    'up',
    [
      '19FEDF00 05 FF C8 85 1E 00 FF FF',
      sentText('0D', '03'),
      sentText('0C', '01'),
      '19FEDF00 07 FF C8 85 1E 00 FF FF',
      '19FEDF00 05 FF 00 04 00 00 FF FF',
      sentText('0C', '03'),
      sentText('0D', '03'),
      '19FEDF00 07 FF 00 04 00 00 FF FF',
    ],
  ],
  [
    'a tapped master of plain shades also tells them of its end',
    { room: 'Front Master', dayCircuit: [5, 6] },
    tap,
    'up',
    [
      '19FEDF00 05 FF C8 85 1E 00 FF FF',
      '19FEDF00 06 FF C8 85 1E 00 FF FF',
      '19FEDF00 05 FF C8 00 1E 00 FF FF',
      '19FEDF00 06 FF C8 00 1E 00 FF FF',
    ],
  ],
  [
    'a held one starts them once, since the same command would stop them',
    { room: 'Front Master', dayCircuit: [5] },
    hold,
    'up',
    ['19FEDF00 05 FF C8 85 1E 00 FF FF', '19FEDF00 05 FF 00 04 00 00 FF FF'],
  ],
  [
    'a master jogs outputs and controllers',
    { room: 'Front Master', location: 'masterJog', dayCircuit: { z4: { up: [20], down: [21] }, joggable: [7] } },
    hold,
    'up',
    [
      '19FEDB00 15 FF 00 03 00 00 FF FF',
      '19FEDB00 14 FF C8 05 1E 00 FF FF',
      '19FEDF00 07 FF C8 85 1E 00 FF FF',
      '19FEDB00 15 FF 00 03 00 00 FF FF',
      '19FEDB00 14 FF C8 01 02 00 FF FF',
      '19FEDF00 07 FF C8 81 02 00 FF FF',
      '19FEDB00 14 FF 00 03 00 00 FF FF',
      '19FEDB00 15 FF 00 03 00 00 FF FF',
      '19FEDF00 07 FF 00 04 00 00 FF FF',
    ],
  ],
  [
    'a master with commands for the group sends those',
    {
      room: 'Front Master',
      hasGroupCommands: true,
      dayCircuit: {
        canMessages: {
          upMessages: { press: ['can,0x19FEDF00,1,1,0,0,0,0,0,0'] },
          downMessages: { press: ['can,0x19FEDF00,1,2,0,0,0,0,0,0'], holdRelease: ['can,0x19FEDF00,1,3,0,0,0,0,0,0'] },
        },
      },
    },
    hold,
    'down',
    ['19FEDF00 01 02 00 00 00 00 00 00', '19FEDF00 01 03 00 00 00 00 00 00'],
  ],
])('%s', async (_, shade, events, way, expected) => {
  // The order counts as much as the content: a tapped master of 5 and 6 starts both before it
  // tells either of the end.
  expect(await finger({ shade }, events, way)).toEqual(expected)
})

// A type with Night in its name applies to the night side only, so `touchstopNight` leaves the day
// side as if no type were set. `touchstop` moves the stop from the end of a hold to the end of a
// tap, and `stop` uses both.
test.each<[stopType: string | undefined, side: Side, stops: CircuitEvent[]]>([
  [undefined, 'dayCircuit', ['holdRelease']],
  ['stop', 'dayCircuit', ['pressRelease', 'holdRelease']],
  ['touchstop', 'dayCircuit', ['pressRelease']],
  ['touchstopNight', 'dayCircuit', ['holdRelease']],
  ['touchstopNightShade', 'nightCircuit', ['pressRelease']],
])('with the stop type %s the %s stops on %s', async (stopType, side, stops) => {
  // Both sides have the same single controller, so a stop is one frame whichever side is touched.
  const shade = { dayCircuit: [5], nightCircuit: [5], canMessages: texts, stopType }
  for (const event of ['pressRelease', 'holdRelease'] as const) {
    // The release comes without a press before it, so the list holds the stop or nothing: length 1
    // or 0.
    expect(await finger({ shade }, [event], 'up', side)).toHaveLength(Number(stops.includes(event)))
  }
})

/** What a key of the page does. */
const keyOf = ({ shadeSvc }: Services, name: string, way: ShadeCommand) =>
  circuitTouch({ press: ['up'], hold: ['up'] }, event => {
    // Makes the same split as `finger`, but asks the service whether the shade is a master. The
    // texts 'up' in the lists above are not what is sent; this callback decides that from `way`.
    if (event === 'press' && !shadeSvc.isMaster(shadeSvc.shades[name]))
      shadeSvc.shadeToggle(name, way, 'dayCircuit', event)
    else shadeSvc.shadeCanMessages(name, event.endsWith('Release') ? 'stop' : way, 'dayCircuit', event)
  })

/**
 * A group has no circuit number to fill the placeholder with, so the 5 is written in beforehand.
 * Its stop then equals that of the other shades in the table.
 */
const textFor5 = (digits: string) => text(digits).map(command => command.replaceAll('{shadeCircuits}', '5'))
/**
 * The stop stands under one kind of release only. `more` can add an empty list for the other kind,
 * which has to count like a missing one, or the shade would run on.
 */
const group = (release: 'pressRelease' | 'holdRelease', more = {}) => ({
  room: 'Front Master',
  hasGroupCommands: true,
  dayCircuit: { canMessages: { upMessages: { press: textFor5('01'), [release]: textFor5('03'), ...more } } },
})

test.each<[what: string, Shade]>([
  ['with texts of its own', { dayCircuit: [5], canMessages: texts }],
  ['on outputs', { location: 'z4', dayCircuit: { z4: { up: [5], down: [] } }, canMessages: texts }],
  ['that stops after a tap', { dayCircuit: [5], canMessages: texts, stopType: 'touchstop' }],
  ['of a group', group('holdRelease')],
  ['of a group that knows no hold', group('pressRelease')],
  ['of a group with an empty list for that', group('pressRelease', { holdRelease: [] })],
])('a shade %s stops when its touch is cut short, however long that was', (_, shade) => {
  // A short and a long touch may end in different releases, and both must lead to a stop, even
  // where the group has a text for only one of them.
  for (const ms of [300, 1100]) {
    const coach = aCoach({ shades: { shade }, shadeButtons: ['front'] })
    const held = touchKey(coach, keyOf(coach, 'shade', 'up'))
    vi.advanceTimersByTime(ms)
    held.cancel()
    // Only the last frame matters, because the ones before it differ from case to case.
    expect(coach.sent.at(-1)).toBe(sentText('05', '03'))
  }
})

test('a shade stops when a second finger comes down elsewhere, though the first one stays', () => {
  const coach = aCoach({ shades: { shade: { dayCircuit: [5] } }, shadeButtons: ['front'] })
  touchKey(coach, keyOf(coach, 'shade', 'up'))
  vi.advanceTimersByTime(600)
  // There is no shade called `none`, so this key sends nothing itself and both expected frames
  // come from the first one.
  touchKey(coach, keyOf(coach, 'none', 'up'))
  expect(coach.sent).toEqual(['19FEDF00 05 FF C8 85 1E 00 FF FF', '19FEDF00 05 FF 00 04 00 00 FF FF'])
})

test.each([0, 40, 150])('no shade runs on after a touch that was cut short, over a link of %i ms', async latency => {
  const { coach, panel } = aSimulatedCoach({ coach: 'shades', latency })
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  await vi.advanceTimersByTimeAsync(10_000)
  // The galley and the door are moved by outputs, which the simulator keeps among its lights.
  // Movement must therefore be looked for in two places.
  const outputs = ['galleyDayDown', 'doorDayDown'].map(name => coach.lights.find(name))
  const isAnyMoving = () => coach.find(Shades).shades.some(({ moves }) => moves) || outputs.some(({ isOn }) => isOn)
  for (const name of ['salon', 'window', 'galley', 'skylight', 'door']) {
    const held = touchKey(panel, keyOf(panel, name, 'down'))
    await vi.advanceTimersByTimeAsync(800)
    // Read before the touch is cut short: without it, a shade that had not started at all would
    // pass as one that stopped.
    const hasMoved = isAnyMoving()
    held.cancel()
    await vi.advanceTimersByTimeAsync(2000)
    expect([name, hasMoved, isAnyMoving()]).toEqual([name, true, false])
  }
})

test('many shades stop with the finger on the key of their master, over a link as slow as in a coach', async () => {
  const { coach, panel } = aSimulatedCoach({ coach: 'shades', latency: 40 })
  const { SocketSvc, shadeSvc } = panel
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))
  await vi.advanceTimersByTimeAsync(10_000)
  const up = Array.from({ length: 8 }, (_, i) => 61 + i)
  // Put straight into the panel's service, as the coach's configuration has no such master. It
  // covers outputs 61 to 68, and with `down` empty no output of the other direction adds stops to
  // the count.
  shadeSvc.shades.all = { shadeName: 'Master', location: 'masterJog', dayCircuit: { z4: { up, down: [] } } }
  const held = touchKey(panel, keyOf(panel, 'all', 'up'))
  await vi.advanceTimersByTimeAsync(6050)
  const told: number[] = []
  // Listening begins just before the finger lifts, so the frames of the six seconds of holding are
  // not counted. `void` drops the number that `push` returns.
  coach.bus.join({ hear: ({ dgn, data }) => void (dgn === 0x1fedb && told.push(data[3])) })
  held.lift()
  await vi.advanceTimersByTimeAsync(5000)
  const [RUN, STOP] = [1, 3]
  // One start that was already on its way may still arrive, but no queue of them. After that, each
  // of the eight outputs gets exactly one stop.
  expect(told.filter(code => code === RUN).length).toBeLessThan(2)
  expect(told.filter(code => code === STOP)).toHaveLength(8)
})

// The starts of a master go out one after another. After 300 ms a cancel drops those still
// waiting, so only shade 1 was told to run, while a lift lets all six go out.
test.each([
  ['none starts after a finger has slipped off', 'cancel', [1]],
  ['all run after a tap', 'lift', [1, 2, 3, 4, 5, 6]],
] as const)('of the shades of a master, over a link as slow as in a coach, %s', async (_, end, running) => {
  const { coach, panel } = aSimulatedCoach({ coach: 'shades', latency: 40 })
  const { SocketSvc, shadeSvc } = panel
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))
  await vi.advanceTimersByTimeAsync(10_000)
  shadeSvc.shades.all = { room: 'All Master', dayCircuit: [1, 2, 3, 4, 5, 6] }
  const run: number[] = []
  // Only 0x85 is recorded, so stops and the frames that tell of the end of a tap do not blur the
  // list.
  coach.bus.join({ hear: ({ dgn, data }) => void (dgn === 0x1fedf && data[3] === 0x85 && run.push(data[0])) })
  const held = touchKey(panel, keyOf(panel, 'all', 'up'))
  await vi.advanceTimersByTimeAsync(300)
  // `as const` on the table keeps 'cancel' and 'lift' as literal types, which lets them name the
  // method here.
  held[end]()
  await vi.advanceTimersByTimeAsync(3000)
  expect(run).toEqual(running)
})
