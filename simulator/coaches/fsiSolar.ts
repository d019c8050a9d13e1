/*
 * Describes a coach with five FSi chargers and the status messages they need. The chargers stand
 * at indexes 1 to 5, so the first entry keeps their places.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Fsi } from '../coach/SolarChargers'

export default {
  about: 'Has five solar chargers of FSi.',
  families: [Fsi],
  configuration: {
    power: { dcPower: { solar: { chargers: ['', 'fsi', 'fsi', 'fsi', 'fsi', 'fsi'] } } },
    DGN: {
      status: {
        SOLAR_CONFIG_STATUS: 'FEB2',
        SOLAR_CONTROLLER_BATTERY_STATUS: 'FE80',
        SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS: 'FDFF',
        SOLAR_CONTROLLER_STATUS: 'FEB3',
      },
    },
  },
} satisfies CoachFile
