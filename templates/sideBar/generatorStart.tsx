/*
 * Draws the pop-ups that stand before the generator or the engine may start, by hand or
 * automatically. Whether one is shown is decided elsewhere; the keys here lower a flag on powerSvc
 * or call a method of powerSvc or sideBarCtrl. The two keys that lead to a start, Enable and
 * Start, don't react to a plain tap but pass on the course of the press, so the order of their
 * events matters.
 */
import { type CircuitEvent, circuitTouch, type GestureAction, gestures, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** In ms: how long the key has to be held that lets the generator start by itself. */
const HOLD_TIME = 3000

/** Stands before the automatic start of the generator, or of the engine. */
export function AgsWarning() {
  const { powerSvc, sideBarCtrl } = useServices()
  // Without acPower or ags the optional chain gives undefined, and the name falls back to 'AGS'.
  const name = powerSvc.power.acPower?.ags?.hasAes ? 'AES' : 'AGS'
  // A hold that is cut short, as by a pause of the app, ends with another event: nobody has let go of the key.
  const release: GestureAction = ({ type }) =>
    type === 'touchend' ? sideBarCtrl.startAGSEnable() : sideBarCtrl.startAGSDisable()
  // Splits one press into three outcomes. Let go after 2 seconds, touchEnd disables. At 3 seconds
  // hold calls agsEnableStatus, and the end of that hold goes to release: a 'touchend' enables,
  // any other event type disables. Enabling thus takes both the full time and a deliberate
  // release.
  const hold = gestures({
    touchEnd: () => sideBarCtrl.startAGSDisable(),
    hold: () => sideBarCtrl.agsEnableStatus(),
    holdInterval: HOLD_TIME,
    holdEnd: release,
  })
  return (
    <PopUp title="WARNING!">
      <p>Enabling {name} in an enclosed or unventilated space may cause injury or death.</p>
      <p>Do not enable {name} without ensuring it is safe to do so.</p>
      <p>Hold the enable button for 3 seconds or more, then release to enable {name}.</p>
      <div class="keyRow">
        <CancelKey />
        <button class={sideBarCtrl.agsEnableButton ? 'bttn activeBttn' : 'bttn'} {...hold}>
          Enable
        </button>
      </div>
    </PopUp>
  )
}

/**
 * There is no key to go on with, since the step asked for happens at the ignition. Cancel is the
 * one key.
 */
export function IgnitionCycle() {
  return (
    <PopUp title="WARNING!">
      <p>Please cycle the ignition to continue.</p>
      <div class="keyRow">
        <CancelKey />
      </div>
    </PopUp>
  )
}

/**
 * Shared by AgsWarning and IgnitionCycle, so both are given up through the same cancelAgs.
 */
function CancelKey() {
  const { sideBarCtrl } = useServices()
  return (
    <button class="bttn" {...touch(() => sideBarCtrl.cancelAgs())}>
      Cancel
    </button>
  )
}

/** What makes the engine ready for its automatic start. */
export function AesNotice() {
  const { powerSvc } = useServices()
  // Only puts the notice away. No command goes out from here, as the steps listed are done by hand
  // in the coach.
  const close = () => {
    powerSvc.aesNotice = false
  }
  return (
    <PopUp title="Notice:">
      <p>Before the Halvorn system can start the engine, the AES controller must be enabled.</p>
      <div>
        To enable the AES contoller:
        <ol>
          <li>Turn on AES master switch</li>
          <li>Start the engine with the key</li>
          <li>Set the parking brake</li>
          <li>Turn off the engine and remove the key</li>
        </ol>
      </div>
      <p>The LED on the dashboard will illuminate to indicate the system is enabled and ready to start.</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          OK
        </button>
      </div>
    </PopUp>
  )
}

/** Asks before the climate may start the generator. */
export function HvacLoadWarning() {
  const { powerSvc } = useServices()
  const close = () => {
    powerSvc.hvacLoadWarning = false
  }
  // The question is closed first, and the switching is handed to remoteWarning as a callback.
  // climateStart is therefore read when the callback runs, not when YES is touched; as the call is
  // a toggle, it is skipped if the trigger is already on.
  const enable = () => {
    close()
    powerSvc.remoteWarning(() => {
      // It may have been switched on elsewhere since the question was asked.
      if (!powerSvc.power.climateStart) powerSvc.climateStartToggle()
    })
  }
  return (
    <PopUp title="WARNING!">
      <p>This trigger will start the generator when an HVAC Load is set to run.</p>
      <p>Do not enable this trigger while plugged into Shore Power</p>
      <p>Are you sure you wish to enable this trigger?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          NO
        </button>
        <button class="bttn" {...touch(enable)}>
          YES
        </button>
      </div>
    </PopUp>
  )
}

/** Asks before the generator starts. */
export function StartQuestion() {
  const { RootState, powerSvc } = useServices()
  const close = () => {
    powerSvc.genStartRequested = false
  }
  // Gets the events of the press one by one and passes each to checkGenCommand. The pop-up is
  // closed only on the two release events: closing it at the press would take the key away under
  // the finger, before its release could be passed on.
  const start = (event: CircuitEvent) => {
    powerSvc.checkGenCommand('genStart', event)
    if (event === 'pressRelease' || event === 'holdRelease') close()
  }
  return (
    <PopUp title="CAUTION!">
      <p>{markup(powerSvc.genConfirmationMessage)}</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          Cancel
        </button>
        <button class="bttn" {...circuitTouch(RootState.circuits.genStart, start)}>
          Start
        </button>
      </div>
    </PopUp>
  )
}

/**
 * Tells that the generator can't be operated over a remote link. Its one key calls
 * resetRemoteWarning and starts nothing.
 */
export function RemoteCaution() {
  const { powerSvc } = useServices()
  return (
    <PopUp title="CAUTION!">
      <p>
        You are using a remote connection
        <br />
        (Wifi or cellular data)
        <br />
        To operate the generator or AGS you must be connected locally
      </p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => powerSvc.resetRemoteWarning())}>
          Acknowledge
        </button>
      </div>
    </PopUp>
  )
}
