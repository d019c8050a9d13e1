/*
 * Feeds raw frames to a coach with a Volta battery, then checks the readings it shows and the
 * frames that its keys send. Values of two bytes arrive with the low byte first. Each case builds
 * its own coach, because a size or state that was asked for is remembered after the touch.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { current } from './counts'

function aBattery(voltaBreakerSize?: number[]) {
  const coach = aCoach({
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC', DC_SOURCE_STATUS_11: 'FEA5' } },
    power: { dcPower: { batterySystem: 'volta', voltaBreakerSize } },
  })
  const { house } = coach.powerSvc.volta
  if (!house) throw new Error('There is no Volta')
  return Object.assign(coach, { battery: house })
}

test.each([
  [100, 50, '0deg'],
  [200, 100, '132deg'],
  [0, 0, '-132deg'],
  [255, '----', '132deg'],
])('a charge of %i half percents is %s %%, with the needle at %s', (byte, stateOfCharge, socNeedlePosition) => {
  const { battery, receive } = aBattery()
  expect(battery).toMatchObject({ stateOfCharge: 0, socNeedlePosition: '-132deg' })
  // 0x2620 is 9760 steps of 1/32 K, so 305 K, 32 °C or 89.6 °F, shown as 89. 0x0141 is 321
  // minutes, or 5h 21m.
  receive('1FFFC', [1, 120, 0x20, 0x26, byte, 0x41, 0x01, 1])
  expect(battery).toMatchObject({ stateOfCharge, socNeedlePosition, temperature: 89 })
  expect(battery).toMatchObject({ time: '5h 21m', timeText: 'Time Till Full' })
})

test('tells its current and its power; what the bus has no data of is missing', () => {
  const { battery, receive } = aBattery()
  // 0x0108 is 264 steps of 0.05 V, which makes 13.2.
  receive('1FFFD', [1, 120, 0x08, 0x01, ...current(-12_300)])
  receive('1FEA5', [1, 120, 0, 0x90, 0x01, 0x2c, 0x01])
  expect(battery).toMatchObject({ voltage: '13.2', current: '-13', capacity: 400, power: 300 })
  receive('1FEA5', [1, 120])
  expect(battery).toMatchObject({ capacity: '----', power: '----' })
})

// Steps of 5 A stay within 5 and 30: 15 goes to 0x14 (20) or 0x0A (10), while 30 cannot go up nor
// 5 down. With no size reported, the steps count from 5.
test.each([
  [15, '14', '0A'],
  [30, '1E', '19'],
  [5, '0A', '05'],
  [undefined, '0A', '05'],
])('its breaker of %s A steps up to 0x%s and down to 0x%s', (size, more, less) => {
  const commands = ['up', 'down'].flatMap(action => {
    const { battery, receive, sent } = aBattery()
    if (size) receive('1FF96', [1, 200, 255, size])
    // A report without a size must not wipe the one known before.
    receive('1FF96', [1])
    battery.changeBreakerSize(action)
    return sent
  })
  expect(commands).toEqual([more, less].map(byte => `19FF9500 01 FF FF ${byte} FF FF FF FF`))
})

test('each of three quick touches steps its breaker, until it reports another size', () => {
  const { battery, receive, sent } = aBattery()
  receive('1FF96', [1, 200, 255, 30])
  for (const _ of [1, 2, 3]) {
    battery.changeBreakerSize('down')
    // The old size is reported between touches, yet the next step goes on from the size asked for:
    // 25, 20, 15. After three seconds the reported 30 counts again.
    receive('1FF96', [1, 200, 255, 30])
  }
  expect(sent.map(frame => frame.split(' ')[4])).toEqual(['19', '14', '0F'])
  expect(battery.breakerSize).toBe(15)
  vi.advanceTimersByTime(3000)
  expect(battery.breakerSize).toBe(30)
})

test.each([
  [0, 'Disabled', '3D'],
  [1, 'Enabled', '3C'],
  [2, 'Passthru', '3C'],
  [3, 'N/A', '3C'],
])(
  'its inverter in state %i is %s, switched by 0x%s and back by a quick second touch',
  (state, inverterStatus, command) => {
    const { powerCtrl, receive, sent } = aBattery()
    receive('1FFD4', [1, state])
    const [key] = powerCtrl.inverterKeys()
    key.toggle()
    // The unchanged state must not make the second touch repeat the first command.
    receive('1FFD4', [1, state])
    key.toggle()
    expect([key.name, key.state]).toEqual(['Inverter', inverterStatus])
    const undone = command === '3C' ? '3D' : '3C'
    expect(sent).toEqual([command, undone].map(enable => `19FFD300 01 ${enable} FF FF FF FF FF FF`))
  },
)
