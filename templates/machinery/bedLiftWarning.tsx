import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Asks whether the bed is out of the way of what retracts under it. */
export function BedLiftWarning() {
  const { exteriorCtrl } = useServices()
  return (
    <PopUp title="WARNING!">
      <p>The bed lift must be in the UP position before the slide is retracted.</p>
      <p>Is the bed lift in the UP position?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => exteriorCtrl.bedLiftNo())}>
          NO
        </button>
        <button class="bttn" {...touch(() => exteriorCtrl.bedLiftYes())}>
          YES
        </button>
      </div>
    </PopUp>
  )
}
