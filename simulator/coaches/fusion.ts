/*
 * Describes a coach with a Fusion stereo. Each key of the panel gets a ready message from one
 * helper, which puts in the number of the command and its value.
 */
import { hex } from '../bytes'
import type { CoachFile } from '../coach/CoachFile'
import { FusionStereo } from '../coach/FusionStereo'

/** A command of the stereo, by the number of its message. */
const command = (message: number, value: number) => [
  `can,0x19EF0A00,0x00,0x06,0xA3,0x99,${hex(message)},0x00,${hex(value)},0xFF`,
]

/**
 * The numbers are decimal here but hex in the message: mute, command 23, goes out as hex 17.
 */
export default {
  about: 'Hears its music from a Fusion stereo with three volume zones.',
  families: [FusionStereo],
  configuration: {
    views: { fusionRadio: true },
    DGN: { status: { FUSION_RADIO_STATUS: 'FF04' } },
    fusionRadio: {
      volumeZones: ['zone1', 'zone2', 'zone3'],
      requestStatuses: command(1, 0xff),
      sourceAM: command(2, 0),
      sourceFM: command(2, 1),
      sourceUSB: command(2, 6),
      sourceBT: command(2, 8),
      mute: command(23, 1),
      unMute: command(23, 2),
      powerOn: command(32, 1),
      powerOff: command(32, 2),
    },
  },
} satisfies CoachFile
