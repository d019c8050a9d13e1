/*
 * Joins the regulator type to its family, makes charger circuit 5 the alternator's status, hides
 * the inverter's charger and gives the ids of two status messages.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Raza } from '../coach/Regulator'

export default {
  about: 'Has an ARCO Raza regulator at its alternator: turn the ignition on.',
  families: [Raza],
  configuration: {
    power: { dcPower: { batteryRegulator: 'raza' }, acPower: { inverter: { hideCharger: true } } },
    circuits: { charger: { circuits: { 5: { refName: 'alternatorStatus', name: 'Alternator' } } } },
    DGN: { status: { CHARGER_STATUS_2: 'FEA3', PROPRIETARY_STATUS: 'EFDF' } },
  },
} satisfies CoachFile
