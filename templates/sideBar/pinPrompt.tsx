/*
 * Asks for the PIN of a connected module and has sideBarCtrl check it. The typed digits are kept
 * in sideBarCtrl.blePin by PinField, so bleAuthenticatePin takes no argument. What went wrong
 * comes back as the lines of pinMessages, each drawn as a refusal.
 */
import { touch } from '../../app/core/gestures'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { Cover } from './cover'
import { PinField } from './pinField'
import { HelpKey } from './scanHelp'

/** Asks for the PIN of the module that the phone is connected to. */
export function PinPrompt() {
  const { bleSocketSvc, platform, sideBarCtrl } = useServices()
  // Read once per render and used for both the look of the key and the guard in authenticate.
  const isLockedOut = sideBarCtrl.isLockedOut()
  const authenticate = () => {
    // The key is marked with aria-disabled, which tells assistive technology but doesn't block
    // touches as disabled would. This check is what stops the attempt during a lockout.
    if (isLockedOut) return
    sideBarCtrl.bleAuthenticatePin()
    platform.page.hideKeyboard()
  }
  const cancel = () => {
    sideBarCtrl.cancelAuthentication()
    platform.page.hideKeyboard()
  }
  return (
    <Cover
      title={
        <>
          Please enter your pin
          <br />
          for {sideBarCtrl.moduleName || bleSocketSvc.BLEName}
        </>
      }
      end={<HelpKey />}
    >
      <form>
        <PinField field="blePin" label="Pin" placeholder="000000" />
        {sideBarCtrl.pinMessages().map((line, i) => (
          <Refusal key={i}>{line}</Refusal>
        ))}
        <div class="helpText">
          TO FIND THE PIN FOR YOUR VARDANE MODULE:
          <ol>
            <li>Go to your in-coach screen.</li>
            <li>Tap the Settings icon.</li>
            <li>Tap Mobile App.</li>
          </ol>
        </div>
        <div class="keyRow">
          <button class="bttn activeBttn" aria-disabled={isLockedOut} {...touch(authenticate)}>
            Authenticate
          </button>
          <button class="bttn" {...touch(cancel)}>
            Cancel
          </button>
        </div>
      </form>
    </Cover>
  )
}
