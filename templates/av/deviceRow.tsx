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

/** The line for the device's own address, which is typed unless the panel knows some. */
export function AddressRow() {
  const { av_qvCtrl } = useServices()
  const { form } = av_qvCtrl
  const label = 'Network Addr:'
  if (deviceChoices.networkAddrWheel.offer(av_qvCtrl).length > 0) {
    return <DeviceRow label={label} wheel="networkAddrWheel" />
  }
  return (
    <label class="row">
      <span class={form.formInvalid ? 'warning' : ''}>{label}</span>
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
