import type { CoachFile } from '../coach/CoachFile'

/** Has an inverter by Go Power!, whose charger finds a volt where there is none. */
export default {
  configuration: {
    power: { acPower: { inverter: { type: 'goPower' } } },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8' } },
  },
} satisfies CoachFile
