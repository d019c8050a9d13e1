/*
 * Describes a coach with an Orvath generator and two indicators, one for its fault and one for its
 * running. They take 4 and 5, as options has 1 to 3 and `everything` includes both coaches.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Indicators, indicatorsOf } from '../coach/Indicators'
import { OrvathGenerator } from '../coach/OrvathGenerator'

export default {
  about: 'Has an Orvath generator, with an indicator of its own for faults.',
  families: [OrvathGenerator, Indicators],
  configuration: {
    power: { acPower: { hasOrvathGenerator: true, generator: { genStatusBar: true } } },
    DGN: { status: { GENERATOR_STATUS_2: 'FFDB' } },
    circuits: {
      dummyPGN: indicatorsOf({
        4: { refName: 'genFaultStatus', name: 'Generator Fault' },
        5: { refName: 'dmGenStatusBar', name: 'Generator Runs' },
      }),
    },
  },
} satisfies CoachFile
