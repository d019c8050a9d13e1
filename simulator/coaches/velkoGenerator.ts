/*
 * Gives circuit 88 a start key that sends a single message when pressed, sets circuit 87 to null
 * and turns expandedGenStatus off.
 */
import type { CoachFile } from '../coach/CoachFile'

const start = ['can,0x19FFDA00,01,FF,FF,FF,FF,FF,FF,FF']

export default {
  about: 'Has a Velko generator, which starts without a question.',
  configuration: {
    power: { acPower: { expandedGenStatus: false } },
    circuits: {
      dcDim: {
        circuits: { 87: null, 88: { refName: 'velkoGenStart', name: 'Start', type: 'generator', press: start } },
      },
    },
  },
} satisfies CoachFile
