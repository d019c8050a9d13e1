/*
 * Feeds raw frames into a test coach and checks what the lighting service makes of its RGB zones.
 * Reports go in through receive and change the zone objects in place, and commands come back as
 * hex text in sent. A zone on dimmers is worked out from several outputs, while a zone with a
 * controller takes its colour from a single message. The last two tests cover which zone is on
 * view and how variables reach the zone of a module.
 */
import { expect, test, vi } from 'vitest'
import type { P8RGBV1 } from '../../../classes/Lighting/P8RGBV1'
import { aCoach } from '../../coach'

const color = (red: number, green: number, blue: number) => ({
  buttonColor: 'white',
  rgbPercentage: { red, green, blue },
})

/** A coach with a zone on the dimmer outputs 1 to 4, and one on an RGB controller of its own. */
function withZones() {
  // The index plus one is the output number, so power is output 4 and frontRgbPower, which feeds
  // the strip, is output 5.
  const channels = ['red', 'green', 'blue', 'power', 'frontRgbPower'].map((refName, i) => [
    i + 1,
    { refName, type: 'light', room: 'rgb' },
  ])
  return aCoach({
    circuits: {
      dcDim: { circuits: Object.fromEntries(channels) },
      dcLoad: {
        circuits: {
          1: { refName: 'zone1Opt', type: 'option', hide: true },
          2: { refName: 'zone2Opt', type: 'option' },
        },
      },
    },
    rgb: {
      zone1: {
        refName: 'zone1Opt',
        name: 'Front RGB',
        messagePGN: '0x19FEDB00',
        rgbCircuits: { red: 1, green: 2, blue: 3, power: 4 },
        colors: { white: color(100, 100, 100), purple: color(50, 0, 100) },
        strips: { front: { refName: 'frontRgbPower', name: 'Front' } },
        alternatePower: 'frontRgbPower',
      },
      zone2: {
        refName: 'zone2Opt',
        name: 'Rear RGB',
        colors: { red: { buttonColor: 'red', message: ['can,0x19ACE500,0x02,0x01,0x00,0x00,0x00,0x00,0x00,0x00'] } },
        show: [],
      },
    },
  })
}

test('a zone on dimmers shows the colour that their levels make', () => {
  const { RootState, receive, lightSvc } = withZones()
  const { zone1 } = lightSvc.rgbZones()
  // Levels in a report count half percents: 200 is full, and 100 is the 50 percent red of purple.
  const dim = (output: number, level: number) => receive('1FEDA', [output, 255, level, 0, 255, 0, level ? 4 : 0])
  dim(4, 200)
  expect(zone1).toMatchObject({ state: true, lastColor: 'white' })
  dim(1, 100)
  expect(zone1.lastColor).toBe('white')
  dim(2, 0)
  expect(zone1.lastColor).toBe('purple')
  // 102 is 51 percent, which none of the listed colours has, and the zone still shows purple.
  dim(1, 102)
  expect(zone1.lastColor).toBe('purple')

  dim(5, 1)
  expect(zone1).toMatchObject({ altState: true, strips: { front: { state: true } } })
  dim(4, 0)
  expect(zone1.state).toBe(false)

  RootState.circuits.power.type = 'rgb'
  dim(4, 200)
  dim(1, 0)
  expect(zone1.state).toBe(true)
})

test.each([
  ['a colour', [2, 0, 0, 0, 0, 5, 0, 1], { lastColor: 'aqua', state: true, showRunning: false }],
  ['a colour show', [2, 0, 0, 0, 0, 2, 0, 2], { lastColor: 'red', state: true, showRunning: true }],
  ['nothing', [2, 0, 0, 0, 0, 0, 0, 0], { lastColor: '', state: false, showRunning: false }],
  ['another zone', [3, 0, 0, 0, 0, 5, 0, 1], {}],
])('a zone with a controller reports %s', (_, data, expected) => {
  const { receive, lightSvc } = withZones()
  // The zone is changed in place, so without a copy both sides would be the same object and the
  // row that expects no change could not fail.
  const before = structuredClone(lightSvc.rgbZones().zone2)
  receive('1ACE6', data)
  expect(lightSvc.rgbZones().zone2).toEqual({ ...before, ...expected })
})

test('a colour is sent channel by channel, or as the controller takes it', () => {
  const { lightSvc, sent } = withZones()
  const { zone1, zone2 } = lightSvc.rgbZones()
  lightSvc.toggleRgbColor('purple', zone1)
  lightSvc.toggleRgbColor('red', zone2)
  // Commands carry whole percents, unlike the reports: purple is 0x32 (50) red, 0 green and 0x64
  // (100) blue. The channel at 0 goes out with 03 where the others have 01.
  expect(sent).toEqual([
    '19FEDB00 01 FF 32 01 FF 00 FF FF',
    '19FEDB00 02 FF 00 03 FF 00 FF FF',
    '19FEDB00 03 FF 64 01 FF 00 FF FF',
    '19ACE500 02 01 00 00 00 00 00 00',
  ])
  // The dimmer zone takes its new colour at once, while the other has none until its controller
  // reports one.
  expect([zone1.lastColor, zone2.lastColor]).toEqual(['purple', undefined])
})

test('the zone on view is one that the coach shows', () => {
  const { RootState, lightSvc } = withZones()
  expect([lightSvc.hasPowerButton, lightSvc.rgbHasShowButton, lightSvc.showRGBTab()]).toEqual([false, true, true])
  expect([lightSvc.numRGBStrips, lightSvc.currentRgbZone]).toEqual([1, 'zone2'])
  RootState.circuits.zone1Opt.hide = false
  // The flag was changed directly, so the count is taken anew by hand. The view stays on zone2
  // although zone1 is now available.
  lightSvc.checkNumRGBs()
  expect([lightSvc.numRGBStrips, lightSvc.currentRgbZone]).toEqual([2, 'zone2'])
})

test('a zone of the module gets its variables', () => {
  const variable = (kind: string) => ({ refName: `rgb_Front_${kind}`, type: 'P8RGBV1' })
  const { receive, lightSvc } = aCoach({
    circuits: {
      agsStatus: { circuits: { 60: variable('command'), 61: variable('settings'), 62: variable('Status') } },
    },
    p8rgbv1: { front: { name: 'Front', strips: {} } },
  })
  const { zones } = lightSvc.rgbLights as { zones: Record<string, P8RGBV1> }
  const calls = (['processCommand', 'processSettings', 'processColorStatus'] as const).map(name =>
    vi.spyOn(zones.front, name),
  )
  // Values come low byte first, so 0x34, 0x12 is 0x1234.
  const report = () => [60, 61, 62].map(number => receive('15FCE', [number, 0x0f, 0x34, 0x12]))
  report()
  // This flag holds back the colour status alone; commands and settings still come through, which
  // gives them two calls each and the status one.
  zones.front.receiveColorStatus = false
  report()
  expect(calls.map(({ mock }) => mock.calls)).toEqual([
    [
      [0x1234, 60],
      [0x1234, 60],
    ],
    [
      [0x1234, 61],
      [0x1234, 61],
    ],
    [[0x1234, 62]],
  ])
})
