/*
 * Gives the ids of two sensor messages and one type to three tanks.
 */
import type { CoachFile } from '../coach/CoachFile'

/**
 * One object for all three, so a change reaches each.
 */
const ultrasound = { type: 'sondrel' }

export default {
  about: 'Has tanks that are measured by ultrasound.',
  configuration: {
    DGN: { status: { SONDREL_SENSOR_STATUS: '4390', SONDREL_SIGNAL_STRENGTH: '4391' } },
    tanks: { fresh: ultrasound, grey: ultrasound, black: ultrasound },
  },
} satisfies CoachFile
