/*
 * Describes a coach whose automatic start is a circuit on an output of the main controller. The
 * option in E210 refers to that circuit by its refName, powerGuard, and repeats its name, so a new
 * name has to go into both.
 */
import type { CoachFile } from '../coach/CoachFile'
import { output } from '../coach/keys'
import { Options, optionsOf } from '../coach/Options'

/**
 * Serves as the key of the circuit and as the output in its commands, where 91 becomes 5B.
 */
const START = 91

export default {
  about: 'Switches its automatic start on an output, and calls it by another name.',
  families: [Options],
  configuration: {
    circuits: {
      dcDim: {
        circuits: {
          [START]: {
            refName: 'powerGuard',
            name: 'Power Guard',
            type: 'ags',
            on: [output(START, 'on')],
            off: [output(START, 'off')],
          },
        },
      },
      E210: optionsOf({
        7: {
          refName: 'startOptions',
          type: 'options',
          byte1: {
            refName: 'otherStart',
            cv: { refName: 'otherStart', type: 'optsAltAgs', altAGS: 'powerGuard', agsName: 'Power Guard' },
          },
        },
      }),
    },
  },
} satisfies CoachFile
