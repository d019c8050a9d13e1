/*
 * Adds a parameter, 174, for the override and an indicator, 6, for what the start does.
 * `indicatorsOf` makes the whole dummyPGN group, so further indicators belong in its argument.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Indicators, indicatorsOf } from '../coach/Indicators'

export default {
  about: 'Has an automatic start that rests on shore power, and says what it does.',
  families: [Indicators],
  configuration: {
    circuits: {
      agsStatus: { circuits: { 174: { refName: 'shoreOverride', name: 'Shore Override', type: 'agsParameter' } } },
      dummyPGN: indicatorsOf({ 6: { refName: 'shoreSense', name: 'Shore Sense', watchDummy: true } }),
    },
  },
} satisfies CoachFile
