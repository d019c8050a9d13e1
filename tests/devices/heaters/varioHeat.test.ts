/*
 * Plays a VarioHeat over the bus and checks what the service and its page make of its words, and
 * which frames go out in return. A helper builds the coach, opens the page's controller and adds a
 * function that speaks as the heater. The tests let it speak, act through the heater or the
 * controller, and then read the state or `sent`, where outgoing frames gather. The clock moves by
 * vi.advanceTimersByTime, so the order of statuses, saves and waiting is part of what is checked.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'

/**
 * These serve in both directions: as the state byte of a status, and as the second byte of a
 * command.
 */
const [OFF, ON] = [0xf0, 0xf2]
const [GAS, ELECTRIC] = [1, 2]
/** Set points as the heater reports them, in tenths of a degree, low byte first. */
const [SEVENTY, FREEZING] = [
  [0x7d, 0x0b],
  [0xaa, 0x0a],
]

/** A coach with a VarioHeat whose thermostat is number 201; what it says is its state, set point, mode and faults. */
function aVarioHeat(tempUnits: 'Fahrenheit' | 'Celsius' = 'Fahrenheit', zone: object = {}) {
  // The fields of a test are spread last, so they can add to the heater's zone or override its
  // defaults.
  const coach = aCoach(
    { varioHeatZone: 'heater', Hvac: { heater: { type: 'basic', zone: '201', ...zone }, front: { zone: '1' } } },
    { stored: { tempUnits } },
  )
  const says = (state: number, setPoint: number[], mode = 0, faults = 0) =>
    coach.receive('1FFE2', [201, state, 0, ...setPoint, 0, mode, faults])
  const { varioHeat } = coach.hvacSvc
  if (!varioHeat) throw new Error('The coach has no VarioHeat')
  coach.varioHeatCtrl.open()
  return Object.assign(coach, { heater: varioHeat, ctrl: coach.varioHeatCtrl, says })
}

test.each([
  ['Fahrenheit', ON, SEVENTY, GAS, ['GAS', 70, '70°F']],
  ['Celsius', ON, SEVENTY, ELECTRIC, ['ELECTRIC', 21, '21°C']],
  ['Fahrenheit', OFF, SEVENTY, GAS, ['OFF', 70, '']],
  ['Fahrenheit', ON, FREEZING, GAS, ['GAS', 'OFF', '']],
  ['Celsius', ON, FREEZING, GAS, ['GAS', 'OFF', '']],
  ['Celsius', ON, [0xfe, 0xff], GAS, ['GAS', 'Unknown', '']],
] as const)('in %s the status %i, %j, %i reads as %j', (tempUnits, state, setPoint, mode, expected) => {
  const { heater, says } = aVarioHeat(tempUnits)
  says(state, [...setPoint], mode)
  expect([heater.operatingMode, heater.trumaSetPoint, heater.getTrumaSetPoint()]).toEqual(expected)
})

// Set points count tenths of a degree Celsius from a base of 273: 22 °C is 2950, or 0x0B86, and
// goes out as 86 0B; 70 °F is 21.1 °C, hence 2941 and 7D 0B. Switching off sends zeros there, even
// with 22 chosen.
test.each([
  ['Fahrenheit', 'GAS', 70, 'C8 F2 00 7D 0B 09 01 FF'],
  ['Celsius', 'BOTH', 22, 'C8 F2 00 86 0B 09 04 FF'],
  ['Celsius', 'OFF', 22, 'C8 F0 00 00 00 09 00 FF'],
] as const)('in %s, %s at %i goes out as %s', (tempUnits, mode, setPoint, bytes) => {
  const { heater, says, sent } = aVarioHeat(tempUnits)
  says(ON, FREEZING, ELECTRIC)
  heater.save(setPoint, mode)
  // One save sends the same frame three times before any time has passed.
  expect(sent).toEqual(Array(3).fill(`19FEF900 ${bytes}`))
})

test('a status from before the change does not count as an answer', () => {
  const { heater, says, sent } = aVarioHeat()
  says(ON, SEVENTY, GAS)
  heater.save(75, 'GAS')
  says(ON, SEVENTY, GAS)
  // The last status already says 70°, yet this must send again, because 75° has gone out since.
  heater.save(70, 'GAS')
  expect(sent.at(-1)).toBe('19FEF900 C8 F2 00 7D 0B 09 01 FF')
  says(ON, SEVENTY, GAS)
  vi.advanceTimersByTime(10_000)
  // Two saves of three frames make six; after a matching status, ten more seconds bring no repeat.
  expect(sent).toHaveLength(6)
})

test('one that follows a room gets the set point of that, and its mode is answer enough', () => {
  const { ctrl, hvacSvc, says, sent } = aVarioHeat('Fahrenheit', { varioHeatSynced: true, name: 'front' })
  hvacSvc.climateZones.front.statuses.tempSetPoint = 70
  says(OFF, FREEZING)
  ctrl.toggle('GAS')
  ctrl.save()
  // The set point still differs from the 70° that was sent; the matching mode alone has to stop
  // further frames.
  says(ON, FREEZING, GAS)
  vi.advanceTimersByTime(10_000)
  expect(sent).toEqual(Array(3).fill('19FEF900 C8 F2 00 7D 0B 09 01 FF'))
})

test.each([
  ['Fahrenheit', 'nothing yet', undefined, 70, 86, 41],
  ['Celsius', 'nothing yet', undefined, 22, 30, 5],
  ['Fahrenheit', 'to be off', FREEZING, 41, 86, 41],
  ['Celsius', 'to be off', FREEZING, 5, 30, 5],
] as const)('in %s, where it has said %s, %s, its page begins at %i°', (tempUnits, _, said, first, highest, lowest) => {
  const { ctrl, says } = aVarioHeat(tempUnits)
  if (said) says(ON, [...said], GAS)
  expect(ctrl.getCurrentSetPoint()).toBe(first)
  const reached = ([1, -1] as const).map(by => {
    // Fifty touches outnumber the 45 degrees between 41 and 86, so single degrees run into the
    // limit. The way down starts where the way up ended.
    for (let touches = 0; touches < 50; touches++) ctrl.step(by)
    return ctrl.getCurrentSetPoint()
  })
  expect(reached).toEqual([highest, lowest])
})

test('its keys add an energy or take it away', () => {
  const { ctrl } = aVarioHeat()
  const modes = (['GAS', 'ELECTRIC', 'GAS', 'ELECTRIC'] as const).map(energy => {
    ctrl.toggle(energy)
    return ctrl.selectedOperatingMode
  })
  expect(modes).toEqual(['GAS', 'BOTH', 'ELECTRIC', 'OFF'])
})

test('a heater that does not say what it uses can be switched off', () => {
  const { ctrl, says } = aVarioHeat()
  says(ON, SEVENTY, 3)
  expect(ctrl.selectedOperatingMode).toBe('UNKNOWN')
  for (let touches = 0; touches < 2; touches++) ctrl.toggle('GAS')
  expect(ctrl.selectedOperatingMode).toBe('OFF')
})

test('it is gone after 62 s without a word; other thermostats do not speak for it', () => {
  const { heater, receive, says } = aVarioHeat()
  says(ON, SEVENTY, GAS)
  vi.advanceTimersByTime(61_000)
  expect(heater.errorMessage).toBe('')
  // Thermostat 200 speaks at 61 s. If that counted, the silence would start anew and the error
  // would be missing a second later.
  receive('1FFE2', [200, ON, 0, ...SEVENTY, 0, GAS, 0])
  vi.advanceTimersByTime(1000)
  expect([heater.errorMessage, heater.operatingMode]).toEqual(['No communication from the VarioHeat detected.', 'OFF'])
})
