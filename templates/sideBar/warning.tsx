import { gestures, nothing, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { questions } from '../../app/screens/warnings'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Asks before a step that is hard to take back. */
export function WarningDialog() {
  const services = useServices()
  const { sideBarCtrl } = services
  if (!sideBarCtrl.warning) return null
  const { message, confirmed } = questions[sideBarCtrl.warning]
  const confirm = () => {
    confirmed(services)
    sideBarCtrl.resetWarnings()
  }
  return (
    <PopUp title="WARNING!">
      <p>{markup(message(services))}</p>
      <p>Do you wish to continue?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => sideBarCtrl.resetWarnings())}>
          NO
        </button>
        <button class="bttn" {...gestures({ touch: nothing, touchEnd: confirm })}>
          YES
        </button>
      </div>
    </PopUp>
  )
}
