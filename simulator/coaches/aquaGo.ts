/*
 * Describes a coach with an AquaGo water heater, and gives the number of its status message.
 */
import { AquaGo } from '../coach/AquaGo'
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has its hot water from an AquaGo.',
  families: [AquaGo],
  configuration: { aquaGo: true, DGN: { status: { WATERHEATER_STATUS: 'FFF7' } } },
} satisfies CoachFile
