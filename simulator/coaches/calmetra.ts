/*
 * Describes a coach whose house battery has a Calmetra monitor, instance 1, and gives the numbers
 * of the status messages that go with it: a proprietary one and several about DC sources.
 */
import { Calmetra } from '../coach/Calmetra'
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has a Calmetra monitor at its house battery.',
  families: [Calmetra],
  configuration: {
    power: { dcPower: { batterySystem: 'calmetra', house: { calmetraInst: 1 } } },
    DGN: {
      status: {
        CALMETRA_PROPRIETARY_B_STATUS: 'FF09',
        DC_SOURCE_CONFIGURATION_STATUS_1: 'FDF7',
        DC_SOURCE_STATUS_2: 'FFFC',
        DC_SOURCE_STATUS_3: 'FFFB',
        DC_SOURCE_STATUS_12: 'FDF8',
        DC_SOURCE_STATUS_13: 'FDE7',
      },
    },
  },
} satisfies CoachFile
