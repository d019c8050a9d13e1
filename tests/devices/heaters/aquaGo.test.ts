/*
 * Checks the AquaGo water heater from its reports to the commands it is sent. anAquaGo gives the
 * coach, the heater and says, which plays a report; save on the heater or on its page then puts
 * frames into sent. Set points travel in whole degrees Celsius counted from -273, whatever unit is
 * shown, so many expectations rest on rounding. Repeats and silence run on fake time, which the
 * tests advance themselves.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../../coach'

const document = { aquaGo: true, DGN: { status: { WATERHEATER_STATUS: 'FFF7' } } }
const [ECO, COMFORT] = [1, 2]
/** A set point as the heater reports it, low byte first: 49 °C, in 32ths of a degree and in tenths. */
const HOTTEST = [0x40, 0x28]
/**
 * Low byte first this is 0x0C94, or 3220 tenths: 322 less 273 gives 49. HOTTEST is 0x2840, or
 * 10304, and 10304 / 32 is 322 as well.
 */
const HOTTEST_IN_TENTHS = [0x94, 0x0c]

/** A coach with an AquaGo; what it says is mode, set point and faults. */
function anAquaGo(tempUnits: 'Fahrenheit' | 'Celsius' = 'Fahrenheit') {
  const coach = aCoach(document, { stored: { tempUnits } })
  const says = (mode: number, setPoint: number[], faults = 0) =>
    coach.receive('1FFF7', [1, mode, ...setPoint, 0xff, 0xff, 0xff, faults])
  const { aquaGoHeater } = coach.tankSvc
  if (!aquaGoHeater) throw new Error('The coach has no AquaGo')
  return Object.assign(coach, { heater: aquaGoHeater, says })
}

test.each([
  ['Fahrenheit', HOTTEST, 120],
  ['Celsius', HOTTEST, 49],
  ['Fahrenheit', HOTTEST_IN_TENTHS, 120],
  ['Celsius', HOTTEST_IN_TENTHS, 49],
  ['Fahrenheit', [0x00, 0x28], 117],
  ['Celsius', [0x20, 0x27], 40],
  ['Celsius', [0xfe, 0xff], 'Unknown'],
] as const)('in %s it reports the set point %j as %s', (tempUnits, bytes, setPoint) => {
  const { heater, says } = anAquaGo(tempUnits)
  says(COMFORT, [...bytes])
  expect([heater.operatingMode, heater.trumaSetPoint, heater.errorMessage]).toEqual(['Comfort', setPoint, ''])
})

test('two degrees Fahrenheit that are one to the heater are the same set point', () => {
  const { heater, says, sent } = anAquaGo()
  says(COMFORT, [0x20, 0x28])
  expect(heater.trumaSetPoint).toBe(118)
  // The report 0x2820 is 48 °C, shown as 118 °F. 119 °F is 48.3 °C and rounds to the same 48, so
  // there is nothing to send.
  heater.save(119, 'Comfort')
  expect(sent).toEqual([])
})

test('a set point goes out three times, and again after 3 s unless the heater has followed', () => {
  const { heater, says, sent } = anAquaGo()
  // 116 °F rounds to 47 °C, and (47 + 273) * 32 is 0x2800, sent as 00 28.
  const command = '19FFF600 C8 02 00 28 FF FF FF FF'
  heater.save(116, 'Comfort')
  expect(sent).toEqual(Array(3).fill(command))
  expect(heater.asked?.degrees).toBe('116°F')
  vi.advanceTimersByTime(3000)
  expect(sent).toEqual(Array(6).fill(command))
  // Ten seconds after the save the request is dropped, even though the heater never followed.
  vi.advanceTimersByTime(7000)
  expect(heater.asked).toBeUndefined()

  heater.save(116, 'Comfort')
  // A report with another mode and set point leaves the request open. Only the one that matches
  // both ends it, and with it the repeat: 6 frames from before and 3 from this save make 9.
  says(ECO, HOTTEST)
  expect(heater.asked).toBeDefined()
  says(COMFORT, [0x00, 0x28])
  expect(heater.asked).toBeUndefined()
  vi.advanceTimersByTime(3000)
  expect(sent).toHaveLength(9)
})

test('a newer heater gets its set point in tenths, also while it reports none', () => {
  const { heater, says, sent } = anAquaGo('Celsius')
  says(COMFORT, HOTTEST_IN_TENTHS)
  // This report holds no set point, so the unit must be remembered from the one before. 45 °C is
  // 318, or 3180 tenths: 0x0C6C.
  says(0, [0xff, 0xff])
  heater.save(45, 'Eco')
  expect(sent[0]).toBe('19FFF600 C8 01 6C 0C FF FF FF FF')
})

test('whoever changes his mind before the heater follows gets his way', () => {
  const { aquaGoCtrl, heater, says, sent } = anAquaGo()
  says(ECO, HOTTEST)
  heater.save(113, 'Comfort')
  // Its page goes on from what was asked for, not from what is about to change.
  aquaGoCtrl.open()
  // One step down from the requested 113 is 112 °F, or 44 °C, sent as 0x27A0. From the reported
  // 120 it would have come to 48 °C.
  aquaGoCtrl.step(-1)
  aquaGoCtrl.save()
  expect(sent.at(-1)).toBe('19FFF600 C8 02 A0 27 FF FF FF FF')
  // This is just what the heater still reports, but it must go out all the same, since the open
  // request would otherwise win.
  heater.save(120, 'Eco')
  expect(sent.at(-1)).toBe('19FFF600 C8 01 40 28 FF FF FF FF')
})

test('after a change of units the set point is the same, and so is what goes out', () => {
  const { aquaGoCtrl, heater, hvacSvc, says, sent } = anAquaGo()
  says(COMFORT, [0x20, 0x27])
  aquaGoCtrl.open()
  aquaGoCtrl.step(1)
  expect(aquaGoCtrl.getCurrentSetPoint()).toBe(105)
  // 105 °F is 40.6 °C, yet the page now reads 40 like the heater. The next step is one degree
  // Celsius, so 41 goes out.
  hvacSvc.changeTempUnits()
  expect([heater.trumaSetPoint, aquaGoCtrl.getCurrentSetPoint()]).toEqual([40, 40])
  aquaGoCtrl.step(1)
  aquaGoCtrl.save()
  expect(sent[0]).toBe('19FFF600 C8 02 40 27 FF FF FF FF')
})

// Several faults may be set at once, and one text is chosen: 0xc8 contains the bits of 0xc0 but
// reads as busy. Mode 8 comes before the busy text, while isBusy stays true.
test.each([
  [COMFORT, 0xc8, 'Controller Busy', true],
  [COMFORT, 0xc0, 'Response', false],
  [COMFORT, 0x80, 'Heat Error', false],
  [8, 0x08, 'Decalcification Mode', true],
])('in mode %i the faults %i mean %s', (mode, faults, error, isBusy) => {
  const { heater, says } = anAquaGo()
  says(mode, HOTTEST, faults)
  expect([heater.errorText, heater.isBusy]).toEqual([error, isBusy])
  expect(heater.errorMessage).toContain('AquaGo')
})

test('the expressions of configurations ask for it by names of their own', () => {
  const { evalSvc, heater, says } = anAquaGo()
  says(ECO, HOTTEST, 0x08)
  heater.save(113, 'Comfort')
  const names = ['waterHeaterMode', 'waterHeaterError', 'waterHeaterAttempt', 'attemptToSetDegrees']
  expect(names.map(name => evalSvc.eval(`tankSvc.aquaGoHeater.${name}`))).toEqual([
    'Eco',
    'Controller Busy',
    true,
    '113°F',
  ])
  expect(evalSvc.eval('tankSvc.aquaGoActiveLight && !hvacSvc.noAction')).toBe(true)
})

test('it is gone after 35 s without a word, and back with the next', () => {
  const { heater, says } = anAquaGo()
  const silent = 'No communication from the AquaGo detected.'
  expect(heater.errorMessage).toBe(silent)
  says(COMFORT, HOTTEST)
  // The second report starts the 35 s anew, so the heater is still there 64 s after the first.
  vi.advanceTimersByTime(30_000)
  says(COMFORT, HOTTEST)
  vi.advanceTimersByTime(34_000)
  expect([heater.errorMessage, heater.operatingMode]).toEqual(['', 'Comfort'])
  vi.advanceTimersByTime(1000)
  expect([heater.errorMessage, heater.operatingMode, heater.trumaSetPoint]).toEqual([silent, 'Unknown', 'Unknown'])
  says(COMFORT, HOTTEST)
  expect(heater.errorMessage).toBe('')
})

test('a heater that another configuration replaces is not asked again', () => {
  const { configLoaderSvc, heater, sent } = anAquaGo()
  heater.save(110, 'Comfort')
  configLoaderSvc.populateData({ data: aDocument(document) })
  // This drops the frames of the save itself. The 10 s that follow cover the moment of its repeat
  // after 3 s.
  sent.length = 0
  vi.advanceTimersByTime(10_000)
  expect(sent.filter(frame => frame.startsWith('19FFF600'))).toEqual([])
})
