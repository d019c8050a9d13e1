/*
 * Picks the inverter type and gives the id of its DC status message in hex digits.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has an inverter by Progressive Dynamics.',
  configuration: {
    power: { acPower: { inverter: { type: 'progressiveDynamics' } } },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8' } },
  },
} satisfies CoachFile
