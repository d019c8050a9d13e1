/*
 * Edits the addresses of a known device through the form of av_qvCtrl, which the wheels and the
 * save key share. Choosing the device comes first; closing calls resetAddDevice, saving calls
 * saveEditedDevice.
 */
import { touch } from '../../app/core/gestures'
import { Readings } from '../parts/readings'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { AddressRow, DeviceRow } from './deviceRow'

/** Gives a device of the coach other addresses. */
export function AvEditDevices() {
  const { av_qvCtrl, backendSvc } = useServices()
  // Make, model and location are only shown for recognition here. What can be changed are the
  // control, Global Cache, port and address rows.
  const { deviceName, deviceMake, deviceModel, deviceLocation } = av_qvCtrl.form
  return (
    <SettingsPage icon={`img/${backendSvc.icons.avZone}`} title="Edit Device" close={() => av_qvCtrl.resetAddDevice()}>
      <DeviceRow label="Select Device:" wheel="allDeviceWheel" value={deviceName} />
      <Readings
        of={[
          ['Make:', deviceMake],
          ['Model:', deviceModel],
          ['Loc:', deviceLocation],
        ]}
      />
      <DeviceRow label="Ctrl:" wheel="deviceControlWheel" />
      <DeviceRow label="Global Cache:" wheel="GCAddressWheel" />
      <DeviceRow label="Port:" wheel="GCPortWheel" />
      <AddressRow />
      <button class="bttn activeBttn" {...touch(() => av_qvCtrl.saveEditedDevice())}>
        Save Edited Device
      </button>
    </SettingsPage>
  )
}
