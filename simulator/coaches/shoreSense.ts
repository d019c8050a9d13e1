import type { CoachFile } from '../coach/CoachFile'
import { Indicators } from '../coach/Indicators'

/** Has an automatic start that rests on shore power, and says what it does. */
export default {
  families: [Indicators],
  configuration: {
    circuits: {
      agsStatus: { circuits: { 174: { refName: 'shoreOverride', name: 'Shore Override', type: 'agsParameter' } } },
      dummyPGN: {
        name: 'Indicators',
        statusPGN: '0x19FFB800',
        selected: true,
        circuits: { 6: { refName: 'shoreSense', name: 'Shore Sense', watchDummy: true } },
      },
    },
  },
} satisfies CoachFile
