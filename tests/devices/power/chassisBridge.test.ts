/*
 * Feeds raw bus messages to a coach built in memory and checks what its chassis bridge makes of
 * them. aBridge hands out the bridge beside the services, so a test calls receive with a DGN and
 * its bytes and then reads the fields. These keep their values from one message to the next, so
 * the order of the receive calls is part of what is checked.
 */
import { describe, expect, test } from 'vitest'
import type { ChassisBridge } from '../../../classes/Power/ChassisBridge'
import { aCoach } from '../../coach'

/**
 * EBFF and FEE5 each stand here under two names, so only the digit that receive gets in front can
 * separate those messages.
 */
const status = {
  CHASSIS_BRIDGE_DEVICE_DATA: 'EBFF',
  CHASSIS_BRIDGE_DOOR_STATUS: 'FEE5',
  CHASSIS_BRIDGE_ENGINE_STATUS: 'FFDC',
  CHASSIS_BRIDGE_FUEL_STATUS: 'FEA8',
  CHASSIS_BRIDGE_STATUS: 'FFF4',
  DEVICE_DATA: 'EBFF',
  ONAN_GENERATOR_HOURS: 'FEE5',
}

function aBridge(options: object = {}, dcPower: object = {}) {
  const chassisBridge = { type: 'midCity', ...options }
  const coach = aCoach({
    DGN: { status },
    views: { onanGenerator: true },
    power: { dcPower: { chassis: { chassisBridge }, ...dcPower } },
  })
  return Object.assign(coach, { bridge: coach.powerSvc.chassisBridge as ChassisBridge })
}

test('messages that differ only in their first digit are told apart', () => {
  const { RootState, bridge, powerSvc, receive } = aBridge()
  receive('0FFF4', [0, 0, 0, 0, 0x01, 0x01, 251])
  expect([bridge._parkBrakeStatus, bridge._transGearPos, RootState.parkBrakeStatus]).toEqual(['Set', 'Park', false])
  receive('1FFF4', [0, 0, 0, 0, 0x01, 0x00, 126])
  expect([bridge._transGearPos, RootState.parkBrakeStatus]).toEqual(['Park', true])

  receive('0FFDC', [1])
  expect([bridge._engineRunStatus, powerSvc.generatorStatus]).toEqual(['Active', undefined])
  receive('1FFDC', [0])
  expect([bridge._engineRunStatus, powerSvc.generatorStatus]).toEqual(['Active', 0])

  // FEE5 with a 1 in front is a door, with a 0 the hours of the generator: 0, 1, 0, 0 is 256 with
  // the low byte first, and 256 × 0.05 gives 12.8.
  receive('1FEE5', [1, 1, 255, 1])
  receive('0FEE5', [0, 1, 0, 0])
  expect(bridge._doors.driver).toEqual({ position: 'Open', locked: true })
  expect(powerSvc.power.acPower?.ags?.genRunTimeHours).toBe(12.8)
})

describe('what the chassis tells', () => {
  // The low half of the byte gives the brake, the high half both texts of the engine: 0x31 is 1
  // for Set, and 3 for Ready and Stopped.
  test.each([
    [0x10, 'Released', 'Ready', 'Running'],
    [0x31, 'Set', 'Ready', 'Stopped'],
    [0x60, 'Released', 'Ready To Stop', '---'],
    [0xff, '---', '---', '---'],
  ])('by %i of its brake and its engine', (byte, brake, ready, control) => {
    const { bridge, receive } = aBridge()
    receive('0FFF4', [0, 0, 0, 100, byte])
    expect([bridge._parkBrakeStatus, bridge._engineReadyStatus, bridge._engineControlStatus]).toEqual([
      brake,
      ready,
      control,
    ])
    expect(bridge._vehicleSpeed).toBe(62)
  })

  test('shows as missing if it is', () => {
    const { bridge, receive } = aBridge()
    for (const dgn of ['0FFDC', '0FFF4', '1FFFD']) receive(dgn, [2])
    // 250 is still a level, while 251 and 254 read as no data.
    receive('1FEA8', [0, 0, 0, 251, 250, 254])
    receive('1FEE5', [1])
    const { _defLevel, _doors, _dpfLevel, _fuelLevel, _lockStatus, _vehicleSpeed, _voltage } = bridge
    expect([_fuelLevel, _dpfLevel, _defLevel]).toEqual(['---', 250, '---'])
    expect([_doors.driver.position, _lockStatus, _vehicleSpeed, _voltage]).toEqual(['---', '---', '---', '--'])
  })

  test('is locked as the door of its driver is', () => {
    const { bridge, receive } = aBridge()
    const lock = (door: number, state: number) => {
      receive('1FEE5', [door, state, 255, 0])
      return bridge._lockStatus
    }
    // Door 2 changes nothing: its 1 leaves Unlocked, and its 0 leaves the Locked that door 1 has
    // set.
    expect([lock(2, 1), lock(1, 1), lock(2, 0), lock(1, 0)]).toEqual(['Unlocked', 'Locked', 'Locked', 'Unlocked'])
  })

  test('is the voltage of its battery, whoever else measures that', () => {
    const { bridge, receive } = aBridge({}, { batterySystem: 'renogy' })
    receive('1FFFD', [2, 120, 0xfc, 0])
    expect(bridge.voltage).toBe('12.6')
  })
})

test('the number of the vehicle is put together for each sender, and shown once it is whole', () => {
  const { bridge, receive } = aBridge()
  const tell = (packet: number, text: string, address = 0x17) =>
    receive('0EBFF', [packet, ...Buffer.from(text.padEnd(7))], address)
  // The first packet spends two bytes ahead of the text, so 5 + 7 + 5 characters make the 17 of
  // the number. The packets from 0x8a fall in between and must not mix in.
  tell(1, '\x11\x001FDXE')
  tell(1, 'GoPower', 0x8a)
  tell(2, '*GP-RVC', 0x8a)
  tell(2, '4FS8KDC')
  expect(bridge._vin).toBe('')
  tell(3, '12345')
  expect(bridge._vin).toBe('1FDXE4FS8KDC12345')
  // A complete second set that contains markup must not replace the number.
  for (const text of ['<b>abcde', 'fghijkl', 'mnopq']) tell(['<', 'f', 'm'].indexOf(text[0]) + 1, text.slice(0, 7))
  expect(bridge._vin).toBe('1FDXE4FS8KDC12345')
})

test('a variable chooses the bridge, or hides its page', () => {
  const variable = { refName: 'bridge', type: 'power', systems: ['chassisBridge'], devices: ['none', 'midCity'] }
  const { powerSvc, receive } = aCoach({
    circuits: { agsStatus: { circuits: { 100: { ...variable, chassisBridgeOptions: { moduleType: 'basic' } } } } },
    power: { dcPower: {} },
  })
  // The value picks from devices by position: 0 is none and hides the page, 1 is midCity and shows
  // it. The 0 comes last, yet the bridge chosen before is still there.
  const isHidden = (value: number) => {
    receive('15FCE', [100, 0, value])
    return powerSvc.power.dcPower?.chassis?.chassisBridge?.hideBridge
  }
  expect([isHidden(1), isHidden(0)]).toEqual([false, true])
  expect(powerSvc.chassisBridge).toMatchObject({ _name: 'Mid City', _module: 'basic', options: { hideSpeed: true } })
})
