/*
 * Describes a coach with a JL Audio stereo: its three status messages, four sources and three
 * volume zones. What a source can do is spread in from one of two sets of flags.
 */
import type { CoachFile } from '../coach/CoachFile'
import { JlStereo } from '../coach/JlStereo'

/**
 * USB and Bluetooth can pause.
 */
const player = { isSkippable: true, isScannable: true, isPauseable: true }
/**
 * AM and FM have no isPauseable, as a broadcast cannot be paused.
 */
const tuner = { isSkippable: true, isScannable: true }

export default {
  about: 'Hears its music from a stereo of JL Audio.',
  families: [JlStereo],
  configuration: {
    views: { radio: true },
    DGN: {
      status: {
        JL_AUDIO_PGN_FILE_CURRENT: 'FE09',
        JL_AUDIO_PGN_FILE_LIBRARY: 'FE0A',
        JL_AUDIO_PGN_ZONE_VOLUME: 'FE16',
      },
    },
    audio: {
      type: 'JLAudio',
      sources: {
        AM: { name: 'AM', ...tuner },
        FM: { name: 'FM', ...tuner },
        USB: { name: 'USB', ...player },
        BT: { name: 'Bluetooth', ...player },
      },
      volumeZones: { zone1: { name: 'Salon' }, zone2: { name: 'Bedroom' }, sub: { name: 'Subwoofer' } },
    },
  },
} satisfies CoachFile
