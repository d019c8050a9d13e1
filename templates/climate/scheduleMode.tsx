import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** Stands in place of zones and floors while the coach runs them by its own schedule. */
export function ScheduleMode() {
  const { backendSvc, hvacPaneCtrl } = useServices()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path={`img/${backendSvc.icons.hvac}`} />
          Climate Control
        </header>
        <p>Your Hvac system is currently in schedule mode.</p>
        <button class="bttn" {...touch(() => hvacPaneCtrl.enterManualMode())}>
          GO TO MANUAL MODE
        </button>
      </section>
    </div>
  )
}
