/*
 * Describes a coach whose shore power is read on two legs, entries 6 and 134 of atsStat1, with
 * four other entries there set to null. The generator input is an option in the first byte of
 * entry 6 of E210.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Options, optionsOf } from '../coach/Options'

export default {
  about: 'Has a power monitor in place of a transfer switch, and tells in an option whether the generator feeds it.',
  families: [Options],
  configuration: {
    power: { readingsFrom: 'inverter', acPower: { transferSwitch: 'acPowerMonitor' } },
    circuits: {
      atsStat1: {
        circuits: {
          6: { refName: 'leg1', type: 'shore' },
          134: { refName: 'leg2', type: 'shore' },
          ...{ 9: null, 25: null, 137: null, 153: null },
        },
      },
      E210: optionsOf({ 6: { refName: 'generatorInput', type: 'options', byte1: { refName: 'OptGeneratorInput' } } }),
    },
  },
} satisfies CoachFile
