import type { CoachFile } from '../coach/CoachFile'
import { Options, optionsOf } from '../coach/Options'

/** Has a monitor in place of a transfer switch. A controller tells it in an option whether the generator feeds the coach. */
export default {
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
