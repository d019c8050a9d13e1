/*
 * Puts one placeholder at a time into the command of a lamp, presses it, and looks at the frame
 * that leaves. Each variable names a path to a value and perhaps an operation or aliases.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../coach'

// With level 9, next gives 10 or 0A and double 18 or 12. Half gives 4.5 and huge 900, neither of
// which is a whole number that fits a byte. Text and booleans need an alias.
test.each<[byte: string, sent: string | undefined]>([
  ['0x05', '05'],
  ['FF', 'FF'],
  ['{{level}}', '09'],
  ['{{next}}', '0A'],
  ['{{half}}', undefined],
  ['{{double}}', '12'],
  ['{{huge}}', undefined],
  ['{{off}}', '00'],
  ['{{text}}', undefined],
  ['{{on}}', '01'],
  ['{{switch}}', undefined],
  ['{{second}}', '02'],
  ['{{nowhere}}', undefined],
  ['{{operation}}', undefined],
  ['{{constructor}}', undefined],
  ['{{unknown}}', undefined],
])('a command with %s', (byte, sent) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const value = 'lamp.level'
  const coach = aCoach({
    canVariables: {
      level: { value },
      next: { value, operation: 'increment' },
      half: { value, operation: 'divide', divisor: 2 },
      double: { value, operation: 'multiply', multiplier: 2 },
      huge: { value, operation: 'multiply', multiplier: 100 },
      off: { value: 'lamp.mode', aliases: { OFF: 0 } },
      text: { value: 'lamp.mode' },
      on: { value: 'lamp.isOn', aliases: { true: 1, false: 0 } },
      switch: { value: 'lamp.isOn' },
      second: { value: 'lamp.levels.1' },
      nowhere: { value: 'powerSvc.power.absent.volts' },
      operation: { value: 'powerSvc.populatePower' },
    },
    circuits: {
      dcDim: {
        circuits: {
          3: {
            refName: 'lamp',
            level: 9,
            levels: [1, 2],
            mode: 'OFF',
            isOn: true,
            press: [`can,0x19FEDB00,1,${byte},0,0,0,0,0,0`],
          },
        },
      },
    },
  })
  coach.dgnSvc.configCan('lamp', 'press')
  // Without a usable byte the whole command is withheld; no frame goes out with a gap or a zero
  // instead.
  expect(coach.sent).toEqual(sent ? [`19FEDB00 01 ${sent} 00 00 00 00 00 00`] : [])
})
