/*
 * Describes a coach with two inverters of the type cotek. Their number, the list of types and the
 * second circuits under inverter and charger belong together.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has two inverters that share the work.',
  configuration: {
    power: { acPower: { numberOfInverter: 2, inverter: { type: ['cotek', 'cotek'] } } },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8' } },
    circuits: {
      inverter: { circuits: { 2: { refName: 'inverter2Status', name: 'Inverter 2' } } },
      charger: { circuits: { 2: { refName: 'charger2Status', name: 'Charger 2' } } },
    },
  },
} satisfies CoachFile
