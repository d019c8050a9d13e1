import { touch } from '../../app/core/gestures'
import { type DeviceWheel, deviceChoices } from '../../app/devices/av/deviceWheels'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface Row {
  label: string
  /** Where its value is chosen. */
  wheel: DeviceWheel
  /** What is shown in place of that. */
  value?: string
}

function FieldName({ field, children }: { field: string; children: string }) {
  const { formInvalid } = useServices().av_qvCtrl.form
  return <span class={formInvalid.includes(field) ? 'warning' : ''}>{children}</span>
}

/** A line in the form of a device, which leads to what can be chosen. After an attempt to save, it is marked if that is missing. */
export function DeviceRow({ label, wheel, value }: Row) {
  const { av_qvCtrl } = useServices()
  const { form } = av_qvCtrl
  const { field } = deviceChoices[wheel]
  return (
    <EntryRow
      label={<FieldName field={field}>{label}</FieldName>}
      value={value ?? form[field]}
      {...touch(() => av_qvCtrl.openDeviceWheel(wheel))}
    />
  )
}

/** The line for the device's own address. The panel offers those that it knows, but any can be typed. */
export function AddressRow() {
  const { form } = useServices().av_qvCtrl
  return (
    <label class="row">
      <FieldName field="networkAddr">Network Addr:</FieldName>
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
