import type { CanData } from '../../../common/can'
import { registry } from '../../../common/records'
import { AvStateSvc } from './AvStateSvc'

/** The keys of a remote for the sources that a Rero reports, by their numbers. */
const reroKeys: Record<number, string> = {
  2: 'row2-2', // radio
  3: 'row3-2', // media center
  4: 'row4-2', // satellite radio
  5: 'row5-2', // Bluetooth
  6: 'row6-2', // HDMI
  8: 'row7-2', // iPod
}
const HOUSE_MODE = 9
const HOUSE_MODE_KEY = 'row1-1'

/** The audio-video installation that `avCtrl` drives. It comes from the module and from other phones. */
export class AvSvc extends AvStateSvc {
  /** Hands what the owner has set up to the service of the screens on view, which keeps it for both. */
  override updateConfigAV(): void {
    const { zones, deviceList } = this
    // It has yet to hear of the coach, whose devices this would take away.
    if (Object.keys(zones).length === 0) return
    this.customAV = true
    this.services.av_qv_Svc.takeChange({ zones, deviceList })
  }

  /** Marks the key of what a Rero plays. Nothing calls it: the message goes to `reroSvc`. */
  RERO_STATUS(data: CanData): void {
    const saved: Record<string, object> = this.savedFeedbacks
    saved.rero ??= { CAN: registry<boolean>() }
    const { CAN: keys } = saved.rero as { CAN: Record<string, boolean> }
    const source = data[4]
    const playing = reroKeys[source]
    if (playing) {
      for (const key in keys) keys[key] = false
      keys[playing] = true
    }
    keys[HOUSE_MODE_KEY] = source === HOUSE_MODE
  }
}
