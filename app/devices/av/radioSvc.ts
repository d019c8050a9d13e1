import type { FusionRadio } from '../../../classes/Radios/FusionRadio'
import type { ReroRadio } from '../../../classes/Radios/ReroRadio'
import type { CoachConfig } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

/** The radios. */
export class RadioSvc extends Service {
  radio: ReroRadio | FusionRadio | undefined
  /** The CAN identifier of the radio's commands. */
  volumeDgn = '0x19EF0C00'
  /** What the configuration says of the audio system. */
  audio: object | undefined

  /** Builds the audio system of a configuration. */
  populateAudioSystem(_config: CoachConfig): void {}
}
