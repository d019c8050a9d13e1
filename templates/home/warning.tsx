/*
 * Shows a pop-up as long as backendSvc holds a current warning, and nothing otherwise. Holding the
 * confirm key long enough calls HomeCtrl.confirmWarning, while a tap on cancel changes to the home
 * screen. The circuit can replace each text and the time.
 */
import { gestures, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { fieldOf } from '../../common/records'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** In seconds: how long a command must be confirmed, unless its circuit says otherwise. */
const CONFIRM_TIME = 3

/** Stands between the key of a circuit and its command. */
export function Warning() {
  const { HomeCtrl, RootState, backendSvc, tankSvc } = useServices()
  if (!backendSvc.currentWarning) return null
  const circuit = backendSvc.currentWarning
  // Only a missing field falls back to the usual text; an empty one is kept.
  const text = (field: string, usual: string) => String(fieldOf(circuit, field) ?? usual)
  // A missing, zero or unreadable timer gives 3 seconds. A confirmTimer of 5 puts "5 seconds" in
  // the usual message and makes the hold 5000 ms, so the two agree.
  const seconds = Number(circuit.confirmTimer) || CONFIRM_TIME
  const confirmText = text('confirmText', 'Confirm')
  const usualMessage = `Proceed with caution!<br>Hold "${confirmText}" for ${seconds} seconds to continue.`
  const isLocked = () => tankSvc.isDumpLocked(circuit)
  const confirm = gestures({
    hold: () => HomeCtrl.confirmWarning(),
    holdInterval: seconds * 1000,
    isLocked,
  })
  return (
    <PopUp title={markup(text('warningTitle', 'Warning'))}>
      <p>
        {markup(text('warningMessage', usualMessage))}
        {markup(text('conditionalMsg', ''))}
      </p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => RootState.changeScreen('home', 'footer'))}>
          {text('cancelText', 'Cancel')}
        </button>
        {!circuit.cancelOnly && (
          <button class="bttn" aria-disabled={isLocked()} {...confirm}>
            {confirmText}
          </button>
        )}
      </div>
    </PopUp>
  )
}
