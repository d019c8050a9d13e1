import type { CoachFile } from '../coach/CoachFile'

/** Has gas on board, next to its water tanks. */
export default {
  configuration: {
    tanks: { lpg: { title: 'LPG', present: true } },
    circuits: { tanks: { circuits: { 3: { refName: 'lpgTank', name: 'LPG' } } } },
  },
} satisfies CoachFile
