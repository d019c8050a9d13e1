/*
 * Drives a Truma combi heater through the frames of its water and air heater and checks what it
 * shows and sends. Reports set the state, while touches and set point steps send commands and show
 * their result before the heater confirms it. Temperatures arrive as two bytes, low one first, in
 * steps of 1/32 °C counted from -273 °C. The time limits run on the fake clock.
 */
import { expect, test, vi } from 'vitest'
import type { Truma } from '../../../classes/Heaters/Truma'
import { aCoach } from '../../coach'

const turnOn = '19FEF900 C8 F2 FF FF FF FF FF FF'
const [OFF, ON] = [0xf0, 0xf2]

/**
 * The conditions are evaluated against the heater's own state. One that leads nowhere, such as
 * nothing.of.the.kind, just doesn't hold. The commands exclude each other, so a touch sends the
 * one that changes the current state.
 */
const zone = {
  type: 'externalDevice',
  device: 'truma',
  zone: '0',
  messages: [
    { conditional: 'manualMode', text: 'In use' },
    { conditional: 'nothing.of.the.kind', text: 'Broken' },
    { conditional: 'faultFlags.combineError && manualMode', text: 'Error', ableToSendCan: true },
  ],
  airHeater: {
    commands: {
      off: { condition: "airHeater.stateDisplay === 'ON'", messages: ['can,0x19FEF900,C8,F0,FF,FF,FF,FF,FF,FF'] },
      on: { condition: "airHeater.stateDisplay === 'OFF'", messages: ['can,0x19FEF900,C8,F2,FF,FF,FF,FF,FF,FF'] },
    },
  },
}

/** A coach with a combi heater, which says what its water heater does, and what its air heater is set to. */
function aCombi(tempUnits: 'Fahrenheit' | 'Celsius' = 'Fahrenheit') {
  const coach = aCoach(
    { Hvac: { combi: zone }, hvacButtons: ['combi'], DGN: { status: { WATERHEATER_STATUS: 'FFF7' } } },
    { stored: { tempUnits } },
  )
  return Object.assign(coach, {
    heater: coach.hvacSvc.externalDevice as Truma,
    // Both helpers put the number in front that the heater reports under: 1 for water, 200 for
    // air.
    water: (...bytes: number[]) => coach.receive('1FFF7', [1, ...bytes]),
    air: (state: number, low: number, high: number) => coach.receive('1FFE2', [200, state, 0xff, low, high]),
  })
}

test('it tells what it burns, how warm the water gets and who uses it', () => {
  const { heater, water } = aCombi()
  water(1, 0xa0, 0x29, 0x00, 0x08, 0x00, 0x03)
  expect(heater).toMatchObject({
    operatingMode: 'COMBUSTION',
    manualMode: true,
    waterHeater: { stateDisplay: 'HOT' },
    energyMode: { stateDisplay: 'MIX1' },
  })
})

// The bytes 0xc3 and 0x24 make 0x24c3, or 9411. Divided by 32 and less 273 that is about 21.1 °C,
// shown as 70 °F. In Celsius 4.5 still reads as a set point, but 4 reads as OFF, although the
// heater reports itself on in each row.
test.each([
  ['Fahrenheit', 0xc3, 0x24, 70],
  ['Fahrenheit', 0x00, 0x22, 'OFF'],
  ['Celsius', 0xd0, 0x24, 21.5],
  ['Celsius', 0xb0, 0x22, 4.5],
  ['Celsius', 0xa0, 0x22, 'OFF'],
] as const)('in %s the set point %i, %i reads as %s', (tempUnits, low, high, setPoint) => {
  const { air, heater } = aCombi(tempUnits)
  air(ON, low, high)
  expect([heater.airHeater.stateDisplay, heater.setPoint]).toEqual(['ON', setPoint])
})

test.each([
  // 85 °F and 29.5 °C, then the highest
  ['Fahrenheit', 0xcf, 0x25, 86, 'E0 25'],
  ['Celsius', 0xd0, 0x25, 30, 'E0 25'],
] as const)('in %s its set point steps to the highest and no further', (tempUnits, low, high, highest, bytes) => {
  const { air, heater, sent } = aCombi(tempUnits)
  air(ON, low, high)
  heater.setPointUp()
  heater.setPointUp()
  // One frame for two steps: the second finds the set point at its highest, 30 °C or 86 °F
  // (0x25e0), and sends nothing.
  expect([heater.setPoint, sent]).toEqual([highest, [`19FEF900 C8 F2 FF ${bytes} FF FF FF`]])
})

test('while it is stepped, an older report puts nothing back, and the last one counts in the end', () => {
  const { air, heater } = aCombi()
  air(ON, 0xc3, 0x24)
  // Each step is followed by a report that still says 70, as if sent before the heater had heard
  // of the step.
  const shown = [70, 71].map(() => {
    heater.setPointUp()
    air(ON, 0xc3, 0x24)
    return heater.setPoint
  })
  expect(shown).toEqual([71, 72])
  // After 3 s without a step the latest report is taken over, so an unconfirmed 72 falls back to
  // 70.
  vi.advanceTimersByTime(3000)
  expect(heater.setPoint).toBe(70)
})

test('from off, a step up turns it on', () => {
  const { air, heater, sent } = aCombi()
  air(OFF, 0x00, 0x22)
  // Down does nothing while the heater is off; the single command below comes from the step up.
  heater.setPointDown()
  heater.setPointUp()
  expect(sent).toEqual([turnOn])
})

test('a change of units shows at once in its set point', () => {
  const { air, heater, hvacSvc } = aCombi()
  air(ON, 0xc3, 0x24)
  const before = heater.setPoint
  hvacSvc.changeTempUnits()
  expect([before, heater.setPoint]).toEqual([70, 21])
})

test('it is gone after 35 s without a word, and back with the next', () => {
  const { heater, water } = aCombi()
  const messages = [34_000, 35_000].map(ms => {
    // Each round starts with a frame, which begins the 35 s anew. That is why the 34 s of the
    // first round don't add to the second.
    water(0, 0, 0, 0, 0, 0, 0)
    const first = heater.currentMessage
    vi.advanceTimersByTime(ms)
    return [first, heater.currentMessage]
  })
  expect(messages).toEqual([
    ['Ready', 'Ready'],
    ['Ready', 'No communication from the Truma detected.'],
  ])
})

test('the last message that holds is shown, and decides whether a touch sends anything', () => {
  const { externalHvacDeviceCtrl, heater, sent, water } = aCombi()
  const seen = [0x00, 0x08, 0x88].map(faults => {
    water(0, 0, 0, 0, faults, 0, 0)
    // Empties the log in place, since the coach goes on writing to this same array. For that
    // reason the result below has to keep a copy.
    sent.length = 0
    externalHvacDeviceCtrl.press('airHeater')
    return [heater.currentMessage, [...sent]]
  })
  // The value 0x08 sets manual mode alone, and 0x88 the combined error too, so that two messages
  // hold and the later one wins. In use blocks the touch because it lacks ableToSendCan; with no
  // message in force the touch goes through.
  expect(seen).toEqual([
    ['Ready', [turnOn]],
    ['In use', []],
    ['Error', [turnOn]],
  ])
})
