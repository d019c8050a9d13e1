import type { CoachFile } from '../coach/CoachFile'
import goPowerSolar from './goPowerSolar'

/** Shows its two solar chargers of Go Power! as one. */
export default {
  like: [goPowerSolar],
  configuration: { power: { dcPower: { solar: { cumulativeCharger: true } } } },
} satisfies CoachFile
