import type { FusionRadio } from '../../../classes/Radios/FusionRadio'
import type { ReroRadio } from '../../../classes/Radios/ReroRadio'
import { Service } from '../../core/Service'

/** Of a radio that is not configured otherwise. */
const VOLUME_DGN = '0x19EF0C00'

/** The radios. */
export class RadioSvc extends Service {
  radio: ReroRadio | FusionRadio | undefined
  /** The CAN identifier of the radio's commands. */
  volumeDgn = VOLUME_DGN
  /** What the configuration says of the audio system. */
  audio: object | undefined

  override forgetCoach(): void {
    this.radio = undefined
    this.volumeDgn = VOLUME_DGN
  }
}
