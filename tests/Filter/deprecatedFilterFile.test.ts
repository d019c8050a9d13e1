/*
 * Checks the comma-separated text that processNodeList makes of a coach configuration: pairs of a
 * message number and a circuit.
 */
import { expect, test } from 'vitest'
import type { CoachConfig } from '../../app/config/CoachConfig'
import { deprecatedFilterFile } from '../../classes/Filter/deprecatedFilterFile'

test('an older module is told every status message with its circuits', () => {
  const circuits = {
    tanks: { statusPGN: '0x19FFB700', circuits: { '-1': { refName: 'fresh' } } },
    dcDim: {
      statusPGN: '0x19FEDA00',
      circuits: {
        2: { refName: 'ceiling' },
        1: { refName: 'entry' },
        5: { refName: 'porch', statusCircuit: 97 },
        6: { refName: 'step', statusCircuit: '97' },
        7: { refName: 'pump', statusPGN: '0x18FFBD00' },
        8: { refName: 'silent', statusPGN: null },
        9: null,
        10: 'a text',
      },
    },
    overview: { circuits: { 1: { refName: 'nothing' } } },
    solarDcSource: { statusPGN: '0x19FEC700', circuits: { 1: { refName: 'solar' } } },
  }
  const text = new deprecatedFilterFile().processNodeList({ circuits } as unknown as CoachConfig)
  // 0x19FEDA00 becomes 1FEDA, and a circuit's own statusPGN, as that of the pump, goes before its
  // group's. The circuit is statusCircuit where given, else the key; 97 and '97' make one pair.
  // Entries that are null, a text or without a status message are left out.
  expect(text).toBe('1FEDA,1,1FEDA,2,1FEDA,97,1FFBD,7,1FFB7,-1')
})
