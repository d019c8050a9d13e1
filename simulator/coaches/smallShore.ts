/*
 * Sets a breaker of 30 A, one of the three sizes on offer. The circuit '26' is in hex digits: it
 * is 38, the shoreBreaker under agsStatus, so the two change together.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Is connected to 30 A, of which the owner says how much he may take.',
  configuration: {
    power: {
      acPower: {
        transferSwitch: '40350',
        shoreBreakerSize: 30,
        shoreBreakerSizeCircuit: '26',
        breakerSizeList: [15, 20, 30],
      },
    },
    circuits: {
      atsStat1: { circuits: { 9: { refName: 'leg1' }, 137: { refName: 'leg2' }, 25: null, 153: null } },
      agsStatus: { circuits: { 38: { refName: 'shoreBreaker', name: 'Shore Breaker', type: 'agsParameter' } } },
    },
  },
} satisfies CoachFile
