/*
 * Sets the type of the inverter and its status message, and names no families.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has a Go Power inverter, whose charger finds a volt where there is none.',
  configuration: {
    power: { acPower: { inverter: { type: 'goPower' } } },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8' } },
  },
} satisfies CoachFile
