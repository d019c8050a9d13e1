import type { CoachFile } from '../coach/CoachFile'
import xantrex from './xantrex'

/** Has the larger Xantrex inverter. */
export default {
  like: [xantrex],
  configuration: { power: { acPower: { inverter: { type: 'xantrex3000' } } } },
} satisfies CoachFile
