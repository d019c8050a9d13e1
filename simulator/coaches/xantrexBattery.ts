/*
 * Joins the battery system to its family and gives the ids of four status messages, three of the
 * battery and one of the DC source.
 */
import type { CoachFile } from '../coach/CoachFile'
import { XANTREX_COUNT, XantrexBattery } from '../coach/XantrexBattery'

/**
 * Goes under the key XANTREX_COUNT from the family's module, so both use one number.
 */
const count = { refName: 'xantrexCount', type: 'power', systems: ['batteryInstance'], device: 'xantrexBattery' }

export default {
  about: 'Has a Xantrex battery of three packs.',
  families: [XantrexBattery],
  configuration: {
    power: { dcPower: { batterySystem: 'xantrexBattery' } },
    circuits: { agsStatus: { circuits: { [XANTREX_COUNT]: count } } },
    DGN: {
      status: {
        BATTERY_STATUS_1: 'FE95',
        BATTERY_STATUS_2: 'FE94',
        BATTERY_STATUS_6: 'FE90',
        DC_SOURCE_STATUS_2: 'FFFC',
      },
    },
  },
} satisfies CoachFile
