import { expect, test, vi } from 'vitest'
import { Activity, ActivityAction } from '../../../app/devices/av/Activity'
import { commandTypeEnum } from '../../../app/devices/av/ActivityCommand'

test('a callback gets its arguments by the names of its parameters', () => {
  const given = (func: (...args: never[]) => unknown, args?: unknown, names?: string[]) =>
    new ActivityAction(func, args, undefined, names).run([
      { room: 'galley' },
      { key: 'fan', value: 0 },
      { pair: { key: 'level', value: 7 } },
    ])
  const all = (...args: unknown[]) => args
  expect(
    given((_room_: string, level = [',', ')'].length, /* fan, */ other?: string) => [_room_, level, other]),
  ).toEqual(['galley', 7, undefined])
  expect(given(async (room: string) => room)).resolves.toBe('galley')
  expect(given(room => room)).toBe('galley')
  // As a minifier leaves them
  expect(given(all, undefined, ['level', 'room'])).toEqual([7, 'galley'])
  expect(given(all, ['zone ${room}', 'at ${level}', 0])).toEqual(['zone ${room}', 'at 7', 0])
})
