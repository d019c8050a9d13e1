/*
 * Describes a coach whose middle air conditioner is fed over output 92. Its load, with room and
 * priority, therefore hangs on that dcDim circuit, and the room has checkDcDimForEms set.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Feeds the air conditioner of its middle room over an output.',
  configuration: {
    views: { emsPage: true },
    Hvac: { mid: { checkDcDimForEms: true } },
    circuits: {
      // Only the output tells whether it is shed.
      acLoad: { circuits: { 2: null } },
      dcDim: {
        circuits: {
          92: {
            refName: 'midHVAC',
            name: 'Mid A/C Power',
            type: 'dcDimEMS',
            emsLoads: { 1: { refName: 'midHVACStatus', name: 'Mid A/C', type: 'ems', room: 'mid', priority: 2 } },
          },
        },
      },
    },
  },
} satisfies CoachFile
