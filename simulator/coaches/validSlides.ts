import type { CoachFile } from '../coach/CoachFile'
import { ValidSlides } from '../coach/ValidSlides'

/** Has two slide rooms with inflatable seals. */
export default {
  families: [ValidSlides],
  configuration: {
    views: { exterior: true },
    DGN: { status: { SLIDE_STATUS: 'FFE8', PROPRIETARY_STATUS: 'EFDF' } },
    warningMessages: {
      slide: { type: 'slide', message: 'genericIgnitionOffMessage', condition: { ignitionSwitchStatus: false } },
    },
    validSlides: {
      slides: [
        { name: 'Living Room', refName: 'livingRoom', priority: 1, extend: {}, retract: {} },
        { name: 'Bedroom', refName: 'bedroom', priority: 2, extend: {}, retract: {} },
      ],
    },
  },
} satisfies CoachFile
