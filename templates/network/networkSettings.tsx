import { release, touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { SettingsPage } from '../settings/settingsPage'
import { useServices } from '../useServices'

/** The pages on the module's networks and phones, which read from the module what they show. */
const modulePages = [
  {
    label: 'Configure Ethernet',
    icon: 'connection/ethernet',
    open({ RootState, settingsCtrl }: Services) {
      settingsCtrl.setShowEthernetSettings(true)
      RootState.changeScreen('ethernetSettings', 'footer')
    },
  },
  {
    label: 'Configure Wi-Fi',
    icon: 'connection/wifi',
    open: ({ settingsCtrl }: Services) => settingsCtrl.openNetworkList(),
  },
  {
    label: 'Configure Paired Devices',
    icon: 'vardane/phone',
    open({ RootState, settingsCtrl }: Services) {
      settingsCtrl.setShowPairedDevices(true)
      RootState.changeScreen('pairedDevices', 'footer')
    },
  },
]

const otherConnection = ({ SocketSvc }: Services) =>
  `Switch to ${SocketSvc.activeSocket() === 'local' ? 'Remote' : 'Local'} Connection`

export function NetworkSettings() {
  const services = useServices()
  const { RootState, backendSvc, settingsCtrl } = services
  const [ethernet, wifi, phones] = modulePages.map(({ label, icon, open }) => (
    <EntryRow key={label} icon={`img/${icon}.svg`} label={label} {...touch(() => open(services))} />
  ))
  return (
    <SettingsPage icon="img/connection/ethernet.svg" title="Network Settings" back="settings">
      <EntryRow
        icon="img/connection/cloud.svg"
        label={otherConnection(services)}
        {...release(() => backendSvc.checkIfReadyForRemote())}
      />
      {ethernet}
      {wifi}
      {RootState.hasWifiRanger && (
        <EntryRow
          icon="img/connection/module.svg"
          label="Wi-Fi Ranger Setup"
          {...touch(() => settingsCtrl.openWifiRangerSettings())}
        />
      )}
      {phones}
      <EntryRow
        icon="img/diagnostics/refresh.svg"
        label="Select Local Reconnection Timer"
        {...touch(() => RootState.changeScreen('reconnectionTimerSelection', 'footer'))}
      />
    </SettingsPage>
  )
}

export function NetworkSettingsHelp() {
  const services = useServices()
  return (
    <HelpOverlay title="Network Settings">
      <HelpTopic title={otherConnection(services)}>
        Next to the coach, your phone reaches the module over Bluetooth. Away from it, both need the internet to meet in
        the cloud.
      </HelpTopic>
      <HelpTopic title="Cloud Connection Status">
        Pull down the upper edge of the screen to see whether your phone and the module are connected to the cloud.
      </HelpTopic>
      <HelpTopic title="Local Reconnection Time">
        How long your phone waits, while it is connected remotely, before it looks for the module nearby.
      </HelpTopic>
      <div class="buttonArea">
        {modulePages.map(({ label, open }) => (
          <button key={label} class="bttn" {...touch(() => open(services))}>
            {label}
          </button>
        ))}
      </div>
    </HelpOverlay>
  )
}

/** How long the remote connection lasts before the module is looked for nearby. */
export function ReconnectionTimer() {
  const { SocketSvc } = useServices()
  return (
    <SettingsPage icon="img/diagnostics/refresh.svg" title="Select Local Reconnection Time" back="networkSettings">
      <Choice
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
