/*
 * Shows the Wi-Fi networks that the module sees and leads through joining or editing one. Which
 * view appears depends on the settings controller alone: touching a network, opening the saved
 * ones or editing one changes its fields, and the page is drawn anew from them. All of it sits
 * inside a page that replaces its content by a notice while the connection is remote.
 */
import { touch } from '../../app/core/gestures'
import type { SeenNetwork } from '../../app/screens/wifiNetworks'
import { Busy } from '../parts/busy'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { Icon } from '../parts/icon'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { LocalOnly } from './localOnly'
import { JoiningNetwork, Passphrase } from './wifiConnection'
import { EditedNetwork, NetworkState, SavedNetworks } from './wifiSaved'

/** The networks of the module, and how it joins one. */
export function Wifi() {
  const { settingsCtrl } = useServices()
  return (
    <LocalOnly
      icon="img/connection/wifi.svg"
      title="Wi-Fi Setup"
      subject="Wi-Fi"
      settings="Wi-Fi settings"
      close={() => settingsCtrl.exitNetwork()}
    >
      <View />
    </LocalOnly>
  )
}

function View() {
  const { showWifiSavedNetworks, wifiNetworkToConnect, wifiNetworkToEdit } = useServices().settingsCtrl
  // The order of these checks decides which view wins if several fields are set: editing comes
  // before joining, and both come before the lists. A network to connect first asks for its
  // passphrase and in any other state shows the progress of joining, so the test for
  // passphrase_entry must stay ahead of the general one.
  if (wifiNetworkToEdit) return <EditedNetwork network={wifiNetworkToEdit} />
  if (wifiNetworkToConnect?.state === 'passphrase_entry') return <Passphrase network={wifiNetworkToConnect} />
  if (wifiNetworkToConnect) return <JoiningNetwork network={wifiNetworkToConnect} />
  return showWifiSavedNetworks ? <SavedNetworks /> : <SeenNetworks />
}

function SeenNetworks() {
  const { settingsCtrl } = useServices()
  // The networks are copied before they are sorted, since sort works in place and would otherwise
  // reorder the controller's own array during drawing. The highest rssi comes first. An empty list
  // is reported only once no scan is running, so that the message does not appear too early.
  const { wifiLocalNetworks, wifiScanning } = settingsCtrl
  return (
    <>
      <div class="keyRow">
        <button class="bttn" aria-disabled={wifiScanning} {...touch(() => settingsCtrl.wifiScan())}>
          {wifiScanning ? <Busy /> : 'Refresh'}
        </button>
        <button class="bttn" {...touch(() => settingsCtrl.setShowWifiSavedNetworks(true))}>
          Saved Networks
        </button>
      </div>
      {[...wifiLocalNetworks]
        .sort((one, other) => other.rssi - one.rssi)
        .map(network => (
          <Network key={network.ssid} network={network} />
        ))}
      <Refusal>{!wifiScanning && wifiLocalNetworks.length === 0 && 'No networks found.'}</Refusal>
    </>
  )
}

function Network({ network }: { network: SeenNetwork }) {
  const { settingsCtrl } = useServices()
  // The ssid is also what finds the saved entry for the mark before the name, and it serves as the
  // key of the row in the list.
  const { ssid, security, rssi } = network
  const { bars, color, name } = signalOf(rssi)
  return (
    <EntryRow
      label={
        <>
          <NetworkState network={settingsCtrl.savedNetwork(ssid)} />
          {ssid}
        </>
      }
      value={
        <>
          {security !== 'open' && <Icon path="img/frame/lock.svg" name="Locked" />}
          <span class={color}>
            <Icon path={`img/connection/wifi${bars}.svg`} name={`${name} signal`} />
          </span>
        </>
      }
      {...touch(() => settingsCtrl.enterWifiPassphrase(network))}
    />
  )
}

/** From the signal in dBm: how many bars it has, and how good it is. */
const signals = [
  { above: -70, bars: '', color: 'good', name: 'Strong' },
  { above: -80, bars: 2, color: 'caution', name: 'Fair' },
  { above: -90, bars: 1, color: 'warning', name: 'Weak' },
]

/** The module tells the signal as a byte. */
function signalOf(rssi: number) {
  // Subtracting 255 maps the byte to the range from -255 to 0, and the first limit that lies below
  // the result wins, so the table must stay sorted from strong to weak. A byte of 200 gives -55
  // and is strong; 180 gives -75, which fails -70 but passes -80, and is fair. The limits are
  // exclusive: 165 gives exactly -90, matches none, and falls to no signal with zero bars. The
  // empty bars of the strongest entry select the icon wifi.svg without a number.
  return signals.find(({ above }) => rssi - 255 > above) ?? { bars: 0, color: 'warning', name: 'No' }
}

export function WifiHelp() {
  // Back leads to the network settings, as in the help for Ethernet and paired devices.
  const { RootState } = useServices()
  return (
    <HelpOverlay title="Wi-Fi Setup" onBack={() => RootState.changeScreen('networkSettings', 'footer')}>
      <HelpTopic title="Setting Up Wi-Fi">
        Touch the network that the module is to use, and type its security key. The module then connects to the internet
        by itself.
      </HelpTopic>
      <HelpTopic title="Refresh">Has the module look for networks again.</HelpTopic>
      <HelpTopic title="Saved Networks">The networks that the module remembers. It tries them from the top.</HelpTopic>
      <HelpTopic title="Connected Network">
        A green dot marks the network that the module is on, a yellow one that it has no internet there. A star marks a
        network that the module remembers.
      </HelpTopic>
      <HelpTopic title="Signal">
        Three green bars are a strong signal, yellow ones a fair and red ones a weak one.
      </HelpTopic>
      <HelpTopic title="Lock">A network with a lock asks for a security key.</HelpTopic>
    </HelpOverlay>
  )
}
