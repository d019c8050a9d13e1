/*
 * Draws the two stages of joining a Wi-Fi network: asking for its passphrase, then following the
 * attempt until it is online or has failed. Both stages get the attempt as a prop, but take
 * errors, the timeout and every action from `settingsCtrl`, so they hold no state of their own.
 * `JoiningNetwork` picks the colour, the role and the key, and leaves the words to `Failure` or
 * `Progress`. `Progress` in turn gives way to `SignIn` when the network wants a browser.
 */
import { touch } from '../../app/core/gestures'
import type { WifiAttempt } from '../../app/screens/wifiConnection'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { PassphraseField } from './passphraseField'

interface Joined {
  network: WifiAttempt
}

/** Asks for what the network wants before it lets the module in. */
export function Passphrase({ network }: Joined) {
  // The attempt itself is handed to `connectToWifi`, marked 'new', so what the field and the
  // controller work on is one and the same object.
  const { settingsCtrl } = useServices()
  return (
    <>
      <PassphraseField network={network} verb="Connect" take={() => settingsCtrl.connectToWifi('new', network)} />
      {network.security && <p class="quiet">Security: {network.security}</p>}
      <button class="bttn" {...touch(() => settingsCtrl.cancelWifiPassphrase())}>
        Back
      </button>
    </>
  )
}

/** Shows how the module gets on with the network, up to the internet. */
export function JoiningNetwork({ network }: Joined) {
  const { settingsCtrl } = useServices()
  const { connectionError, ipTimeout } = settingsCtrl
  // Only 'internet_open' counts as done. With 'got_ip_address' the key still reads CANCEL, because
  // the check for internet is under way.
  const isConnected = network.status === 'internet_open'
  // The order decides: an error outranks everything, and an open connection outranks a timeout.
  // With `connectionError` set the box is a 'warning' whatever the status, which agrees with
  // `Failure` being shown in it. While nothing is settled the level is empty and the box stays
  // neutral.
  const level = connectionError ? 'warning' : isConnected ? 'good' : ipTimeout ? 'caution' : ''
  return (
    <>
      <div class={`message ${level}`} role={connectionError ? 'alert' : 'status'}>
        <Icon path="img/connection/cloud.svg" />
        {connectionError ? <Failure network={network} /> : <Progress network={network} />}
      </div>
      {network.status === 'internet_capture' ? (
        <button class="bttn activeBttn" {...touch(() => settingsCtrl.recheckInternetConnectivity())}>
          Recheck
        </button>
      ) : (
        <button class="bttn" {...touch(() => settingsCtrl.ackConnectionResult())}>
          {isConnected ? 'OK' : 'CANCEL'}
        </button>
      )}
    </>
  )
}

/**
 * Stands in for `Progress` while `connectionError` is set. The controller judges whether the
 * password was at fault; any other cause is told as unknown, so the code in the second line is the
 * only clue to it.
 */
function Failure({ network }: Joined) {
  const { settingsCtrl } = useServices()
  return (
    <span>
      <span>
        Connecting to {network.ssid} failed{' '}
        {settingsCtrl.badPassword() ? 'because a bad password was entered.' : 'for an unknown reason.'}
      </span>
      <span>Error Code: "{network.code}"</span>
    </span>
  )
}

/**
 * A status names what has been reached, and the text names what comes next: 'authenticated' shows
 * that an IP address is being fetched. The type promises a string for any key, yet an unlisted
 * status gives undefined, so a lookup has to be tested.
 */
const steps: Record<string, string> = {
  connecting: 'Connecting...',
  authenticated: 'Getting IP Address...',
  got_ip_address: 'Checking internet connectivity...',
  internet_open: 'Internet connected',
}

function Progress({ network: { ssid, chosen, status = '', reason } }: Joined) {
  const { bleSocketSvc, settingsCtrl } = useServices()
  // Tested before the timeout, so that the request to sign in stays visible even when `ipTimeout`
  // is set. `JoiningNetwork` offers Recheck on the same status.
  if (status === 'internet_capture') return <SignIn />
  if (settingsCtrl.ipTimeout) {
    return (
      <span>
        Your module has connected to {ssid} but has been unable to verify an internet connection. Please check your
        network.
      </span>
    )
  }
  // On 'assoc_leave' the module is still letting go of a network, so the name comes from
  // `connectedNetwork` and not from the attempt.
  if (reason === 'assoc_leave') return <span>Disconnecting from {bleSocketSvc.connectedNetwork.ssid}</span>
  // With ssid 'Camp' and status 'authenticated' this reads "Camp Getting IP Address...". An empty
  // or unlisted status falls back to `chosen` with "Connecting...", so the line is never without a
  // step.
  return <span>{steps[status] ? `${ssid} ${steps[status]}` : `${chosen} ${steps.connecting}`}</span>
}

/** Some networks want to be asked in a browser, which the module doesn't have. */
function SignIn() {
  // `coachId` is shown as the name of the network to look for on the phone.
  const { Settings } = useServices()
  return (
    <span>
      <span>Sign-in required to use Wi-Fi network.</span>
      <span>Your Vardane module will start broadcasting a Wi-Fi network.</span>
      <span>
        Please go into your phones wireless connection settings and connect to the network: {Settings.coachId} and sign
        in using your phones internet browser. Once you accept the terms and conditions return to this app.
      </span>
    </span>
  )
}
