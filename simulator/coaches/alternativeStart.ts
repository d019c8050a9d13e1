import type { CoachFile } from '../coach/CoachFile'
import { Options } from '../coach/Options'

const output = (command: string) => [`can,0x19FEDB00,5B,FF,C8,${command},FF,00,FF,FF`]

/** Switches its automatic start on an output, and calls it by another name. */
export default {
  families: [Options],
  configuration: {
    circuits: {
      dcDim: {
        circuits: {
          91: { refName: 'powerGuard', name: 'Power Guard', type: 'ags', on: output('01'), off: output('03') },
        },
      },
      E210: {
        name: 'Options',
        statusPGN: '0x19E21000',
        selected: true,
        circuits: {
          7: {
            refName: 'startOptions',
            type: 'options',
            byte1: {
              refName: 'otherStart',
              cv: { refName: 'otherStart', type: 'optsAltAgs', altAGS: 'powerGuard', agsName: 'Power Guard' },
            },
          },
        },
      },
    },
  },
} satisfies CoachFile
