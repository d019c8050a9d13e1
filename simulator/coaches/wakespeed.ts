/*
 * Joins the regulator type 'ws500' to its family, with the alternator at charger circuit 5. The
 * coach in renogy.ts uses the same family, so a change there reaches both.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Wakespeed } from '../coach/Regulator'

export default {
  about: 'Has a Wakespeed regulator at its alternator: turn the ignition on.',
  families: [Wakespeed],
  configuration: {
    power: { dcPower: { batteryRegulator: 'ws500' }, acPower: { inverter: { hideCharger: true } } },
    circuits: { charger: { circuits: { 5: { refName: 'alternatorStatus', name: 'Alternator' } } } },
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC', DC_SOURCE_STATUS_11: 'FEA5' } },
  },
} satisfies CoachFile
