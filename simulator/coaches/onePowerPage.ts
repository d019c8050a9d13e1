/*
 * Puts three other coaches together and sets the views on top: powerPage and emsPage on,
 * acSettings and dcSettings off.
 */
import type { CoachFile } from '../coach/CoachFile'
import goPowerSolar from './goPowerSolar'
import lithionics from './lithionics'
import smallShore from './smallShore'

export default {
  about: 'Shows battery, shore power, generator and solar chargers on one page.',
  like: [goPowerSolar, lithionics, smallShore],
  configuration: { views: { powerPage: true, acSettings: false, dcSettings: false, emsPage: true } },
} satisfies CoachFile
