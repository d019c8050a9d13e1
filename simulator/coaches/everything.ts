import type { CoachFile } from '../coach/CoachFile'
import airConditioners from './airConditioners'
import aquaGo from './aquaGo'
import climate from './climate'
import fans from './fans'
import hydronicHeater from './hydronicHeater'
import moduleRgb from './moduleRgb'
import options from './options'
import seats from './seats'
import shades from './shades'
import tanks from './tanks'
import varioHeat from './varioHeat'

/** Has every family that the panel can show. */
export default {
  like: [airConditioners, aquaGo, climate, fans, hydronicHeater, moduleRgb, options, seats, shades, tanks, varioHeat],
} satisfies CoachFile
