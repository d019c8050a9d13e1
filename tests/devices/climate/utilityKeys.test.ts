/*
 * Checks that a utility key with separate on and off commands acts once per touch. Each of two
 * rounds puts a finger on the key, lets the circuit report while the finger is still down, and
 * then lifts it. The lift must not switch a second time on account of that report.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../../app/core/gestures'
import type { ClimateUtility } from '../../../app/devices/climate/utilityKeys'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

test('a key with "on" and "off" switches once with each touch, whatever the coach says meanwhile', () => {
  const command = (code: string) => [`can,0x19FEDB00,0x03,0xFF,0xC8,0x${code},0xFF,0x00,0xFF,0xFF`]
  const fireplace = { refName: 'fireplace', type: 'hvacUtilities', on: command('01'), off: command('03') }
  const coach = aCoach({ circuits: { dcDim: { circuits: { 3: fireplace } } } })
  const { RootState, hvacPaneCtrl, receive, sent } = coach
  for (const level of [200, 0]) {
    const finger = touchKey(
      coach,
      circuitTouch({}, event =>
        hvacPaneCtrl.hvacUtilitiesPressType(RootState.circuits.fireplace as ClimateUtility, event),
      ),
    )
    vi.advanceTimersByTime(300)
    // Reports 0 until a command has left, then 200 in the first round and 0 in the second.
    receive('1FEDA', [3, 0, Number(sent.length > 0) * level, 252])
    vi.advanceTimersByTime(100)
    finger.lift()
  }
  expect(sent.map(frame => frame.slice(9, 20))).toEqual(['03 FF C8 01', '03 FF C8 03'])
})
