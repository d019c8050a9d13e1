import type { CoachFile } from '../coach/CoachFile'
import airConditioners from './airConditioners'
import aquaGo from './aquaGo'
import climate from './climate'
import energyManagement from './energyManagement'
import fans from './fans'
import fusion from './fusion'
import hydronicHeater from './hydronicHeater'
import jlAudio from './jlAudio'
import magnum from './magnum'
import moduleRgb from './moduleRgb'
import options from './options'
import orvathGenerator from './orvathGenerator'
import rero from './rero'
import seats from './seats'
import shades from './shades'
import tanks from './tanks'
import varioHeat from './varioHeat'

/** Has every family that the panel can show. */
export default {
  like: [
    airConditioners,
    aquaGo,
    climate,
    energyManagement,
    fans,
    fusion,
    hydronicHeater,
    jlAudio,
    magnum,
    moduleRgb,
    options,
    orvathGenerator,
    rero,
    seats,
    shades,
    tanks,
    varioHeat,
  ],
} satisfies CoachFile
