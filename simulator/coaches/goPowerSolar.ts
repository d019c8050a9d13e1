/*
 * Describes a coach with two Go Power chargers, each played by a family of its own, and lists the
 * status messages that belong to them.
 */
import type { CoachFile } from '../coach/CoachFile'
import { FirstGoPower, SecondGoPower } from '../coach/SolarChargers'

/**
 * The chargers stand at indexes 1 and 2 of their list; without its first entry both would move
 * down by one.
 */
export default {
  about: 'Has two solar chargers of Go Power.',
  families: [FirstGoPower, SecondGoPower],
  configuration: {
    power: { dcPower: { solar: { chargers: ['', 'goPower', 'goPower'] } } },
    DGN: {
      status: {
        DEVICE_DATA: 'EBFF',
        SOLAR_CONFIG_STATUS: 'FEB2',
        SOLAR_CONTROLLER_BATTERY_STATUS: 'FE80',
        SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS: 'FDFF',
        SOLAR_CONTROLLER_STATUS: 'FEB3',
        SOLAR_CONTROLLER_STATUS_2: 'FE85',
        SOLAR_CONTROLLER_STATUS_3: 'FE84',
        SOLAR_CONTROLLER_STATUS_4: 'FE83',
        SOLAR_CONTROLLER_STATUS_5: 'FE82',
        SOLAR_EQUALIZATION_STATUS: 'FEAF',
        SOLAR_TEMP_STATUS: 'FE81',
      },
    },
  },
} satisfies CoachFile
