/*
 * Joins the battery system to its family and gives the id of its status message.
 */
import type { CoachFile } from '../coach/CoachFile'
import { RELION_COUNT, Relion } from '../coach/Relion'

/**
 * Its key, RELION_COUNT, comes from the family's module, so both use one number.
 */
const count = { refName: 'relionCount', type: 'power', systems: ['batteryInstance'], device: 'relion' }

export default {
  about: 'Has four Relion batteries.',
  families: [Relion],
  configuration: {
    power: { dcPower: { batterySystem: 'relion' } },
    circuits: { agsStatus: { circuits: { [RELION_COUNT]: count } } },
    DGN: { status: { RELION_BATTERY_STATUS: '05FF' } },
  },
} satisfies CoachFile
