/*
 * Checks what the power service shows of the batteries and which device reads which battery
 * message. The coach is built from a table of message codes and a power configuration, then frames
 * are received and the battery objects are looked at. The routing table in the middle records the
 * calls of the devices themselves, in order, so it catches both a missing and an unwanted reader.
 * The last tests ask whether a charger has usable AC power, judged by line volts and inverter or
 * charger states.
 */
import { describe, expect, test, vi } from 'vitest'
import { isRecord } from '../../../common/records'
import { Utilities } from '../../../common/Utilities'
import { aCoach } from '../../coach'
import { listen } from '../../rvc/listen'
import { current, NO_CURRENT } from './counts'

/**
 * The codes leave out the page digit, which is put in front when a frame is received.
 * DC_SOURCE_STATUS_6 and SOLAR_DC_SOURCE_STATUS share FEC7, so the code alone does not tell shunts
 * from solar chargers.
 */
const status = {
  BATTERY_STATUS_1: 'FE95',
  CHARGER_STATUS_2: 'FEA3',
  DC_SOURCE_STATUS_2: 'FFFC',
  DC_SOURCE_STATUS_3: 'FFFB',
  DC_SOURCE_STATUS_6: 'FEC7',
  DC_SOURCE_STATUS_11: 'FEA5',
  LITHIONICS_PROPRIETARY_STATUS_1: 'FF80',
  SOLAR_DC_SOURCE_STATUS: 'FEC7',
  Tovrik_DC_Power: 'ABCD',
}

/**
 * The second argument is spread in after dcPower, so a dcPower inside it would replace the first
 * one.
 */
function aBattery(dcPower: object = {}, power: object = {}) {
  const coach = aCoach({ DGN: { status }, power: { dcPower, ...power } })
  return Object.assign(coach, { batteries: coach.powerSvc.batteries })
}

describe('a battery', () => {
  test('shows the volts of DC sources until it reports in a message of its own', () => {
    const { batteries, receive } = aBattery()
    const { house } = batteries
    expect(house).toMatchObject({ outVoltage: '----', outCurrent: '----', outCurrent2: '----' })
    // 252 counts of 0.05 V are 12.6 V. Until the battery has a message of its own, this value
    // fills outVoltage.
    receive('1FFFD', [3, 120, 252, 0, ...current(-12_000)])
    expect(house).toMatchObject({ outVoltage: '12.6', outVoltage2: '----', outCurrent2: 11 })
    // 250 counts are 12.5 V and the current bytes 0, 125 are the zero point. From now on the DC
    // source volts go to outVoltage2 and no longer overwrite outVoltage.
    receive('1AAFD', [1, 255, 250, 0, 0, 125])
    receive('1FFFD', [1, 120, 252, 0, ...current(0)])
    expect(house).toMatchObject({ outVoltage: '12.5', outCurrent: '0.0', outVoltage2: '12.6' })
    receive('0ABCD', [1, 255, 240, 0, 224, 171])
    expect(house).toMatchObject({ outVoltage: '12.0', outCurrent: '--' })
  })

  // The sign is turned, so a negative count shows as a positive number of whole amperes. A current
  // of -9002 A is out of range and shows as 0, while missing data shows dashes.
  test.each([
    [current(-12_000), 11],
    [current(12_000), -12],
    [current(0), 0],
    [current(-9_002_000), 0],
    [NO_CURRENT, '----'],
  ])('shows a current of %j as %s A', (bytes, shown) => {
    const { batteries, receive } = aBattery()
    receive('1FFFD', [2, 120, 252, 0, ...bytes])
    expect(batteries.chassis?.outCurrent2).toBe(shown)
  })

  test('is one of several, each with a name and a DC instance', () => {
    // Both batteries claim instance 4, one as a number and one as text, and only the cabin takes
    // the reading: 0x01E0 is 480 counts, or 24.0 V. The batterySystem entry is a plain string
    // among the battery objects and must not become a battery.
    const { batteries, receive } = aBattery(
      {
        first: { type: 'cabin', display: 'Cabin', case: 4, maxVolts: 24 },
        second: { type: 'tools', case: '4' },
        batterySystem: 'goPowerShunt',
      },
      { multiBattery: true },
    )
    receive('1AAFD', [4, 255, 0xe0, 0x01])
    expect(batteries.cabin).toMatchObject({ batteryName: 'Cabin', maxVolts: 24, outVoltage: '24.0' })
    expect(batteries.tools?.outVoltage).toBe('----')
  })

  test('warns of a low voltage once that is switched on', () => {
    const { messageCenterSvc, receive } = aBattery({ chassis: { hide: true } })
    const shown = (count: number) => {
      // Both instances report the same low volts, but the chassis battery is hidden, so only the
      // house battery gives a notice.
      for (const instance of [1, 2]) receive('1AAFD', [instance, 255, count, 0])
      return messageCenterSvc.shown.map(({ notification }) => notification.marquee)
    }
    expect(shown(200)).toEqual([])
    messageCenterSvc.showChassisError = true
    // The counts are 11.4, 11.5 and 11.8 V, so the limits are close together: a warning, a caution
    // and nothing. The 10.0 V before the switch gave no notice.
    expect([228, 230, 236].map(shown)).toEqual([['house Battery: Warning'], ['house Battery: Caution'], []])
  })
})

describe('who reads a message about a battery', () => {
  const places = [
    'goPowerShunt.house',
    'cerbo.bms',
    'cerbo.bms2',
    'wakespeed.ws500',
    'raza',
    'lithionics.bms',
    'lithionics.bms2',
    'batteries.house',
    'batteries.chassis',
    'chassisBridge',
    'inverter',
  ]
  const shunt = { batterySystem: 'goPowerShunt' }
  const cerbo = { cerbo: { devices: { bms: {}, bms2: {} } } }
  // The first device is hidden and hears nothing, yet its presence matters: with it bms2 takes
  // instances 1 and 2, and without it instance 2 goes to the chassis battery.
  const lithionics = { lithionics: { devices: { bms: { hide: true }, bms2: {} } } }
  const calmetra = { batterySystem: 'calmetra', chassis: { calmetraInst: 5 }, batteryRegulator: 'raza' }

  // Readers are listed in the order in which they are called. A second shunt keeps instance 2 from
  // the chassis battery, calmetraInst moves that battery to instance 5, and the regulator is found
  // in either letter case.
  test.each<[message: string, instance: number, dcPower: object, power: object, readers: string[]]>([
    ['DC_SOURCE_STATUS_1', 3, {}, {}, ['batteries.house']],
    ['DC_SOURCE_STATUS_1', 4, {}, {}, []],
    ['DC_SOURCE_STATUS_1', 1, {}, cerbo, ['cerbo.bms', 'cerbo.bms2', 'batteries.house']],
    ['DC_SOURCE_STATUS_1', 2, shunt, {}, ['goPowerShunt.house', 'batteries.chassis', 'chassisBridge']],
    ['DC_SOURCE_STATUS_1', 2, { ...shunt, numOfShunts: 2 }, {}, ['goPowerShunt.house']],
    ['DC_SOURCE_STATUS_1', 2, {}, cerbo, ['cerbo.bms', 'cerbo.bms2']],
    ['DC_SOURCE_STATUS_1', 2, {}, lithionics, ['lithionics.bms2']],
    ['DC_SOURCE_STATUS_1', 1, { batteryRegulator: 'WS500' }, {}, ['wakespeed.ws500', 'batteries.house']],
    ['DC_SOURCE_STATUS_1', 1, {}, lithionics, ['lithionics.bms2']],
    ['DC_SOURCE_STATUS_1', 2, {}, { lithionics: { devices: { bms2: {} } } }, ['batteries.chassis', 'chassisBridge']],
    ['DC_SOURCE_STATUS_1', 5, calmetra, {}, ['batteries.chassis']],
    ['DC_SOURCE_STATUS_1', 1, calmetra, {}, ['raza', 'batteries.house']],
    [
      'DC_SOURCE_STATUS_2',
      1,
      { ...shunt, batteryRegulator: 'ws500' },
      lithionics,
      ['goPowerShunt.house', 'lithionics.bms2'],
    ],
    ['DC_SOURCE_STATUS_2', 1, { batteryRegulator: 'raza' }, {}, []],
    [
      'DC_SOURCE_STATUS_11',
      1,
      { ...shunt, batteryRegulator: 'ws500' },
      lithionics,
      ['wakespeed.ws500', 'lithionics.bms2'],
    ],
    ['LITHIONICS_PROPRIETARY_STATUS_1', 1, {}, lithionics, ['lithionics.bms2']],
    ['CHARGER_STATUS', 1, { batteryRegulator: 'raza' }, {}, ['raza', 'inverter']],
    ['CHARGER_STATUS_2', 1, { batteryRegulator: 'raza' }, {}, ['raza']],
  ])('%s of %i with %j and %j', (message, instance, dcPower, power, readers) => {
    const coach = aCoach({ DGN: { status }, power: { dcPower, ...power } })
    // The empty method gives the listener something to attach to on the chassis bridge.
    Object.assign(coach.powerSvc, { chassisBridge: { DC_SOURCE_STATUS_1() {} } })
    // Not each device has a method for each message, so only those that do are listened to.
    const knowing = places.filter(place => {
      const device = Utilities.doesPathExist(coach.powerSvc, place)
      return isRecord(device) && message in device
    })
    const heard = listen(coach, ...knowing.map(place => `powerSvc.${place}.${message}` as const))
    // The Lithionics message is on page 0 and the others on page 1, so DC_SOURCE_STATUS_2 is
    // received as 1FFFC.
    const page = message.startsWith('LITHIONICS') ? 0 : 1
    coach.receive(`${page}${coach.dgnSvc.status[message]}`, [instance])
    expect(heard.map(([operation]) => operation)).toEqual(readers.map(reader => `powerSvc.${reader}.${message}`))
  })

  test('the name of a battery system finds no other part of the power', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const { powerSvc } = aBattery()
    // The power service does have a cerbo part, but it is not a battery system and must not be
    // picked up as one by its name.
    powerSvc.initializeBatterySystem('cerbo')
    expect([powerSvc.batterySystem(), powerSvc.cerbo]).toEqual([undefined, {}])
    expect(warn).toHaveBeenCalledWith('No battery system defined: cerbo')
  })

  test.each([
    [0x45, 'Fault'],
    [0xae, 'Fault'],
    [0x80, '----'],
    [undefined, 'Fault'],
  ])('the flags of shunts share a message with solar chargers: from %s the shunt shows %s', (SA, state) => {
    const { SocketSvc, powerSvc } = aBattery(shunt)
    // The source address decides here. An undefined SA adds no field to the frame, and such a
    // frame is still read by the shunt.
    SocketSvc.processCAN([{ DGN: '1FEC7', ...(SA && { SA }), data: [1, 120, 4, 0, 0, 255, 255, 255] }])
    expect(powerSvc.goPowerShunt.house?.isDischarge).toBe(state)
  })

  test('a battery system that a variable chose later reads all of its messages', () => {
    const coach = aBattery({ batterySystem: 'none' })
    coach.powerSvc.initializeBatterySystem('goPowerShunt')
    // A single entry also shows that the late choice does not make the battery read the message
    // twice.
    const heard = listen(coach, 'powerSvc.goPowerShunt.house.BATTERY_STATUS_1')
    coach.receive('1FE95', [1])
    expect(heard).toHaveLength(1)
  })
})

// One line with enough volts and one inverter that is not disabled suffice. 59.9 V is too low,
// dashes are no volts, and "disabled" counts in either letter case.
test.each([
  [{ volts: '59.9' }, { volts: '140.0' }, ['Enabled', 'Disabled'], true],
  [{ volts: '59.9' }, { volts: '---' }, ['Enabled', 'Disabled'], false],
  [{ volts: '120.0' }, {}, ['Disabled', 'disabled'], false],
])('a charger with the lines %j and %j and the inverters %j works: %s', (one, other, states, isValid) => {
  const { powerSvc } = aBattery(
    {},
    { acPower: { active: 'shore', shore: { leg1: { out: one }, leg2: { out: other } } } },
  )
  // The status is a getter, so the spy has to replace the read and not a call.
  vi.spyOn(powerSvc.inverter, 'status', 'get').mockReturnValue(states)
  expect(powerSvc.isChargerACValid()).toBe(isValid)
})

test.each([
  [0, false],
  [2, true],
])('the only charger of a coach works in state %i: %s', (state, isValid) => {
  const { powerSvc, receive } = aBattery(
    {},
    { acPower: { active: 'shore', shore: { leg1: { out: { volts: '120.0' } } } } },
  )
  receive('1FFD4', [1, 2])
  // The state is the seventh byte. With 120.0 V on the line in both rows, it alone decides the
  // outcome.
  receive('1FFC7', [1, 0, 0, 0, 0, 0, state])
  expect(powerSvc.isChargerACValid()).toBe(isValid)
})
