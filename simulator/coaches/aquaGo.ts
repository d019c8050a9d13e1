import { AquaGo } from '../coach/AquaGo'
import type { CoachFile } from '../coach/CoachFile'

/** Has its hot water from an AquaGo. */
export default {
  families: [AquaGo],
  configuration: { aquaGo: true, DGN: { status: { WATERHEATER_STATUS: 'FFF7' } } },
} satisfies CoachFile
