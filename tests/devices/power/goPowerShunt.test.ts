/*
 * Checks what the shunts of a battery show from their bus messages. One house object holds the
 * values of two shunts, those of the second under names that end in 2, and the first byte of a
 * status says whose they are. The battery type comes without that number, so it is matched by the
 * address of its sender, which a numbered message ties to a shunt.
 */
import { describe, expect, test } from 'vitest'
import { aCoach } from '../../coach'
import { current, NO_CURRENT } from './counts'

const status = {
  DC_SOURCE_CONFIGURATION_STATUS_1: 'FDF7',
  DC_SOURCE_STATUS_2: 'FFFC',
  DC_SOURCE_STATUS_6: 'FEC7',
  PROPRIETARY_STATUS: 'EFDF',
}

function aShunt(numOfShunts?: number) {
  const coach = aCoach({ DGN: { status }, power: { dcPower: { batterySystem: 'goPowerShunt', numOfShunts } } })
  return Object.assign(coach, { shunt: coach.powerSvc.goPowerShunt.house })
}

describe('a shunt', () => {
  // The bus counts the current out of the battery, the display into it, so -12,000 mA reads 12 and
  // Charging.
  test.each([
    [current(-12_000), 12, 'Charging'],
    [current(12_000), -11, 'Discharging'],
    [current(0), 0, '----'],
    [NO_CURRENT, '----', '----'],
  ])('shows the current %j as %s A: %s', (bytes, amperes, state) => {
    const { receive, shunt } = aShunt()
    receive('1FFFD', [2, 120, 252, 0, ...bytes])
    // A third shunt must not show up in either set of values.
    receive('1FFFD', [3, 120, 200, 0, ...current(-5000)])
    expect(shunt).toMatchObject({ _voltage: '----', _voltage2: '12.6', _current2: amperes, isDischarge2: state })
  })

  // 9536 / 32 - 273 is 25.0, or 77 in Fahrenheit; 8608 gives -4.0, and its 24.8 loses the
  // fraction. The unit is applied on reading, so changing it needs no new message.
  test.each([
    [9536, 77, '25.0'],
    [8608, 24, '-4.0'],
    [0xffff, '----', '----'],
  ])('shows a temperature of %i in the unit of the owner', (count, fahrenheit, celsius) => {
    const { hvacSvc, receive, shunt } = aShunt()
    receive('1FFFC', [1, 120, count & 255, count >> 8])
    expect(shunt?._temperature).toBe(fahrenheit)
    hvacSvc.tempUnits = 'Celsius'
    expect(shunt?._temperature).toBe(celsius)
  })

  // Charge counts in half percents: 99 is cut to 49, and 201 is no data. 427 minutes are 7 hours
  // and 7 minutes; 65530 are 1092 hours and 10 minutes, and hours that long show as a question
  // mark.
  test.each([
    [99, 427, 49, '7h 07m'],
    [200, 65530, 100, '?h 10m'],
    [201, 65531, '----', '0h 00m'],
  ])('shows a charge of %i and %i minutes', (charge, minutes, percent, time) => {
    const { receive, shunt } = aShunt()
    receive('1FFFC', [1, 120, 0, 0, charge, minutes & 255, minutes >> 8])
    receive('1FDF7', [1, 120, 0, 0, 0, 0x90, 0x01])
    expect(shunt).toMatchObject({ _stateOfCharge: percent, _timeRemaining: time, _capacity: 400 })
  })

  const LITHIUM = [0x50, 0x47, 0x06, 0, 0, 0, 0, 0x13]
  const CUSTOM = [0x50, 0x47, 0x06, 0, 0, 0, 0, 0x2c]
  const types = ({ shunt }: ReturnType<typeof aShunt>) => [
    [shunt?._systemVoltage, shunt?._batteryType],
    [shunt?._systemVoltage2, shunt?._batteryType2],
  ]

  test.each([
    [0x45, 0xaf],
    [0xaf, 0xae],
    [0xaf, 0x45],
  ])('at %i and one at %i each have their type of battery, whoever speaks first', (first, second) => {
    // Type and number arrive in both orders, so whichever comes first has to be kept until the
    // other ties it to a shunt. The sender 0x44 never tells a number and must change nothing.
    for (const order of [
      [0, 1, 2, 3],
      [3, 2, 1, 0],
    ]) {
      const coach = aShunt(2)
      const said: [string, number[], number][] = [
        ['0EFDF', LITHIUM, first],
        ['0EFDF', CUSTOM, second],
        ['1FFFD', [1], first],
        ['1FFFD', [2], second],
      ]
      for (const place of order) coach.receive(...said[place])
      coach.receive('0EFDF', CUSTOM, 0x44)
      expect(types(coach)).toEqual([
        ['12V', 'LFP'],
        ['24V', 'Custom 1'],
      ])
    }
  })

  test.each([
    [0x45, 0xaf],
    [0xaf, 0xae],
  ])('at %i and one at %i have their types before anything else is told of them', (first, second) => {
    const coach = aShunt(2)
    coach.receive('0EFDF', CUSTOM, second)
    coach.receive('0EFDF', LITHIUM, first)
    expect(types(coach)).toEqual([
      ['12V', 'LFP'],
      ['24V', 'Custom 1'],
    ])
    // Up to here the places came from the addresses. The number now told moves the type of this
    // sender to the second place and leaves the first unknown.
    coach.receive('1FFFD', [2], first)
    expect(types(coach)).toEqual([
      ['N/A', 'Unknown'],
      ['12V', 'LFP'],
    ])
  })

  test.each([
    [1, ['12V', 'LFP']],
    [2, ['N/A', 'Unknown']],
  ])('of %i whose address an old module does not tell has the type %j', (count, type) => {
    const coach = aShunt(count)
    // Without an address a type can be placed only where there is a single shunt.
    for (const [DGN, data] of [['1FFFD', [1]] as const, ['0EFDF', LITHIUM] as const]) {
      coach.SocketSvc.processCAN([{ DGN, data: [...data] }])
    }
    expect(types(coach)[0]).toEqual(type)
  })

  // Only a count of 1 leaves the number out of the group name; with no count set it is shown.
  test.each([
    [1, 1, 'Go Power! Shunt  - High Voltage Disconnect'],
    [2, 1, 'Go Power! Shunt 1 - High Voltage Disconnect'],
    [undefined, 1, 'Go Power! Shunt 1 - High Voltage Disconnect'],
    [2, 2, 'Go Power! Shunt 2 - High Voltage Disconnect'],
  ])('of %s tells the faults of number %i', (count, number, group) => {
    const { messageCenterSvc, receive, shunt } = aShunt(count)
    const raised = () => messageCenterSvc.shown.map(({ group }) => group.groupName)
    receive('1FEC7', [number, 120, 0x04, 0, 0])
    expect(raised()).toEqual([group])
    expect([shunt?.isDischarge, shunt?.isDischarge2]).toContain('Fault')
    receive('1FEC7', [number, 120, 0xff, 0xff, 0xff])
    expect(raised()).toHaveLength(12)
    receive('1FEC7', [number, 120, 0, 0, 0])
    expect([raised(), shunt?.isDischarge, shunt?.isDischarge2]).toEqual([[], '----', '----'])
  })
})
