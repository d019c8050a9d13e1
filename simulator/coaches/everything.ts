import type { CoachFile } from '../coach/CoachFile'
import airConditioners from './airConditioners'
import aquaGo from './aquaGo'
import climate from './climate'
import fans from './fans'
import options from './options'
import tanks from './tanks'
import varioHeat from './varioHeat'

/** Has every family that the panel can show. */
export default { like: [airConditioners, aquaGo, climate, fans, options, tanks, varioHeat] } satisfies CoachFile
