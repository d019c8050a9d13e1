import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

const messages = {
  enter: (
    <>
      <p>
        When in manual selection, selecting the incorrect floor plan may cause the app to work incorrectly and hardware
        in the coach may malfunction.
      </p>
      <p>This could cause severe damage to occupants or hardware in the coach.</p>
      <p>This will override the coach ID message until cancelled.</p>
      <p>To reset press the Reset button on the next page.</p>
    </>
  ),
  confirm: <p>This will set the manual floor plan ID.</p>,
  reset: (
    <>
      <p>This will reset the manual floor plan selection.</p>
      <p>This process could take up to 5 minutes.</p>
      <p>Please leave the app open and connected to the module until the automatic update has completed.</p>
      <p>
        <b>Failure to do so could cause the app to work incorrectly.</b>
      </p>
    </>
  ),
}

/** Stands before the choice of a floor plan, before what was chosen counts, and before the way back. */
export function WizardWarning() {
  const { RootState, manualFloorplanSelectionCtrl: wizard } = useServices()
  const { warning } = wizard
  const answers = {
    enter() {
      wizard.resetData()
      RootState.changeScreen('manualFloorplanSelection', 'footer')
    },
    confirm: () => wizard.finalizeData('setCV'),
    reset: () => wizard.revertToOriginalFloorplanID(),
  }
  const refuse = () => {
    wizard.resetData()
    RootState.changeScreen('advSettings', 'footer')
  }
  return (
    <PopUp title="WARNING!">
      {messages[warning]}
      <p>Do you wish to continue?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(refuse)}>
          NO
        </button>
        <button class="bttn" {...touch(answers[warning])}>
          YES
        </button>
      </div>
    </PopUp>
  )
}
