/*
 * Collects a new device in the form of av_qvCtrl, line by line. The wheels and the name field work
 * on that one form, and its present values decide which address lines are drawn. Saving and
 * closing are both left to the controller.
 */
import { touch } from '../../app/core/gestures'
import { type DeviceWheel, deviceChoices } from '../../app/devices/av/deviceWheels'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { AddressRow, DeviceRow } from './deviceRow'

/** Adds a device of the catalogue. Each choice leads to the next; a line is there once the device needs it. */
export function AvNewDevice() {
  const { av_qvCtrl, av_qv_Svc, backendSvc } = useServices()
  const { form } = av_qvCtrl
  // Stays undefined while no known make and model are chosen, and the name field then has no hint.
  // The default name is only a placeholder and is not written into the form.
  const { defaultName } = av_qv_Svc.makeAndModel[form.deviceMake]?.[form.deviceModel] ?? {}
  // A wheel without an isNeeded test gives undefined, so its line would stay hidden.
  const needs = (wheel: DeviceWheel) => deviceChoices[wheel].isNeeded?.(form)
  return (
    <SettingsPage
      icon={`img/${backendSvc.icons.avZone}`}
      title="Add New Device"
      close={() => av_qvCtrl.resetAddDevice()}
    >
      {av_qv_Svc.makes.length === 0 && (
        <p class="helpText">The makes and models come from the internet, which the panel has not reached yet.</p>
      )}
      <label class="row">
        Device Name:
        <input
          autocomplete="off"
          placeholder={defaultName}
          value={form.deviceName}
          onInput={event => {
            // Writes into the shared form itself, where saveNewDevice can find it.
            form.deviceName = event.currentTarget.value
          }}
        />
      </label>
      <DeviceRow label="Make:" wheel="deviceMakeWheel" />
      <DeviceRow label="Model:" wheel="deviceModelWheel" />
      <DeviceRow label="Ctrl:" wheel="deviceControlWheel" />
      {needs('GCAddressWheel') && <DeviceRow label="Global Cache:" wheel="GCAddressWheel" />}
      {needs('GCPortWheel') && <DeviceRow label="Port:" wheel="GCPortWheel" />}
      {needs('ipDevicesWheel') && <DeviceRow label="Protocol:" wheel="ipDevicesWheel" />}
      {needs('networkAddrWheel') && <AddressRow />}
      <DeviceRow label="Loc:" wheel="deviceLocationWheel" />
      <button class="bttn activeBttn" {...touch(() => av_qvCtrl.saveNewDevice())}>
        Save New Device
      </button>
    </SettingsPage>
  )
}
