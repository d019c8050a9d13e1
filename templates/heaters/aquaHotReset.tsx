import { gestures, touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** In ms: how long the key is held until the heater is reset, as often as that passes. */
const HOLD_TIME = 4987

/** Asks before the faults of the hydronic heater are reset. */
export function AquaHotReset() {
  const { RootState, aquaHotSvc } = useServices()
  const close = () => RootState.changeScreen('aquahotDiagnostics', 'footer')
  const reset = gestures({
    hold: () => aquaHotSvc.resetAquaHotFaults(),
    holdInterval: HOLD_TIME,
    holdEnd: close,
  })
  return (
    <PopUp title="!WARNING!">
      <p>
        You are about to reset the Aqua-Hot control module.
        <br />
        This will reset all faults.
      </p>
      <p class="quiet">Hold OK for 5 seconds.</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          Cancel
        </button>
        <button class={aquaHotSvc.waterheaterStatusArr.length > 0 ? 'bttn' : 'bttn activeBttn'} {...reset}>
          OK
        </button>
      </div>
    </PopUp>
  )
}
