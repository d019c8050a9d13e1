import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import { Utilities } from '../../../common/Utilities'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** A code that means nothing to any device. */
const testCode = '1001,38000,1,1,341,172,22,19,22,19,22,1547,341,85,22,760\r\n'

/** The owner tells which devices the coach has and how they are connected. */
export const deviceSetUp = {
  setupMenu(this: AvScreenCtrl): void {
    this.showSetup = true
    // A gateway may have got its address since the panel connected.
    this.services.SocketSvc.emit('deviceList')
  },

  exitSetup(this: AvScreenCtrl): void {
    this.showSetup = false
    this.selectedDevice = undefined
    this.attachView = undefined
    this.deleteDevicePage = false
    this.deviceToDelete = undefined
    this.resetAddDevice()
    this.irTestTmr.stop()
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

  /** Every device with its place, "living | TV1505129987581". */
  constructEditList(this: AvScreenCtrl): string[] {
    return Object.entries(this.av.deviceList).map(([key, { deviceLocation = '' }]) => `${deviceLocation} | ${key}`)
  },
}
