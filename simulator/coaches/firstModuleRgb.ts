/*
 * Reuses the zones and circuits of moduleRgb, but files them under p8rgbv1 and gives the circuits
 * the type P8RGBV1.
 */
import type { CoachFile } from '../coach/CoachFile'
import { ModuleRgb } from '../coach/ModuleRgb'
import { circuits, zones } from './moduleRgb'

export default {
  about: 'Has the coloured lights of "moduleRgb" on the first version of their controller.',
  families: [ModuleRgb],
  configuration: { p8rgbv1: zones, circuits: circuits('P8RGBV1') },
} satisfies CoachFile
