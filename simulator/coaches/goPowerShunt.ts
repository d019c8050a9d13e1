/*
 * Describes a coach whose house battery is measured by two shunts. Each shunt has a family of its
 * own, so numOfShunts has to agree with the length of that list.
 */
import type { CoachFile } from '../coach/CoachFile'
import { FirstShunt, SecondShunt } from '../coach/GoPowerShunt'

export default {
  about: 'Has two shunts of Go Power, each at a part of the house battery.',
  families: [FirstShunt, SecondShunt],
  configuration: {
    power: { dcPower: { batterySystem: 'goPowerShunt', numOfShunts: 2 } },
    DGN: {
      status: {
        DC_SOURCE_STATUS_2: 'FFFC',
        DC_SOURCE_STATUS_6: 'FEC7',
        DC_SOURCE_CONFIGURATION_STATUS_1: 'FDF7',
        PROPRIETARY_STATUS: 'EFDF',
      },
    },
  },
} satisfies CoachFile
