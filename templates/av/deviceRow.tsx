import { touch } from '../../app/core/gestures'
import { type DeviceWheel, deviceChoices } from '../../app/devices/av/deviceWheels'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface Row {
  label: string
  /** Where its value is chosen. */
  wheel: DeviceWheel
}

/** A line in the form of a device, which leads to what can be chosen. After an attempt to save, what is missing is marked. */
export function DeviceRow({ label, wheel }: Row) {
  const { av_qvCtrl } = useServices()
  const { form } = av_qvCtrl
  const value = form[deviceChoices[wheel].field]
  return (
    <EntryRow
      label={<span class={form.formInvalid && !value ? 'warning' : ''}>{label}</span>}
      value={value}
      {...touch(() => av_qvCtrl.openDeviceWheel(wheel))}
    />
  )
}

/** The line for the device's own address. The panel offers those that it knows, but any can be typed. */
export function AddressRow() {
  const { form } = useServices().av_qvCtrl
  return (
    <label class="row">
      <span class={form.formInvalid ? 'warning' : ''}>Network Addr:</span>
      <input
        inputMode="decimal"
        autocomplete="off"
        placeholder="192.168.124.50"
        value={form.networkAddr}
        onInput={event => {
          form.networkAddr = event.currentTarget.value
        }}
      />
    </label>
  )
}
