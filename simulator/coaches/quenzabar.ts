/*
 * Joins the battery system to the family of the same name and gives the ids of its five status
 * messages. These are not consecutive, so none follows from another.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Quenzabar } from '../coach/Quenzabar'

export default {
  about: 'Has a Quenzabar battery.',
  families: [Quenzabar],
  configuration: {
    power: { dcPower: { batterySystem: 'quenzabar' } },
    DGN: {
      status: {
        QUENZABAR_BATTERY_STATUS_1: '0351',
        QUENZABAR_BATTERY_STATUS_2: '0355',
        QUENZABAR_BATTERY_STATUS_3: '0356',
        QUENZABAR_BATTERY_STATUS_4: '0359',
        QUENZABAR_BATTERY_STATUS_5: '035C',
      },
    },
  },
} satisfies CoachFile
