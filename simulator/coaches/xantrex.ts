/*
 * Picks the inverter type and gives the ids of three messages, without a family. The coach in
 * xantrex3000.ts is based on this one.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has a Xantrex inverter, which tells its settings and is off at first.',
  configuration: {
    power: { acPower: { inverter: { type: 'xantrex' } } },
    DGN: {
      status: { INVERTER_DC_STATUS: 'FEE8', INVERTER_CONFIGURATION_STATUS_3: 'FECE', PROPRIETARY_STATUS: 'EFDF' },
    },
  },
} satisfies CoachFile
