import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Lets a bed that has been on its way for too long begin anew. */
export function ResetLiftPage() {
  const { RootState, exteriorCtrl } = useServices()
  return (
    <PopUp title="Slideouts">
      <p>The two minutes allotted to retract the bed slide has elapsed. Press the button to reset the cycle</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => RootState.changeScreen('home', 'footer'))}>
          Cancel
        </button>
        <button class="bttn" {...touch(() => exteriorCtrl.driveBed('reset'))}>
          Reset
        </button>
      </div>
    </PopUp>
  )
}
