/*
 * Gathers the other coaches of this folder into one big coach. It has no families or configuration
 * of its own: what it is comes from the coaches listed under `like`.
 */
import type { CoachFile } from '../coach/CoachFile'
import airConditioners from './airConditioners'
import aquaGo from './aquaGo'
import audioVideo from './audioVideo'
import chassisBridge from './chassisBridge'
import climate from './climate'
import doorLocks from './doorLocks'
import energyManagement from './energyManagement'
import fans from './fans'
import fusion from './fusion'
import goPowerSolar from './goPowerSolar'
import hydronicHeater from './hydronicHeater'
import jlAudio from './jlAudio'
import leveling from './leveling'
import machinery from './machinery'
import magnum from './magnum'
import moduleRgb from './moduleRgb'
import options from './options'
import orvathGenerator from './orvathGenerator'
import rero from './rero'
import seats from './seats'
import shades from './shades'
import tanks from './tanks'
import varioHeat from './varioHeat'

/**
 * Coaches in this list should not claim the same number for different things. The indicators show
 * how: options has 1 to 3, orvathGenerator 4 and 5, machinery 11 and 12.
 */
export default {
  about: 'Has every family that the panel can show.',
  like: [
    airConditioners,
    aquaGo,
    audioVideo,
    chassisBridge,
    climate,
    doorLocks,
    energyManagement,
    fans,
    fusion,
    goPowerSolar,
    hydronicHeater,
    jlAudio,
    leveling,
    machinery,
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
