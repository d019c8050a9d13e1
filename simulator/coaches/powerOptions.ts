import type { CoachFile } from '../coach/CoachFile'
import { Options, optionsOf } from '../coach/Options'

/** Tells in option frames how its automatic start is set, the size of its shore breaker, and whether anybody manages its energy. */
export default {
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
