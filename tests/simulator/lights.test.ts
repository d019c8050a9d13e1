/*
 * Sends commands for lights to a simulated coach and compares the last status on its bus with the
 * expected bytes. Each case is a list of steps with time in between, because toggling, remembered
 * levels, dimming and timed lights depend on what came before.
 */
import { expect, test } from 'vitest'
import { readable } from '../../simulator/bus'
import { Coach } from '../../simulator/coach/Coach'

const DIMMER = '1FEDB'
/**
 * Commands with this DGN are answered by 1FFBD, those of the dimmer by 1FEDA, which is why
 * statusAfter is given both.
 */
const LOAD = '1FFBC'
/**
 * Two of these a second apart, and then a command with 04 as its fourth byte, leave light 01 at 64
 * instead of C8.
 */
const hold = '01 FF C8 15 FF 00'

/** Sends commands, each with the seconds until the next, and gives the last status of the light. */
function statusAfter(command: string, status: string, steps: [bytes: string, seconds: number][]): string | undefined {
  const coach = new Coach(() => {})
  const heard: string[] = []
  coach.bus.join({ hear: frame => heard.push(readable(frame)) })
  for (const [bytes, seconds] of steps) {
    coach.send(
      command,
      bytes.split(' ').map(byte => Number.parseInt(byte, 16)),
    )
    // The time counts: 0.2 seconds after the toggle the light is at 50, after a whole second at
    // C8.
    coach.advance(seconds)
  }
  // Looks for the DGN and the instance of the first step, such as "1FEDA 01", so all steps of a
  // case must address one light. Without such a status the result is undefined.
  return heard.findLast(frame => frame.startsWith(`${status} ${steps[0][0].slice(0, 2)}`))
}

test.each<[string, [string, number][], string]>([
  ['goes on', [['01 FF FB 05 FF 00', 1]], '01 FF C8 FC FF 05 F4 FF'],
  ['is on its way', [['01 FF FB 05 FF 00', 0.2]], '01 FF 50 FC FF 05 F4 FF'],
  [
    'goes on and off',
    [
      ['01 FF FB 05 FF 00', 1],
      ['01 FF FB 05 FF 00', 1],
    ],
    '01 FF 00 FC FF 05 F0 FF',
  ],
  ['goes to a level', [['01 FF 64 00 FF 00', 1]], '01 FF 64 FC FF 00 F4 FF'],
  [
    'comes back to the level that it had',
    [
      ['01 FF 64 00 FF 00', 1],
      ['01 FF 00 06 FF 00', 1],
      ['01 FF FB 00 FF 00', 1],
    ],
    '01 FF 64 FC FF 00 F4 FF',
  ],
  [
    'is dimmed while the key is held, which says so every second',
    [
      ['01 FF C8 01 FF 00', 1],
      [hold, 1],
      [hold, 1],
      ['01 FF C8 04 FF 00', 5],
    ],
    '01 FF 64 FC FF 04 F4 FF',
  ],
  ['goes off when its time is over', [['01 FF C8 01 03 00', 4]], '01 FF 00 FC FF 01 F0 FF'],
  ['cannot be dimmed', [['05 FF 64 00 FF 00', 1]], '05 FF C8 FC FF 00 F4 FF'],
])('a light %s', (_, steps, status) => {
  expect(statusAfter(DIMMER, '1FEDA', steps)).toBe(`1FEDA ${status}`)
})

test('a light on a relay goes on', () => {
  expect(statusAfter(LOAD, '1FFBD', [['13 FF C8 00 05 FF', 1]])).toBe('1FFBD 13 FF C8 FF FF FF FF FF')
})
