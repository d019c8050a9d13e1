/*
 * Joins the battery system to its family and gives the ids of two DC source messages.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Volta } from '../coach/Volta'

export default {
  about: 'Has a Volta battery with its own inverter and charger.',
  families: [Volta],
  configuration: {
    power: { dcPower: { batterySystem: 'volta' } },
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC', DC_SOURCE_STATUS_11: 'FEA5' } },
  },
} satisfies CoachFile
