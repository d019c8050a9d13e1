import { Truma, type TrumaPart } from '../../../classes/Heaters/Truma'
import { Service } from '../../core/Service'

/** In ms: how long a touched part stays marked, since the heater answers late. */
const ANSWER_TIME = 5000

/** The page of a climate device of another maker. */
export class ExternalHvacDeviceCtrl extends Service {
  /** The part of the heater that was touched a moment ago. */
  touched: TrumaPart | undefined
  readonly #answer = this.services.timers.create()

  /** The device, if it is one that can be shown. */
  get heater(): Truma | undefined {
    const { externalDevice } = this.services.hvacSvc
    return externalDevice instanceof Truma ? externalDevice : undefined
  }

  press(part: TrumaPart): void {
    if (!this.heater?.ableToSendCan) return
    this.touched = part
    this.#answer.after(ANSWER_TIME, () => {
      this.touched = undefined
    })
    this.heater.processTouchEvent(part)
  }
}
