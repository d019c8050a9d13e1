import type { CoachFile } from '../coach/CoachFile'
import { Wakespeed } from '../coach/Regulator'

/** Has a Renogy battery with an alternator, which speaks as a Wakespeed regulator does: turn the ignition on. */
export default {
  families: [Wakespeed],
  configuration: {
    power: { dcPower: { batterySystem: 'renogy' } },
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC', DC_SOURCE_STATUS_11: 'FEA5' } },
  },
} satisfies CoachFile
