/*
 * Offers the ways into the network pages: switching between local and remote connection, Ethernet,
 * Wi-Fi, paired devices and the reconnection timer. Most rows either change the screen or leave
 * that to a controller, and some first set a flag in the settings controller. The three Configure
 * rows are components of their own because the help overlay shows them too, where they work just
 * as on the page.
 */
import { touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/**
 * Names the connection that is not in use: "local" gives "Switch to Remote Connection", and every
 * other answer of activeSocket gives the local one. It takes the services as an argument, so the
 * page and its help can share the wording.
 */
const otherConnection = ({ SocketSvc }: Services) =>
  `Switch to ${SocketSvc.activeSocket() === 'local' ? 'Remote' : 'Local'} Connection`

export function NetworkSettings() {
  const services = useServices()
  const { RootState, backendSvc, settingsCtrl } = services
  return (
    <SettingsPage icon="img/connection/ethernet.svg" title="Network Settings" back="settings">
      <EntryRow
        icon="img/connection/cloud.svg"
        label={otherConnection(services)}
        {...touch(() => backendSvc.checkIfReadyForRemote())}
      />
      <ConfigureEthernet />
      <ConfigureWifi />
      {RootState.hasWifiRanger && (
        <EntryRow
          icon="img/connection/module.svg"
          label="Wi-Fi Ranger Setup"
          {...touch(() => settingsCtrl.openWifiRangerSettings())}
        />
      )}
      <ConfigurePhones />
      <EntryRow
        icon="img/diagnostics/refresh.svg"
        label="Select Local Reconnection Timer"
        {...touch(() => RootState.changeScreen('reconnectionTimerSelection', 'footer'))}
      />
    </SettingsPage>
  )
}

function ConfigureEthernet() {
  const { RootState, settingsCtrl } = useServices()
  // Tells the controller first and then changes the screen. The page need not wait for the data,
  // since its form says that it is reading until the settings are there.
  const open = () => {
    settingsCtrl.setShowEthernetSettings(true)
    RootState.changeScreen('ethernetSettings', 'footer')
  }
  return <EntryRow icon="img/connection/ethernet.svg" label="Configure Ethernet" {...touch(open)} />
}

function ConfigureWifi() {
  const { settingsCtrl } = useServices()
  // There is no screen change here, unlike in the rows for Ethernet and paired devices: this row
  // relies on the controller call alone.
  const open = () => settingsCtrl.openNetworkList()
  return <EntryRow icon="img/connection/wifi.svg" label="Configure Wi-Fi" {...touch(open)} />
}

function ConfigurePhones() {
  const { RootState, settingsCtrl } = useServices()
  // The counterpart is the close handler of the paired devices page, which sets the same flag to
  // false and returns here. Keep the two in step when changing either.
  const open = () => {
    settingsCtrl.setShowPairedDevices(true)
    RootState.changeScreen('pairedDevices', 'footer')
  }
  return <EntryRow icon="img/vardane/phone.svg" label="Configure Paired Devices" {...touch(open)} />
}

export function NetworkSettingsHelp() {
  return (
    <HelpOverlay title="Network Settings">
      <HelpTopic title={otherConnection(useServices())}>
        Next to the coach, your phone reaches the module over Bluetooth. Away from it, both need the internet to meet in
        the cloud.
      </HelpTopic>
      <HelpTopic title="Cloud Connection Status">
        Pull down the upper edge of the screen to see whether your phone and the module are connected to the cloud.
      </HelpTopic>
      <HelpTopic title="Local Reconnection Time">
        How long your phone waits, while it is connected remotely, before it looks for the module nearby. If that is
        never, it does so only without a way to the cloud.
      </HelpTopic>
      <ConfigureEthernet />
      <ConfigureWifi />
      <ConfigurePhones />
    </HelpOverlay>
  )
}

/** How long the remote connection lasts before the module is looked for nearby. */
export function ReconnectionTimer() {
  // The choice is kept in the socket service, and the option equal to its current value is the
  // selected one. The first three values are the minutes they name, while 100 is the value handed
  // over for "Never", so it must not be read as a waiting time of 100 minutes.
  const { SocketSvc } = useServices()
  return (
    <SettingsPage icon="img/diagnostics/refresh.svg" title="Select Local Reconnection Time" back="networkSettings">
      <Choice
        stacked
        options={[
          [1, '1 Minute'],
          [5, '5 Minutes'],
          [10, '10 Minutes'],
          [100, 'Never'],
        ]}
        current={SocketSvc.waitToScanForConnectedDevice}
        choose={minutes => SocketSvc.setWaitTimeForConnectedDevice(minutes)}
      />
      <p class="helpText">
        The time selected above will determine how long this device waits before it starts searching for the connected
        modules local signal.
      </p>
      <p class="helpText">If detected, this device will automatically switch from remote to local.</p>
    </SettingsPage>
  )
}
