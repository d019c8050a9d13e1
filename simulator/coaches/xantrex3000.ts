/*
 * Names the other coach as its base and changes only the inverter type.
 */
import type { CoachFile } from '../coach/CoachFile'
import xantrex from './xantrex'

export default {
  about: 'Has the larger Xantrex inverter.',
  like: [xantrex],
  configuration: { power: { acPower: { inverter: { type: 'xantrex3000' } } } },
} satisfies CoachFile
