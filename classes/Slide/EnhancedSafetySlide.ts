import type { Circuit } from '../../common/circuit'
import { Slide, type SlideMessages } from './Slide'

/** A slide that moves only after a countdown. So far it only keeps what the countdown will send and show by. */
export class EnhancedSafetySlide extends Slide {
  constructor(
    circuit: Circuit,
    readonly configCan: (circuit: Circuit | string, action: string) => void,
    messages: SlideMessages,
    readonly module: object,
    readonly state: object,
  ) {
    super(circuit, messages)
  }

  /** Ends what a button has begun: `action` says how, as with a touch. */
  resetButtonTime(_button: string, _action: string): void {}
}
