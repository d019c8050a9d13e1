/*
 * Describes a coach that reports its power settings as options, keyed by number: 8 and 9 for the
 * automatic start, 10 and 97 for energy management and the shore breaker.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Options, optionsOf } from '../coach/Options'

export default {
  about: 'Tells in options how its automatic start is set, and how much it may take from the shore.',
  families: [Options],
  configuration: {
    views: { emsPage: true },
    circuits: {
      E210: optionsOf({
        8: { refName: 'startOptions', type: 'e210power' },
        9: { refName: 'startTriggers', type: 'triggers' },
        10: { refName: 'emsDisable', type: 'status' },
        97: { refName: 'shoreBreakerSize', type: 'status' },
      }),
    },
  },
} satisfies CoachFile
