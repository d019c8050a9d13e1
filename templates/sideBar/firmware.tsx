/*
 * Draws the covers shown when the module's firmware is out of date, and the one shown while an
 * update runs. The first gathers the last failure, the three versions and the reminder choices,
 * then offers either a call to support or an update, depending on hardwareNeedsReplaced. The
 * update key goes through the 'FWUpdate' warning of sideBarCtrl and does not start an install
 * directly. The running update is only displayed: its status and percentage are read from
 * sideBarCtrl on each render.
 */
import { touch } from '../../app/core/gestures'
import { noIssues } from '../../app/screens/ethernetSettings'
import type { Services } from '../../app/services'
import { Busy } from '../parts/busy'
import { Choice } from '../parts/choice'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { Cover, Progress, Waiting } from './cover'

/** The module needs other firmware, or has failed to install it. */
export function FirmwareOutdated() {
  const { RootState, bleSocketSvc } = useServices()
  const { bleVersion, stmVersion, wifiVersion, fwUpdateReminders } = RootState
  return (
    <Cover title="ATTENTION">
      <Failure />
      <p>
        There is an update available for your Vardane module.
        <br />
        The Vardane module is using firmware versions
        <br />
        <b>{[bleVersion, stmVersion, wifiVersion].join(' | ')}</b>
        <br />
        and should be updated to
        <br />
        <b>{bleSocketSvc.updateToFirmwareVersions}</b>
      </p>
      {bleSocketSvc.hardwareNeedsReplaced ? <Replacement /> : <Update />}
      <Choice
        stacked
        options={fwUpdateReminders.map(({ id, text }) => [id, text])}
        current={fwUpdateReminders.find(({ isUserAnswer }) => isUserAnswer)?.id}
        choose={id => bleSocketSvc.setChoice({ id })}
      />
    </Cover>
  )
}

/**
 * Renders nothing while fwUpdateError is empty, so the same cover serves a first notice and a
 * failed attempt. An errorCode without a fwUpdateError stays hidden.
 */
function Failure() {
  const { errorCode, fwUpdateError } = useServices().sideBarCtrl
  if (!fwUpdateError) return null
  return (
    <Refusal>
      Update failed.
      <br />
      {errorCode && `Error Code: ${errorCode}`}
      <br />
      {fwUpdateError}
    </Refusal>
  )
}

/** The module is too old to be updated. */
function Replacement() {
  const { bleSocketSvc, build } = useServices()
  // One set of touch handlers is spread on both the telephone number and the key, so the two do
  // the same thing.
  const call = touch(() => bleSocketSvc.callSupport())
  return (
    <>
      <p>
        Support Code: <b>777</b>
      </p>
      <p>
        Contact Support at <u {...call}>{build.supportTelephone}</u> to have your module hardware replaced. Please
        mention the support code <b>777</b> while on the call.
      </p>
      <div class="keyRow">
        <IgnoreKey />
        <button class="bttn activeBttn" {...call}>
          Call Support
        </button>
      </div>
    </>
  )
}

/**
 * Keyed by the results of internetOf, whose return type is taken from these keys. A new state
 * needs its text here first.
 */
const internetTexts = {
  checking: 'Checking for internet access...',
  wifi: 'Your module is connected to the internet!',
  ethernet: 'Ethernet connection found!',
  none: 'Make sure your module is connected to the internet.',
}

/** How the module reaches the internet, from where it gets its firmware. */
function internetOf({ RootState }: Services): keyof typeof internetTexts {
  // The order of the checks decides. A running check hides all else, even a working Ethernet link,
  // and Ethernet comes before Wi-Fi: with 'hasInternet' and noIssues together the result is
  // 'ethernet'.
  const { wifiInternetStatus, ethernetStatus } = RootState
  if (wifiInternetStatus === 'checking') return 'checking'
  if (ethernetStatus === noIssues) return 'ethernet'
  return wifiInternetStatus === 'hasInternet' ? 'wifi' : 'none'
}

function Update() {
  const services = useServices()
  const { bleSocketSvc, settingsCtrl, sideBarCtrl } = services
  const internet = internetOf(services)
  // A cover takes the whole panel, so the flag for old firmware is lowered before the network list
  // is opened.
  const connect = () => {
    bleSocketSvc.fwOutOfDateWarning = false
    settingsCtrl.openNetworkList(true)
  }
  // Label and action are chosen as a pair so that they can't drift apart. During 'checking' the
  // pair is 'Update Now', but it isn't drawn, as the busy sign stands in place of the key.
  const [remedy, action] =
    internet === 'none'
      ? ['Connect to Wi-Fi', connect]
      : ['Update Now', () => sideBarCtrl.setWarnings('FWUpdate', 'latest')]
  return (
    <>
      <p>{internetTexts[internet]}</p>
      <div class="keyRow">
        <IgnoreKey />
        {internet === 'checking' ? (
          <span class="bttn">
            <Busy />
          </span>
        ) : (
          <button class="bttn activeBttn" {...touch(action)}>
            {remedy}
          </button>
        )}
      </div>
    </>
  )
}

/**
 * Shared by Replacement and Update, so both are left the same way: the update screen is closed,
 * then the panel goes home.
 */
function IgnoreKey() {
  const { RootState, bleSocketSvc } = useServices()
  const ignore = () => {
    bleSocketSvc.closeFwUpdateScreen()
    RootState.changeScreen('home', 'footer')
  }
  return (
    <button class="bttn" {...touch(ignore)}>
      Ignore
    </button>
  )
}

/** The module updates itself. */
export function FirmwareUpdate() {
  const { updatePercentage: percent, updateStatus: status } = useServices().sideBarCtrl
  // 'Installing' gives "Installing firmware...", and an empty status gives the general text.
  const text = status ? `${status} firmware...` : 'Updating the firmware...'
  const patience = <p>Update process may take several minutes...</p>
  // Only these two statuses come with a bar. Any other status, or none, gets the busy cover, and
  // the percentage isn't shown.
  if (status !== 'Downloading' && status !== 'Installing') return <Waiting title={text}>{patience}</Waiting>
  return (
    <Cover title={text}>
      <Progress percent={percent} />
      <p>{percent}%</p>
      {patience}
      {status === 'Installing' && <p>This page will refresh when the install is complete...</p>}
    </Cover>
  )
}
