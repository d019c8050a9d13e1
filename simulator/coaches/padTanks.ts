import type { CoachFile } from '../coach/CoachFile'

const pads = { type: 'pads' }

/** Has tanks of which only the quarters are known. The home screen shows them lying. */
export default {
  configuration: { tanks: { direction: 'horizontal', fresh: pads, grey: pads, black: pads } },
} satisfies CoachFile
