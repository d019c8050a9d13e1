import type { CanRxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import type { SocketCanSvc } from './socketCanSvc'

/** What devices tell of themselves: faults (FECA), packets of text (EBFF), configuration (FED8), and all of EF. */
export const deviceMessages = {
  readDeviceMessage(this: SocketCanSvc, frame: CanRxFrame): void {
    const { dgnSvc } = this.services
    const { DGN: key, data } = frame
    if (key === 'EBFF') this.readInverterFirmware(frame)
    if (key === 'FECA' && data[1] === 128) this.readBatteryFault(frame)
    dgnSvc.deviceList?.informationRequestCheck(frame)
    dgnSvc.evaluateHardwareConditions()
    if (key.startsWith('EF')) return
    this.findHeater()
    this.readSolarCharger(frame)
  },

  readInverterFirmware(this: SocketCanSvc, { data }: CanRxFrame): void {
    const { acPower } = this.services.powerSvc.power
    if (acPower && !acPower.inverter?.hideFirmRev) this.call('powerSvc.inverter.INVERTER_FIRMWARE', data)
  },

  readBatteryFault(this: SocketCanSvc, { data }: CanRxFrame): void {
    const { dcPower } = this.services.powerSvc.power
    if (dcPower?.batterySystem === 'renogy') {
      const found = this.call('powerSvc.renogy.house.DM_RV', data)
      if (!found) console.warn('Renogy battery is not defined...')
    } else if (dcPower?.batteryRegulator === 'wakespeed500') {
      this.call('powerSvc.wakespeed.ws500.DM_RV', data)
    }
  },

  /** The diagnostics pages show the hydronic heater as the device list knows it; its record there may be replaced. */
  findHeater(this: SocketCanSvc): void {
    const { aquaHotSvc, backendSvc, dgnSvc } = this.services
    const devices = dgnSvc.deviceList?.devices
    if (!backendSvc.views.diagnosticsPage || !devices) return
    const { aquaHotReporter } = aquaHotSvc
    if (aquaHotReporter && devices.includes(aquaHotReporter)) return
    aquaHotSvc.aquaHotReporter = devices.find(device => device?.name === 'Aqua-Hot') ?? aquaHotReporter
  },

  /** The charger on the solar pages is asked for its configuration as often as it speaks. */
  readSolarCharger(this: SocketCanSvc, { DGN: key, SA, data }: CanRxFrame): void {
    const { SocketSvc, backendSvc, powerSvc } = this.services
    const charger = powerSvc.currentSolarCharger
    if (SA === undefined || charger.getSourceAddress?.() !== SA) return
    if (backendSvc.requestSolarConfigStatus) {
      const canID = `0x18EA${Utilities.intToHex([SA])}00`
      SocketSvc.sendCAN([canID, 0xb2, 0xfe, 0x01, 0xff, 0xff, 0xff, 0xff, 0xff])
    }
    if (key === 'FECA' && !powerSvc.hasFSIChargers) charger.readDiagnosticInfo?.(data)
  },
}
