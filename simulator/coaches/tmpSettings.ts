/*
 * Lists one option of each of three types: a selection, a check box and a value. Of the
 * selection's values, only 'Manual' sends a message.
 */
import type { CoachFile } from '../coach/CoachFile'
export default {
  configuration: {
    wifiRanger: true,
    options: [
      { type: 'selection', name: 'Awning Type', values: [
        { name: 'Manual', state: 'false', press: ['can,0x19FEDB00,0x01,0xFF,0xC8,0x01,0xFF,0x00,0xFF,0xFF'] },
        { name: 'Power', state: 'true' } ] },
      { type: 'checkBox', name: 'Heated Floor' },
      { type: 'value', name: 'Length' },
    ],
  },
} satisfies CoachFile
