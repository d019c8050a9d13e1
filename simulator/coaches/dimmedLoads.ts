import type { CoachFile } from '../coach/CoachFile'

/** Feeds the air conditioner of its middle room over an output, which is all that tells whether it is shed. */
export default {
  configuration: {
    views: { emsPage: true },
    Hvac: { mid: { checkDcDimForEms: true } },
    circuits: {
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
