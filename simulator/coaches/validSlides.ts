/*
 * Lists two slide rooms with priorities 1 and 2 for the family ValidSlides. The warnings come from
 * `restsWhileDriving`, called for 'slide', and are not written out here.
 */
import type { CoachFile } from '../coach/CoachFile'
import { restsWhileDriving } from '../coach/keys'
import { ValidSlides } from '../coach/ValidSlides'

export default {
  about: 'Has two slide rooms with inflatable seals.',
  families: [ValidSlides],
  configuration: {
    views: { exterior: true },
    DGN: { status: { SLIDE_STATUS: 'FFE8', PROPRIETARY_STATUS: 'EFDF' } },
    warningMessages: restsWhileDriving('slide'),
    validSlides: {
      slides: [
        { name: 'Living Room', refName: 'livingRoom', priority: 1, extend: {}, retract: {} },
        { name: 'Bedroom', refName: 'bedroom', priority: 2, extend: {}, retract: {} },
      ],
    },
  },
} satisfies CoachFile
