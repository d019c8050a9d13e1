import type { AvScreenCtrl } from './AvScreenCtrl'
import { type DeviceForm, newDeviceForm } from './deviceForm'

export type DeviceWheel =
  | 'deviceMakeWheel'
  | 'deviceModelWheel'
  | 'deviceControlWheel'
  | 'GCAddressWheel'
  | 'GCPortWheel'
  | 'ipDevicesWheel'
  | 'networkAddrWheel'
  | 'deviceLocationWheel'
  | 'allDeviceWheel'
  | 'devicePortWheel'
  | 'allowedZones'
  | 'extraTvVolume'
  | 'specificIcon'

/** Something that is chosen for a device. */
interface Choice {
  /** What takes the choice. A list of zones gains it. */
  field: Exclude<keyof DeviceForm, 'formInvalid'>
  offer(ctrl: AvScreenCtrl): string[]
  /** Whether the device needs it: then it is asked for after what stands before it. */
  isNeeded?(form: DeviceForm): boolean
  /** What else follows from the choice. */
  taken?(ctrl: AvScreenCtrl): void
}

const hearsIr = ({ deviceControl }: DeviceForm) => deviceControl.includes('IR')
const isOnNetwork = ({ deviceControl }: DeviceForm) => deviceControl.includes('IP')

/** The addresses that satellite receivers of this make have in a new coach. */
const presetDirecTV = ['192.168.124.52', '192.168.124.53']

const zoneNames = ({ av }: AvScreenCtrl) => Object.keys(av.zones).filter(zone => zone.toLowerCase() !== 'rero')

/** What is chosen for a device, by its wheel and in the order in which it is asked for. */
export const deviceChoices: Record<DeviceWheel, Choice> = {
  deviceMakeWheel: {
    field: 'deviceMake',
    offer: ({ av }) => av.makes,
    taken(ctrl) {
      const { deviceMake, deviceName } = ctrl.form
      ctrl.form = { ...newDeviceForm(), deviceMake, deviceName }
    },
  },
  deviceModelWheel: {
    field: 'deviceModel',
    offer: ({ av, form }) => Object.keys(av.makeAndModel[form.deviceMake] ?? {}),
    isNeeded: () => true,
    taken({ av, form }) {
      const { protocol = '', extraTvVolume = [] } = av.makeAndModel[form.deviceMake][form.deviceModel]
      form.ipProtocol = protocol
      form.extraTvVolume = [...extraTvVolume]
    },
  },
  deviceControlWheel: {
    field: 'deviceControl',
    offer: () => ['IR', 'IR w/ IP Feedback', 'IP Control/Feedback', 'CAN'],
    isNeeded: () => true,
    taken({ form }) {
      if (!hearsIr(form)) Object.assign(form, { GCAddress: '', GCPort: '' })
      if (!isOnNetwork(form)) form.networkAddr = ''
    },
  },
  GCAddressWheel: {
    field: 'GCAddress',
    offer({ av, services }) {
      // One that was lost may be all that the owner has.
      for (const address of av.presetGateways) av.globalCache[address] ??= ''
      services.socketDataSvc.refreshDeviceList()
      return av.ipList
    },
    isNeeded: hearsIr,
  },
  GCPortWheel: { field: 'GCPort', offer: () => ['IR 1', 'IR 2', 'IR 3'], isNeeded: hearsIr },
  ipDevicesWheel: {
    field: 'ipProtocol',
    offer: ({ av }) => Object.keys(av.savedFeedbacks),
    isNeeded: form => isOnNetwork(form) && form.ipProtocol !== '',
  },
  networkAddrWheel: {
    field: 'networkAddr',
    offer: ({ av, form }) =>
      form.deviceMake.toLowerCase() === 'directv'
        ? presetDirecTV
        : Object.keys(av.savedFeedbacks[form.ipProtocol] ?? {}),
    isNeeded: isOnNetwork,
  },
  // A device that the coach has already stays where it is.
  deviceLocationWheel: { field: 'deviceLocation', offer: zoneNames, isNeeded: form => form.deviceKey === '' },

  allDeviceWheel: {
    field: 'deviceKey',
    offer: ctrl => ctrl.constructEditList(),
    taken: ctrl => ctrl.fillForm(ctrl.form.deviceKey.replace(/^.*? \| /, '')),
  },
  devicePortWheel: { field: 'devicePort', offer: ({ zoneDevice }) => Object.keys(zoneDevice?.input ?? {}) },
  allowedZones: { field: 'allowedZones', offer: zoneNames },
  extraTvVolume: { field: 'extraTvVolume', offer: zoneNames },
  specificIcon: { field: 'specificIcon', offer: zoneNames },
}

/** The wheels by which a device is described. */
export const deviceWheels = {
  /** Opens a wheel if it has anything to offer. Once it is closed, the next opens that the device needs. */
  openDeviceWheel(this: AvScreenCtrl, wheel: DeviceWheel): void {
    const { scrollerSvc } = this.services
    const { field, offer, taken } = deviceChoices[wheel]
    const data = offer(this)
    if (data.length === 0) return
    scrollerSvc.wheels[wheel] = {
      wheels: [[{ data }]],
      onClose: ({ valueText }) => {
        // Many devices do without an address of their own, but all have a place.
        if (scrollerSvc.cancelled && wheel !== 'networkAddrWheel') return
        if (!scrollerSvc.cancelled) {
          take(this.form, field, valueText)
          taken?.(this)
        }
        const next = neededAfter(wheel, this)
        if (next) this.openDeviceWheel(next)
      },
    }
    scrollerSvc.deviceChoice = String(this.form[field])
    scrollerSvc.openWheel('deviceChoice', wheel)
  },
}

function take(form: DeviceForm, field: Choice['field'], choice: string): void {
  const before = form[field]
  form.formInvalid = form.formInvalid.filter(name => name !== field)
  if (!Array.isArray(before)) Object.assign(form, { [field]: choice })
  else if (!before.includes(choice)) before.push(choice)
}

function neededAfter(wheel: DeviceWheel, ctrl: AvScreenCtrl): DeviceWheel | undefined {
  const names = Object.keys(deviceChoices) as DeviceWheel[]
  return names.slice(names.indexOf(wheel) + 1).find(name => {
    const { isNeeded, offer } = deviceChoices[name]
    return isNeeded?.(ctrl.form) && offer(ctrl).length > 0
  })
}
