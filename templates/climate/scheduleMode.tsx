import { touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { useServices } from '../useServices'

/** Stands in place of zones and floors while the coach runs them by its own schedule. */
export function ScheduleMode() {
  const { backendSvc, hvacPaneCtrl } = useServices()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.hvac}`} title="Climate Control" />
        <p>Your Hvac system is currently in schedule mode.</p>
        <button class="bttn" {...touch(() => hvacPaneCtrl.enterManualMode())}>
          GO TO MANUAL MODE
        </button>
      </section>
    </div>
  )
}
