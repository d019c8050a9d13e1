import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import { Utilities } from '../../../common/Utilities'
import { call } from '../../core/call'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** An empty form for a device. */
export const newDeviceForm = () => ({
  deviceKey: '',
  deviceName: '',
  deviceMake: '',
  deviceModel: '',
  deviceControl: '',
  ipProtocol: '',
  devicePort: '',
  GCAddress: '',
  GCPort: '',
  networkAddr: '',
  deviceLocation: '',
  doNotControlTv: 'No',
  allowedZones: [] as string[],
  extraTvVolume: [] as string[],
  specificIcon: [] as string[],
  // Which rows it has
  showProtocol: false,
  showGlobalCache: false,
  showNetworkAddr: false,
  showNetworkAddrPrompt: false,
  showLocation: false,
  // What is missing
  formInvalid: false,
  makeFormInvalid: false,
  modelFormInvalid: false,
  gcAddressFormInvalid: false,
  gcPortFormInvalid: false,
  locationFormInvalid: false,
})

/** In ms: how long after the start the catalogue is there. */
const CATALOGUE_TIME = 20_000

/** A code that means nothing to any device. */
const testCode = '1001,38000,1,1,341,172,22,19,22,19,22,1547,341,85,22,760\r\n'

/** The owner tells which devices the coach has and how they are connected. */
export const deviceSetUp = {
  setupMenu(this: AvScreenCtrl): void {
    this.showSetup = true
  },

  exitSetup(this: AvScreenCtrl): void {
    this.showSetup = false
    this.irTestTmr.stop()
  },

  resetAddDevice(this: AvScreenCtrl): void {
    this.form = newDeviceForm()
  },

  /** Offers the makes of the catalogue, and then the models of the chosen one. */
  onDeviceReady(this: AvScreenCtrl): void {
    const { scrollerSvc, timers } = this.services
    timers.after(CATALOGUE_TIME, () => {
      scrollerSvc.wheels.deviceMakeWheel = {
        wheels: [[{ data: this.av.makes }]],
        onClose: ({ valueText }) => {
          if (!scrollerSvc.cancelled) this.chooseMake(valueText)
        },
      }
    })
  },

  chooseMake(this: AvScreenCtrl, make: string): void {
    const { av, services } = this
    this.resetAddDevice()
    this.form.deviceMake = make
    av.models = Object.keys(av.makeAndModel[make] ?? {})
    call(services, 'av_qvCtrl.resetDeviceModel')
    services.scrollerSvc.openWheel('startTime', 'deviceModelWheel')
  },

  /** Notes the device that is to be plugged into a port, or taken out of it. */
  selectDeviceForAdditionDeletion(
    this: AvScreenCtrl,
    device: Partial<AvDeviceRecord> | undefined,
    inputPort: string,
    canSave = false,
  ): void {
    this.addDeletePageInfo = {}
    if (!device?.deviceKey) return
    const { deviceLocation, deviceMake, deviceModel, GCAddress, GCPort, deviceKey } = device
    const attachDeviceSelection = { inputPort, deviceLocation, deviceMake, deviceModel, GCAddress, GCPort, deviceKey }
    this.addDeletePageInfo = { canSave, attachDeviceSelection }
  },

  /** Has the gateway of the form send a code twice a second for a minute, and then now and then: its lamp shows it. */
  irEmit(this: AvScreenCtrl, tries = 120): void {
    this.irTestTmr.after(tries < 0 ? 300_000 : 500, () => {
      const { GCAddress, GCPort } = this.form
      this.sendCode(GCAddress, GCPort.replace('IR ', ''), testCode)
      this.irEmit(tries - 1)
    })
  },

  /** The name of a device without its make. */
  createDisplayName(this: AvScreenCtrl, { deviceMake, deviceName }: Partial<AvDeviceRecord>): string {
    return (deviceName ?? '').replace(Utilities.capitalizeString(deviceMake), '')
  },

  constructEditList(this: AvScreenCtrl): void {
    const devices = Object.entries(this.av.deviceList)
    const lines = devices.map(([key, { deviceLocation }]) => `${deviceLocation} | ${key}`)
    // The wheel that offers them keeps this list.
    this.editDeviceList.splice(0, Infinity, ...lines)
  },
}
