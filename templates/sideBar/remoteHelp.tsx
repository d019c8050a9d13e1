/*
 * Shows how to reach support and the number of the session, then lets the owner enable remote help
 * or cancel. The number comes from sideBarCtrl and is only displayed here. Both keys hand over to
 * sideBarCtrl, so nothing is enabled by merely opening this cover.
 */
import { touch } from '../../app/core/gestures'
import { useServices } from '../useServices'
import { Cover } from './cover'

/** Lets a support person follow the log, once the owner has told them the number of the session. */
export function RemoteHelp() {
  const { RootState, build, sideBarCtrl } = useServices()
  return (
    <Cover
      title={
        <>
          Ostrelin {RootState.moduleName}
          <br />
          Remote Help
        </>
      }
    >
      <p>Please contact tech support before enabling remote help</p>
      <p class="helpText">
        {build.supportAddress}
        <br />
        {build.supportTelephone}
      </p>
      <p>Session:</p>
      <b class="pin">{sideBarCtrl.randomNumber}</b>
      <div class="keyRow">
        <button class="bttn activeBttn" {...touch(() => sideBarCtrl.enableRemoteHelp())}>
          Enable Remote Help
        </button>
        <button class="bttn" {...touch(() => sideBarCtrl.cancelRemoteHelp())}>
          Cancel
        </button>
      </div>
    </Cover>
  )
}
