import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Says why a slide or machine is locked, and lets the owner unlock it where that is possible. */
export function SlideLockoutMessage() {
  const { dgnSvc, exteriorCtrl } = useServices()
  const { currentSlide, lockoutText } = exteriorCtrl
  return (
    <PopUp title="WARNING!">
      <p>{markup(lockoutText)}</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => exteriorCtrl.slideLockoutMessage())}>
          Cancel
        </button>
        {currentSlide && dgnSvc.hasCan(currentSlide.refName, 'disableLock') && (
          <button class="bttn" {...touch(() => exteriorCtrl.disableLocks())}>
            Disable Locks
          </button>
        )}
      </div>
    </PopUp>
  )
}
