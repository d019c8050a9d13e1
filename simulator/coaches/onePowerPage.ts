import type { CoachFile } from '../coach/CoachFile'
import goPowerSolar from './goPowerSolar'
import lithionics from './lithionics'
import smallShore from './smallShore'

/** Shows all of its power on one page: the battery, 30 A from shore, the generator and the sun. */
export default {
  like: [goPowerSolar, lithionics, smallShore],
  configuration: { views: { powerPage: true, acSettings: false, dcSettings: false, emsPage: true } },
} satisfies CoachFile
