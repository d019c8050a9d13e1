/*
 * Describes a coach with a house battery of two Lithionics systems, and lists the status messages
 * they need.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Lithionics } from '../coach/Lithionics'

/**
 * The two devices are told apart by their keys, bms and bms2; the names are for display, and the
 * rear one hides its serial number.
 */
export default {
  about: 'Has two Lithionics systems as its house battery.',
  families: [Lithionics],
  configuration: {
    power: {
      dcPower: { batterySystem: 'lithionics' },
      lithionics: { devices: { bms: { name: 'Front' }, bms2: { name: 'Rear', hideSerialNumber: true } } },
    },
    DGN: {
      status: {
        DC_SOURCE_STATUS_2: 'FFFC',
        DC_SOURCE_STATUS_3: 'FFFB',
        DC_SOURCE_STATUS_11: 'FEA5',
        LITHIONICS_PROPRIETARY_STATUS_1: 'FF80',
        LITHIONICS_PROPRIETARY_STATUS_2: 'FF81',
        LITHIONICS_PROPRIETARY_STATUS_3: 'FF82',
        LITHIONICS_PROPRIETARY_STATUS_6: 'FF85',
      },
    },
  },
} satisfies CoachFile
