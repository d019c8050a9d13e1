/*
 * Checks RGB zones run by a controller module of version 1 or 2. The module is reached through
 * three numbered variables, for command, settings and status: the tests report values as the
 * module would, act through the zone or the light controller, and read what was written back.
 * Strips are switched by commands of their own, and brightness goes to dimmer circuits. Several
 * writes are delayed and a fresh setting is shielded for a while, so the steps of the clock matter
 * as much as the order of reports and touches.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../../app/core/gestures'
import type { P8RGB, Rgb } from '../../../classes/Lighting/P8RGB'
import type { P8RGBV2 } from '../../../classes/Lighting/P8RGBV2'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'
import type { Panel } from '../../panel'

const text = (byte: number) => [`can,0x19FFBC00,${byte},0,0,0,0,0,0,0`]
/**
 * Each command has its own first byte, 1 to 4, by which the tests tell what was sent.
 */
const strip = (powerRefName: string) => ({
  powerRefName,
  on: text(1),
  off: text(2),
  hold: text(3),
  holdRelease: text(4),
})

/** A coach with a zone on the controller of the given version, which has reported the numbers of its variables. */
function withZone(version: 1 | 2, fields = {}) {
  // The zone finds its variables by name: "salon" in the middle has to match its key in the
  // configuration below.
  const variable = (kind: string) => ({ refName: `rgb_salon_${kind}`, type: `P8RGBV${version}` })
  const coach = aCoach({
    circuits: {
      agsStatus: { circuits: { 60: variable('command'), 61: variable('settings'), 62: variable('status') } },
      dcDim: { circuits: { 7: { refName: 'floor' }, 8: { refName: 'ceiling' } } },
    },
    [`p8rgbv${version}`]: { salon: { strips: { a: strip('floor'), b: strip('ceiling') }, ...fields } },
  })
  const { lightSvc, receive, sent } = coach
  const { zones } = (version === 1 ? lightSvc.rgbLights : lightSvc.rgbLightsV2) as { zones: Record<string, P8RGB> }
  // A value is split into two bytes, low first: 0x0314 is received as 14 03.
  const report = (variable: number, value: number) => receive('15FCE', [variable, 0, value & 0xff, value >> 8])
  report(60, 0)
  report(61, version === 1 ? 64 : 20)
  report(62, 0)
  return Object.assign(coach, {
    report,
    zone: zones.salon as P8RGBV2,
    /** What was written to the variables of the zone since the last look, as "60 030D". */
    written() {
      // Takes out all frames but keeps those ending in D1 EA, the writes; others, such as those
      // ending in D3 FF, are dropped.
      const writes = sent.splice(0).filter(frame => frame.endsWith('D1 EA'))
      // Swaps the two value bytes, so that the result reads high byte first.
      return writes.map(frame => frame.replace(/^19FED900 FF 96 (..) 0F (..) (..) D1 EA$/, '$1 $3$2'))
    },
  })
}

// Red is in the lowest five bits. Version 1 has six bits for green: 165 of 255 becomes 40 of 63,
// and 40 × 32 + 31 is 0x051F. Version 2 has five: 20 of 31, and 20 × 32 + 31 is 0x029F.
test.each<[version: 1 | 2, Rgb, value: string]>([
  [1, [255, 165, 0], '051F'],
  [2, [255, 165, 0], '029F'],
  [2, [255, 255, 255], '7FFF'],
])('version %i writes the colour %o as %s, and again as it was reported', (version, color, value) => {
  const { report, sent, written, zone } = withZone(version)
  zone.sendUpdatedStatus(...color)
  expect(sent[1]).toBe('19FED900 FF 96 3E 0F FF FF D3 FF')
  expect(written()).toEqual([`3E ${value}`])
  report(62, Number.parseInt(value, 16))
  // Without a colour the zone writes the reported one, which must survive the way to a colour and
  // back unchanged.
  zone.sendUpdatedStatus()
  expect(written()).toEqual([`3E ${value}`])
})

// The high byte carries the value, the low byte what it is for. In version 2 transition 3 is
// followed by 0, hence 0019. The speed goes into one byte, so 300 is refused.
test.each<[what: string, version: 1 | 2, act: (zone: P8RGBV2, panel: Panel) => void, written: string[]]>([
  ['a mode with the present transition', 1, zone => zone.changeMode(1), ['3C 030D']],
  ['the speed before', 1, zone => zone.updateRGBIndex(false, 'frequency'), ['3C 2011']],
  ['the first speed after the last', 1, zone => zone.updateRGBIndex(true, 'frequency'), ['3C 0111']],
  ['the next transition, after the last the first', 2, zone => zone.updateRGBIndex(true, 'transition'), ['3C 0019']],
  ['a speed in half seconds', 2, (zone, { lightControl }) => lightControl.processFreqChange(zone), ['3C 1421']],
  ['no speed that the slider does not know', 2, zone => zone.sendUpdatedCommand('freq', zone.freqArr[-1] * 2), []],
  ['no speed that a byte does not hold', 2, zone => zone.sendUpdatedCommand('freq', 300), []],
  [
    'a colour between two others',
    2,
    (zone, { lightControl }) => {
      Object.assign(zone.sliders, { rgb: 75, saturation: 100 })
      lightControl.processSliderChangeV2(zone)
      // The slider moves first, yet the mode is written before the colour.
      zone.changeMode(0)
    },
    ['3C 0318', '3E 7FFF'],
  ],
])('a page sends %s', (_, version, act, expected) => {
  const coach = withZone(version)
  // Gives the zone a present transition or speed, from which the steps in the table go on.
  coach.report(61, version === 1 ? 0x0340 : 0x0314)
  act(coach.zone, coach)
  // Some writes wait, so the clock has to move before they can be seen.
  vi.advanceTimersByTime(50)
  expect(coach.written()).toEqual(expected)
})

test('a speed that was just set stands for six seconds, and then counts as the module has it', () => {
  const { choices, lightControl, report, sent, zone } = withZone(2)
  const releaseOn = (frequency: number) => {
    choices.slide(zone, { frequency })
    lightControl.processFreqChange(zone)
    vi.advanceTimersByTime(50)
  }
  zone.changeMode(1)
  report(61, 20)
  releaseOn(2)
  vi.advanceTimersByTime(5000)
  // A second release within the six seconds starts them anew. The first would have run out during
  // the wait below, and a request would show up in `sent`.
  releaseOn(3)
  sent.length = 0
  vi.advanceTimersByTime(5990)
  // This report comes 10 ms too early and has to be ignored, so the speed stays at 3.
  report(61, 4)
  expect([zone.frequency, sent]).toEqual([3, []])
  vi.advanceTimersByTime(10)
  expect(sent).toEqual(['19FED900 FF 96 3D 0F FF FF D3 FF'])
  report(61, 7)
  // The shield is over and the report counts; the slider has no place for this speed and shows -1.
  expect(zone.frequency).toBe(-1)
})

test('the sliders of the first version darken and lighten a colour before it is sent', () => {
  const { lightControl, sent, zone } = withZone(1)
  Object.assign(zone.sliders, { rgb: 300, saturation: 50 })
  lightControl.processSliderChange(zone)
  expect([zone.sliderRed, zone.sliderGreen, Math.round(zone.sliderBlue)]).toEqual([0, 127.5, 85])
  // Working out the colour leaves it on the zone; sending is a separate step.
  expect(sent).toEqual([])
})

test.each<[version: 1 | 2, color: number, white: number, places: number[]]>([
  [1, 0x794f, 0xffff, [500, 52, 33]],
  [2, 0x2a9f, 0x7fff, [71, 32, 0]],
])('sliders of version %i go to a reported colour, but not from under a finger', (version, color, white, places) => {
  const { report, zone } = withZone(version)
  const sliders = () => Object.values(zone.sliders).map(Math.round)
  // White comes second and leaves the sliders where the colour had put them.
  for (const reported of [color, white]) {
    report(62, reported)
    expect(sliders()).toEqual(places)
  }
  zone.moveSlider('saturation', 90)
  report(62, color)
  // The saturation stays at the 90 of the finger, while the other two follow the report.
  expect(sliders()).toEqual([places[0], 90, places[2]])
})

test('brightness goes to the circuits of the zone, or else to those of its strips', () => {
  const brightness = (fields: object, dimmingValue: number) => {
    const { lightControl, sent, zone } = withZone(2, fields)
    zone.dimmingValue = dimmingValue
    lightControl.adjustDimmingViaSlider(zone)
    return sent
  }
  // The slider runs downwards: 0 is full level, C8 or 200, and position 19 leaves 10, or 0A. At 20
  // nothing is sent. Circuits 7 and 8 are found through the power names of the strips.
  expect(brightness({}, 0)).toEqual(['19FEDB00 07 FF C8 00 FF 00 FF FF', '19FEDB00 08 FF C8 00 FF 00 FF FF'])
  expect(brightness({ brightnessSliderCircuits: [9] }, 19)).toEqual(['19FEDB00 09 FF 0A 00 FF 00 FF FF'])
  expect(brightness({}, 20)).toEqual([])
})

test('a strip is dimmed while it is held and stays on; the zone switches off what is on, also by a quick second touch', () => {
  const { RootState, lightControl, sent, zone } = withZone(2)
  const { a } = zone.strips
  const bytes = () => sent.splice(0).map(frame => Number(frame.split(' ')[1]))
  const master = () => {
    lightControl.rgbZoneMaster(zone)
    return bytes()
  }
  // No status arrives between these two touches, so the second can switch off only because the
  // zone remembers the first.
  expect([master(), master()]).toEqual([
    [1, 1],
    [2, 2],
  ])
  RootState.circuits.floor.state = true
  // One strip is reported as lit, and the master switches off that one instead of switching the
  // other on.
  expect(master()).toEqual([2])

  lightControl.p8RGBTouchEvent(a, 'hold')
  vi.advanceTimersByTime(500)
  lightControl.p8RGBTouchEvent(a, 'hold')
  lightControl.p8RGBTouchEvent(a, 'holdRelease')
  vi.advanceTimersByTime(500)
  // The repeated hold adds no second 3, and after the release no "off" follows.
  expect(bytes()).toEqual([3, 4])
})

test('a strip without an end for a hold goes off only if the finger itself has left', () => {
  const coach = withZone(2, { strips: { a: { powerRefName: 'floor', hold: text(3), off: text(2) } } })
  coach.RootState.circuits.floor.state = true
  coach.sent.length = 0
  // A cancelled touch sends the hold alone (03); lifting the finger sends "off" (02) after it.
  // Both last 1.5 s, so that they count as holds.
  for (const end of ['cancel', 'lift'] as const) {
    const key = circuitTouch(coach.zone.strips.a, event =>
      coach.lightControl.p8RGBTouchEvent(coach.zone.strips.a, event),
    )
    const held = touchKey(coach, key)
    vi.advanceTimersByTime(1500)
    held[end]()
  }
  expect(coach.sent.map(frame => frame.slice(9, 11))).toEqual(['03', '03', '02'])
})

test('an empty strip costs a zone nothing', () => {
  // Both calls have to get past the null in place of strip a.
  const { lightControl, lightSvc, zone } = withZone(2, { strips: { a: null, b: strip('ceiling') } })
  expect([lightSvc.showP8RGBZone(zone), lightControl.checkZoneActive(zone)]).toEqual([true, false])
})

test('quick touches step the show and switch it, whatever the module still reports', () => {
  const { report, written, zone } = withZone(2)
  const touches = [
    () => zone.updateRGBIndex(true, 'transition'),
    () => zone.updateRGBIndex(true, 'transition'),
    () => zone.changeMode(1 - zone.mode),
    () => zone.changeMode(1 - zone.mode),
  ]
  for (const touch of touches) {
    touch()
    // These reports still show transition 0. If they counted, the second touch would write 0119
    // again instead of 0219.
    report(60, 0)
    report(61, 20)
  }
  // The high byte is the transition, and the lowest bit is the mode: 0219 becomes 0218 and then
  // 0219 again.
  expect(written()).toEqual(['3C 0119', '3C 0219', '3C 0218', '3C 0219'])
})
