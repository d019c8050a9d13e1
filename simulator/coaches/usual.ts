/*
 * Sets nothing but its text: no family, no configuration.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has what most coaches have.',
} satisfies CoachFile
