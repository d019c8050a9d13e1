/*
 * Gives the fresh, grey and black tanks one shared object of type pads.
 */
import type { CoachFile } from '../coach/CoachFile'

const pads = { type: 'pads' }

export default {
  about: 'Has tanks of which only the quarters are known. The home screen shows them lying.',
  configuration: { tanks: { direction: 'horizontal', fresh: pads, grey: pads, black: pads } },
} satisfies CoachFile
