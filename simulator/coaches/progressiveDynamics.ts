import type { CoachFile } from '../coach/CoachFile'

/** Has an inverter by Progressive Dynamics. */
export default {
  configuration: {
    power: { acPower: { inverter: { type: 'progressiveDynamics' } } },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8' } },
  },
} satisfies CoachFile
