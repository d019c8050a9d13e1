import type { AvAddresses, AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import { plug } from '../../../classes/AV/AvPorts'
import { portsWith, recordsOf } from '../../../classes/AV/AvZoneMap'
import { isIpAddress } from '../../../classes/ReadAndWrite/ipAddress'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** An empty form for a device. */
export const newDeviceForm = () => ({
  /** Of a device that the coach has already. */
  deviceKey: '',
  /** As it was typed; without that a new device is named after its model. */
  deviceName: '',
  deviceMake: '',
  deviceModel: '',
  /** "IR", "IR w/ IP Feedback", "IP Control/Feedback" or "CAN". */
  deviceControl: '',
  GCAddress: '',
  /** "IR 1" to "IR 3". */
  GCPort: '',
  /** The protocol in which it reports over the network. */
  ipProtocol: '',
  networkAddr: '',
  deviceLocation: '',
  /** The input of the device on view that it is plugged into at once. */
  devicePort: '',
  doNotControlTv: 'No',
  allowedZones: [] as string[],
  extraTvVolume: [] as string[],
  specificIcon: [] as string[],
  /** What is missing or wrong, so that it was not saved. */
  formInvalid: [] as string[],
})

export type DeviceForm = ReturnType<typeof newDeviceForm>

/** How a device is added, and gets other addresses. */
export const deviceForm = {
  /** Leaves the form with all that is in it. */
  resetAddDevice(this: AvScreenCtrl): void {
    this.form = newDeviceForm()
    this.addEditHomePage = 'home'
    this.services.scrollerSvc.forget()
  },

  /** Adds the device in the form. A display or switch also gets its place in a zone, where others can be plugged into it. */
  saveNewDevice(this: AvScreenCtrl): void {
    const { av, form } = this
    const { deviceMake, deviceModel, deviceLocation, devicePort, doNotControlTv } = form
    const { allowedZones, extraTvVolume, specificIcon } = form
    const models = av.makeAndModel[deviceMake]
    const model = models?.[deviceModel]
    const zone = av.zones[deviceLocation]
    if (isInvalid(form, { deviceMake: models, deviceModel: model, deviceLocation: zone })) return

    const { defaultName = deviceModel, protocol, ...kind } = model
    const deviceName = form.deviceName || defaultName
    const device: AvDeviceRecord = structuredClone({
      ...kind,
      deviceName,
      deviceKey: `${deviceName}${Date.now()}`,
      deviceMake,
      deviceModel,
      deviceLocation: deviceLocation.toLowerCase(),
      devicePort,
      doNotControlTv,
      allowedZones,
      extraTvVolume,
      specificIcon,
      ...addressesIn(form),
    })
    device.displayName = this.createDisplayName(device)
    av.deviceList[device.deviceKey] = device
    if (device.type === 'display' || device.type === 'switch') zone[device.deviceKey] = structuredClone(device)
    const { input = {} } = this.zoneDevice ?? {}
    if (Object.hasOwn(input, devicePort)) input[devicePort] = plug(device)
    av.updateConfigAV()
    this.resetAddDevice()
  },

  /** Takes a device of the coach into the form. */
  fillForm(this: AvScreenCtrl, deviceKey: string): void {
    const device = this.av.deviceList[deviceKey]
    const { deviceName, deviceMake = '', deviceModel = '', deviceLocation = '', GCPort } = device
    const { GCAddress = '', networkAddr = '', deviceControl = '' } = { ...device.controlDeviceAddress, ...device }
    const names = { deviceKey, deviceName, deviceMake, deviceModel, deviceLocation }
    const port = GCPort ? `IR ${GCPort}` : ''
    this.form = { ...newDeviceForm(), ...names, GCAddress, GCPort: port, networkAddr, deviceControl }
  },

  /** Gives a device of the coach the addresses in the form, wherever the coach's data has them. */
  saveEditedDevice(this: AvScreenCtrl): void {
    const { av, form } = this
    const { deviceKey } = form
    const device = av.deviceList[deviceKey]
    if (isInvalid(form, { deviceKey: device })) return
    const plugged = portsWith(av.zones, deviceKey).map(port => port.device)
    for (const record of [device, ...recordsOf(av.zones, deviceKey), ...plugged]) {
      Object.assign(record, addressesIn(form))
    }
    av.updateConfigAV()
    this.resetAddDevice()
  },
}

function addressesIn({ GCAddress, GCPort, networkAddr, deviceControl }: DeviceForm): Required<AvAddresses> {
  const controlDeviceAddress = { GCAddress, networkAddr, deviceControl }
  return { GCAddress, GCPort: GCPort.replace('IR ', ''), networkAddr, controlDeviceAddress }
}

/** Notes the fields that lead to nothing, and an address that is none. */
function isInvalid(form: DeviceForm, found: { [field in keyof DeviceForm]?: object }): boolean {
  const networkAddr = form.networkAddr === '' || isIpAddress(form.networkAddr)
  const fields = Object.entries({ ...found, networkAddr })
  form.formInvalid = fields.filter(([, isFound]) => !isFound).map(([field]) => field)
  return form.formInvalid.length > 0
}
