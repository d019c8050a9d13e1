/*
 * Draws the general warning, the notice of a module reset and the alert about the remote link. The
 * words and the consequence of the general warning come from sideBarCtrl.question(), so a new
 * question needs no new component. Keys that lead on to something else first close what is open.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Asks before a step that is hard to take back, or tells what is in its way. */
export function WarningDialog() {
  const services = useServices()
  const { sideBarCtrl } = services
  const question = sideBarCtrl.question()
  if (!question) return null
  // With confirmed it is a question with NO and YES; without it a mere notice, with 'Acknowledge'
  // as the only key.
  const { message, confirmed } = question
  const close = () => sideBarCtrl.resetWarnings()
  const confirm = () => {
    // What follows may have something to say itself.
    close()
    return confirmed?.(services)
  }
  return (
    <PopUp title="WARNING!">
      <p>{markup(message(services))}</p>
      {confirmed && <p>Do you wish to continue?</p>}
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          {confirmed ? 'NO' : 'Acknowledge'}
        </button>
        {confirmed && (
          <button class="bttn" {...touch(confirm)}>
            YES
          </button>
        )}
      </div>
    </PopUp>
  )
}

/**
 * Has no key, since there is nothing to do but wait.
 */
export function ModuleReset() {
  return (
    <PopUp title="WARNING!">
      <p>The module is currently resetting, please wait.</p>
    </PopUp>
  )
}

/** What the remote link lacks, and what can be done about it. */
export function RemoteAlert() {
  const { SocketSvc, sideBarCtrl, webSocketSvc } = useServices()
  const close = () => webSocketSvc.alertFunction()
  const reconnect = () => {
    close()
    SocketSvc.switchConnection()
  }
  const update = () => {
    // The alert is closed before the 'FWUpdate' warning is raised, so the two don't stand over
    // each other.
    close()
    sideBarCtrl.setWarnings('FWUpdate', 'latest')
  }
  // Both labels and the action are chosen together. If moduleNotConnectedToCloud is set, an update
  // is offered; otherwise the connection is switched. The first key closes the alert in either
  // case.
  const [refusal, remedy, action] = webSocketSvc.moduleNotConnectedToCloud
    ? ['Cancel', 'Update', update]
    : ['OK', 'Reconnect', reconnect]
  return (
    <PopUp title="Alert">
      <p>{webSocketSvc.moduleAlertMessage}</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          {refusal}
        </button>
        <button class="bttn activeBttn" {...touch(action)}>
          {remedy}
        </button>
      </div>
    </PopUp>
  )
}
