/*
 * Describes a coach with one Jaboni charger, at index 1 of the list, and a circuit for its panel.
 * The number FEC7 is the one that goPowerShunt lists as DC_SOURCE_STATUS_6.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Jaboni } from '../coach/SolarChargers'

export default {
  about: 'Has a solar charger of Jaboni.',
  families: [Jaboni],
  configuration: {
    power: { dcPower: { solar: { chargers: ['', 'jaboni'] } } },
    circuits: { solarDcSource: { circuits: { 1: { refName: 'solarPanel', type: 'solarPanel' } } } },
    DGN: {
      status: {
        SOLAR_CONFIG_STATUS: 'FEB2',
        SOLAR_CONTROLLER_STATUS: 'FEB3',
        SOLAR_DC_SOURCE_STATUS: 'FEC7',
        SOLAR_TEMP_STATUS: 'FE81',
      },
    },
  },
} satisfies CoachFile
