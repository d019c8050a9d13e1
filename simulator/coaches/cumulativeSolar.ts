/*
 * Takes over the coach of goPowerSolar and adds a single setting, cumulativeCharger.
 */
import type { CoachFile } from '../coach/CoachFile'
import goPowerSolar from './goPowerSolar'

export default {
  about: 'Has two solar chargers of Go Power, and shows them as one.',
  like: [goPowerSolar],
  configuration: { power: { dcPower: { solar: { cumulativeCharger: true } } } },
} satisfies CoachFile
