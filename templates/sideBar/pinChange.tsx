/*
 * Lets the owner type a new PIN twice and hands it to sideBarCtrl. The two PinFields write to
 * blePin and bleRePin there, so bleSetPin is called without arguments. An outcome that needs words
 * comes back as pinError, which is the key to its text in pinErrors.
 */
import { touch } from '../../app/core/gestures'
import { pinErrors } from '../../app/screens/pinChange'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { Cover } from './cover'
import { PinField } from './pinField'

/** Asks for a new PIN. The factory's has to go; whoever has one of their own may keep it. */
export function PinChange() {
  const { platform, sideBarCtrl } = useServices()
  const { pinError } = sideBarCtrl
  // The keyboard is put away whatever bleSetPin makes of the input, which leaves the refusal above
  // the fields in view.
  const setPin = () => {
    sideBarCtrl.bleSetPin()
    platform.page.hideKeyboard()
  }
  return (
    <Cover title="PLEASE CHANGE YOUR PIN">
      <Refusal>{pinError && pinErrors[pinError]}</Refusal>
      <form>
        <PinField field="blePin" label="New Pin" placeholder="Enter New Pin" />
        <PinField field="bleRePin" label="Confirm Pin" placeholder="Confirm Pin" />
        <div class="keyRow">
          <button class="bttn activeBttn" {...touch(setPin)}>
            Set Pin
          </button>
          {!sideBarCtrl.hasFactoryPin() && (
            <button class="bttn" {...touch(() => sideBarCtrl.changePinFunction(false))}>
              Cancel
            </button>
          )}
        </div>
      </form>
    </Cover>
  )
}
