/*
 * Checks the inverters, battery monitors and solar charger that the power service reaches through
 * a Victron Cerbo. The devices are built from the configuration, and each takes frames or direct
 * calls with its own instance. An inverter here reads messages in place of the ordinary one only
 * while it is on view. Switches and the breaker size are remembered from the last touch, so a
 * status that was sent earlier must not undo them.
 */
import { describe, expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { current } from './counts'

const keys = {
  CHARGER_AC_STATUS_2: 'FFC9',
  CHARGER_STATUS_2: 'FEA3',
}

/**
 * The devices are laid onto the coach under their own names, which can differ from the configured
 * ones: ic comes out as inverter, and ic2 or charger2 as inverter2.
 */
function aCerbo(devices: Record<string, object>) {
  const coach = aCoach({ DGN: { status: keys }, power: { cerbo: { devices } } })
  return Object.assign(coach, coach.powerSvc.cerbo)
}

describe('an inverter behind a Victron Cerbo', () => {
  test('reads the messages in place of the other inverter while it is on view', () => {
    const { inverter, inverter2, powerSvc, receive } = aCerbo({ ic: { name: 'Front' }, charger2: { hide: true } })
    expect(powerSvc.cerboDevices).toEqual(['inverter'])
    // 81 is 0x51: the low digit is instance 1 and the high digit chooses the output of leg 2.
    // 0x0960 is 2400 counts or 120.0 V, 0x7D14 is 1.0 A above the zero point of 0x7D00, and 0x1E00
    // is 60.0 Hz.
    receive('1FFD7', [81, 0x60, 0x09, 0x14, 0x7d, 0x00, 0x1e])
    // Inverter 2 is hidden, so this frame changes neither it nor the ordinary inverter.
    receive('1FFD7', [2, 0x60, 0x09])
    expect(inverter?.leg2.out).toEqual({ _volts: '120.0', _current: '1.0', _frequency: '60.0' })
    expect([inverter2?.outVolts, powerSvc.inverter.outVolts]).toEqual([
      ['0.0', '0.0'],
      ['0.0', '0.0'],
    ])
    powerSvc.updateCerboDevices(true, 'inverter2')
    receive('1FFD7', [2, 0x60, 0x09])
    expect(inverter2?.outVolts).toEqual(['120.0', '0.0'])
    // Once the device is taken off view, its instance falls back to the ordinary inverter.
    powerSvc.updateCerboDevices(false, 'inverter')
    receive('1FFD7', [1, 0x60, 0x09])
    expect(powerSvc.inverter.outVolts).toEqual(['120.0', '0.0'])
  })

  test('is switched over from what it reports', () => {
    const { inverter, receive, sent } = aCerbo({ inverter: {} })
    // A frame without a state byte gives N/A.
    receive('1FFD4', [1])
    const states: unknown[] = [inverter?._inverterStatus]
    receive('1FFD4', [1, 2])
    states.push(inverter?._inverterStatus)
    // 0x7C6C is 148 counts of 0.05 A below zero, or -7.4 A. Current drawn from the battery during
    // passthrough is shown as Power Assist.
    receive('1FEA3', [1, 255, 255, 0xf0, 0, 0x6c, 0x7c])
    states.push(inverter?._inverterStatus)
    inverter?.updateInverter()
    vi.advanceTimersByTime(120_000)
    states.push(inverter?._inverterStatus)
    inverter?.updateInverter()
    expect(states).toEqual(['N/A', 'Passthru', 'Power Assist', 'Disabled'])
    expect(inverter).toMatchObject({ dcVoltage: 12, dcCurrent: -7 })
    // FC switches the inverter off and FD switches it on.
    const commands = sent.filter(frame => frame.startsWith('19FFD300'))
    expect(commands).toEqual(['FC', 'FD'].map(enable => `19FFD300 01 ${enable} FF FF FF FF FF FF`))
  })

  test('goes on again by a quick second touch, and so does its charger, whatever an older status says', () => {
    const { inverter, receive, sent } = aCerbo({ ic: {} })
    // The second round repeats the status from before the first touch. If it were believed, both
    // devices would be switched off again instead of on.
    for (const _ of [1, 2]) {
      receive('1FFD4', [1, 2])
      receive('1FFC7', [1, 255, 255, 255, 255, 255, 2])
      inverter?.updateInverter()
      inverter?.updateCharger()
    }
    expect(sent.map(frame => frame.slice(0, 14))).toEqual([
      '19FFD300 01 FC',
      '19FFC500 01 00',
      '19FFD300 01 FD',
      '19FFC500 01 01',
    ])
  })

  test('steps its shore breaker from what was chosen last, whatever an older status says', () => {
    const { inverter2: inverter, receive, sent } = aCerbo({ ic: {}, ic2: {} })
    // No size is known yet, so nothing is sent: four calls give three commands.
    inverter?.changeBreakerSize()
    receive('1FF96', [2, 255, 255, 40])
    inverter?.changeBreakerSize()
    // This older 40 arrives after 45 was chosen, and the next step still goes to 50. The step
    // after that wraps round to 10.
    receive('1FFC9', [2, 255, 255, 255, 255, 255, 255, 40])
    inverter?.changeBreakerSize()
    inverter?.changeBreakerSize()
    // 254 is no size and leaves the chosen 10 in place.
    receive('1FF96', [2, 255, 255, 254])
    expect(inverter?.currentLimit).toBe(10)
    expect(sent).toEqual(['2D', '32', '0A'].map(size => `19FF9500 02 FF FF ${size} FF FF FF FF`))
  })
})

describe('a battery monitor behind it', () => {
  // The sign is turned, and counts from zero up also gain 0.1: 12.345 A becomes -12.345 + 0.1,
  // shown as -12.2. Counts below zero gain nothing. The last row is a count with all bits set,
  // which means no data.
  test.each([
    [-12_345, '+12.3'],
    [12_345, '-12.2'],
    [12_400, '-12.3'],
    [0, '+0.1'],
    [2_294_967_295, '----'],
  ])('shows %i mA as %s', (milliamperes, text) => {
    const { bms } = aCerbo({ bms: {} })
    bms?.DC_SOURCE_STATUS_1([1, 120, 0xff, 0, ...current(milliamperes)])
    expect([bms?.voltage, bms?.current]).toEqual([12.75, text])
    // Instance 2 belongs to another monitor, so the text stays as it was.
    bms?.DC_SOURCE_STATUS_1([2, 120, 0, 0, ...current(0)])
    expect(bms?.current).toBe(text)
  })

  test('shows its state of charge while it tells it, and the temperature in the unit of the owner', () => {
    const { bms, hvacSvc } = aCerbo({ bms: {} })
    const shown = () => [bms?.stateOfCharge, bms?.voltageReadings, bms?.temperature]
    expect(shown()).toEqual(['----', true, '---'])
    // 0x24C0 is 9408 counts of 1/32 kelvin, or 294 K: 20.85 °C or 69 °F. The last byte 1 makes
    // 0x0133, or 307 minutes, the time until full.
    bms?.DC_SOURCE_STATUS_2([1, 120, 0xc0, 0x24, 199, 0x33, 0x01, 1])
    expect(shown()).toEqual([99, false, 69])
    expect([bms?.timeText, bms?.timeRemain]).toEqual(['Time Till Full', '5h 07m'])
    hvacSvc.tempUnits = 'Celsius'
    // After thirty seconds of silence the volts are shown again, though the last state of charge
    // is kept.
    vi.advanceTimersByTime(30_000)
    expect(shown()).toEqual([99, true, '20.9'])
    bms?.DC_SOURCE_STATUS_2([1, 120, 0xff, 0xff, 255, 0xff, 0xff, 0])
    expect([...shown(), bms?.timeRemain]).toEqual(['----', true, '---', '0h 00m'])
  })

  test.each([
    ['no', 0],
    ['a broken', 0xfffe],
  ])('shows no temperature with %s sensor', (_, count) => {
    const { bms } = aCerbo({ bms: {} })
    bms?.DC_SOURCE_STATUS_2([1, 120, count & 255, count >> 8, 199, 0, 0, 0])
    expect(bms?.temperature).toBe('---')
  })

  test('shows what it asks of the charger', () => {
    const { bms2 } = aCerbo({ bms: {}, bms2: {} })
    // The asked volts are 0x0120, or 288 counts of 0.05 V, and the asked current is 1 A.
    bms2?.DC_SOURCE_STATUS_4([2, 120, 0, 0x20, 0x01, 0x14, 0x7d, 255])
    expect([bms2?.targetVolts, bms2?.targetCurrent]).toEqual([14.4, '+1'])
  })
})

test('the solar charger behind it shows the panel, the battery and what it has yielded', () => {
  const { solar } = aCerbo({ solar: {} })
  solar?.SOLAR_CONTROLLER_STATUS([1, 0, 0, 0, 0, 0, 3, 0])
  // The yield is spread over three bytes, low byte first: 0x012710 is 65536 + 10000.
  solar?.SOLAR_CONTROLLER_STATUS_5([1, 0, 0, 0x10, 0x27, 0x01, 0, 0])
  // The power comes from these battery values, not from the panel: 13.5 V × 4.5 A is 60.75, cut to
  // 60.
  solar?.SOLAR_CONTROLLER_BATTERY_STATUS([1, 0, 0, 0x0e, 0x01, 0x5a, 0x7d, 0])
  solar?.SOLAR_CONTROLLER_ARRAY_STATUS([1, 0xc8, 0, 0x5a, 0x7d, 0, 0, 0])
  expect(solar).toMatchObject({
    mode: 'Absorption',
    totalYield: 75536,
    batteryVolts: 13.5,
    batteryCurrent: 4.5,
    power: 60,
    panelVolts: 10,
    panelCurrent: 4,
  })
  // With all bytes at 255 the instance is 255 as well, and the yield still changes to dashes.
  solar?.SOLAR_CONTROLLER_STATUS_5(Array(8).fill(255))
  expect(solar?.totalYield).toBe('----')
})
