/*
 * Draws the covers for reaching the module by way of the relay server: naming the coach,
 * connecting, and waiting for statuses. Typed values are kept in sideBarCtrl, from where
 * pairRemotely takes them without arguments. AtCloud is the common waiting page, with the state of
 * each part of the connection. LocalKey stands on the form and on AtCloud, so either can be left
 * for a local connection.
 */
import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { CloudServiceLine, InternetLine, ModuleLine, PhoneLine, StatusLine } from '../frame/connectionLines'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { Cover, Waiting } from './cover'
import { PinField } from './pinField'

/** The relay server checks whether the phone may reach its coach. Where none is known, the owner names one. */
export function RemotePairing() {
  const { Settings, SocketSvc, bleSocketSvc, sideBarCtrl } = useServices()
  // A known coachId is enough to skip the form, even before authentication has begun. The form is
  // left for a phone without one.
  if (SocketSvc.authenticating() || Settings.coachId) return <AtCloud text="Authenticating..." />
  return (
    <Cover
      title={
        <>
          Enter your coach id
          <br />
          (e.g. VARD-123456)
        </>
      }
    >
      <form>
        <input
          class="pin"
          autocomplete="off"
          autocapitalize="characters"
          aria-label="Coach id"
          placeholder={bleSocketSvc.BLEName ?? 'VARD-******'}
          value={sideBarCtrl.coachId}
          onInput={event => {
            // Kept on the controller rather than in the component. Unlike the PIN, which PinField
            // empties when it goes, the coach id isn't cleared on leaving the form.
            sideBarCtrl.coachId = event.currentTarget.value
          }}
        />
        <p>Please enter your pin</p>
        <PinField field="blePin" label="Pin" placeholder="******" />
        <Refusal>{SocketSvc.authenticationLastError() === 'Invalid Pin' && 'Invalid pin entered!'}</Refusal>
        <div class="keyRow">
          <button class="bttn activeBttn" {...touch(() => sideBarCtrl.pairRemotely())}>
            PAIR
          </button>
          <LocalKey />
        </div>
      </form>
    </Cover>
  )
}

export function RemoteConnecting() {
  const { webSocketSvc } = useServices()
  // The message doubles as the state: empty means still connecting, and any text is both the sign
  // of a refusal and its reason. Only then is there a key to try again.
  const { moduleAlertMessage: refusal } = webSocketSvc
  if (!refusal) return <AtCloud text="Connecting to Ostrelin Cloud" />
  return (
    <AtCloud text="Not connected to Ostrelin Cloud" reason={refusal}>
      <button class="bttn" {...touch(() => webSocketSvc.resetSocketRemote())}>
        TRY AGAIN
      </button>
    </AtCloud>
  )
}

/**
 * With text alone it is a plain wait; reason and children are added by RemoteConnecting once it
 * has been refused.
 */
interface WayToCloud {
  text: string
  /** Why it is closed. */
  reason?: string
  /** More keys that lead out. */
  children?: ComponentChildren
}

/** Waits for the cloud, and shows how far the way to the module is open. */
function AtCloud({ text, reason, children }: WayToCloud) {
  const { sideBarCtrl } = useServices()
  return (
    <Cover
      icon="img/connection/cloud.svg"
      title={text}
      end={
        <button class="bttn jumpToPage" {...touch(() => sideBarCtrl.openConnectionGuide())}>
          Help
        </button>
      }
    >
      <Refusal>{reason}</Refusal>
      <ConnectionStatus />
      {children}
      <LocalKey />
    </Cover>
  )
}

/**
 * The firmware line takes a yes-or-no answer, so isFirmwareOutdated is turned round: outdated
 * firmware gives false.
 */
function ConnectionStatus() {
  const { sideBarCtrl } = useServices()
  return (
    <div>
      <InternetLine />
      <CloudServiceLine />
      <ModuleLine />
      <PhoneLine />
      <StatusLine label="Module Firmware:" answer={!sideBarCtrl.isFirmwareOutdated()}>
        {sideBarCtrl.fwVersions()}
      </StatusLine>
    </div>
  )
}

/**
 * Changes the active socket to 'local' and nothing else; which cover comes next follows from the
 * services' state.
 */
function LocalKey() {
  const { SocketSvc } = useServices()
  return (
    <button class="bttn" {...touch(() => SocketSvc.setActiveSocket('local'))}>
      CONNECT LOCALLY
    </button>
  )
}

/** The relay server has let the phone in, but not told all that the panel needs. */
export function Statuses() {
  // CONTINUE ends the wait by hand, so the owner isn't held here if some statuses don't arrive.
  const { sideBarCtrl } = useServices()
  return (
    <Waiting title="Getting statuses from module, please wait.">
      <button class="bttn" {...touch(() => sideBarCtrl.stopWaitingForCVs())}>
        CONTINUE
      </button>
    </Waiting>
  )
}
