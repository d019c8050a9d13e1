/*
 * Acts as the hub of the AV set-up and picks its view from the state of av_qvCtrl. An open
 * attachView or deletion page comes first, then the connections of a selected device, and
 * otherwise the list of devices by zone. The keys below only set that state, and the next drawing
 * follows it.
 */
import { touch } from '../../app/core/gestures'
import { type AvZoneDevice, devicesIn } from '../../classes/AV/AvZoneMap'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { AvAttach } from './avAttach'
import { AvConnections } from './avConnections'

/** The displays and switches of the coach, by their zones. Each leads to what is plugged into it. */
export function AvSelections() {
  const { av_qvCtrl, av_qv_Svc, backendSvc } = useServices()
  const { attachView, deleteDevicePage, deviceModeEnabled, zoneDevice } = av_qvCtrl
  if (attachView || deleteDevicePage) return <AvAttach />
  // Goes back one step: from a device to the list, and from the list out of the set-up.
  const close = () => {
    if (zoneDevice) av_qvCtrl.selectedDevice = undefined
    else av_qvCtrl.exitSetup()
  }
  // Returns the handler instead of acting at once, since open('add') is already called while
  // drawing. AvHome then chooses the page by this field.
  const open = (page: 'add' | 'edit') => () => {
    av_qvCtrl.addEditHomePage = page
  }
  const openDeletion = () => {
    av_qvCtrl.deleteDevicePage = true
  }
  return (
    <SettingsPage icon={`img/${backendSvc.icons.avZone}`} title="AV Activity Setup" close={close}>
      {zoneDevice ? (
        <AvConnections device={zoneDevice} />
      ) : (
        Object.entries(av_qv_Svc.zones).map(([zone, record]) => (
          <ZoneDevices key={zone} zone={zone} name={record.name} devices={devicesIn(record)} />
        ))
      )}
      <div class="buttonArea">
        <button class="bttn" {...touch(open('add'))}>
          Add Device
        </button>
        <button class="bttn" {...touch(open('edit'))}>
          Edit Device
        </button>
        <button class="bttn" {...touch(openDeletion)}>
          Delete Device
        </button>
        <button
          class={deviceModeEnabled ? 'bttn activeBttn' : 'bttn'}
          aria-pressed={deviceModeEnabled}
          {...touch(() => av_qvCtrl.deviceMode())}
        >
          Device Mode
        </button>
      </div>
    </SettingsPage>
  )
}

interface OfZone {
  zone: string
  name?: string
  devices: AvZoneDevice[]
}

/**
 * Takes the zone's key as heading if the record has no name, and draws no heading for a zone
 * without devices.
 */
function ZoneDevices({ zone, name = zone, devices }: OfZone) {
  const { av_qvCtrl } = useServices()
  if (devices.length === 0) return null
  return (
    <>
      <BoxHead title={name} />
      {devices.map(({ deviceKey, deviceName }) => (
        <EntryRow key={deviceKey} label={deviceName} {...touch(() => av_qvCtrl.selectDevice(deviceKey, zone))} />
      ))}
    </>
  )
}
