import { AquaHotDevice } from '../../classes/Devices/AquaHotDevice'
import type { CanRxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { call } from '../core/call'
import type { Services } from '../services'

/** What devices tell of themselves: faults (FECA), packets of text (EBFF), configuration (FED8), and all of EF. */
export function readDeviceMessage(services: Services, frame: CanRxFrame): void {
  const { dgnSvc } = services
  const { DGN: key, data } = frame
  if (key === 'EBFF') readInverterFirmware(services, frame)
  if (key === 'FECA' && data[1] === 128) readBatteryFault(services, frame)
  dgnSvc.deviceList?.informationRequestCheck(frame)
  dgnSvc.evaluateHardwareConditions()
  if (key.startsWith('EF')) return
  findHeater(services)
  readSolarCharger(services, frame)
}

function readInverterFirmware(services: Services, { data }: CanRxFrame): void {
  const { acPower } = services.powerSvc.power
  if (!acPower?.inverter?.hideFirmRev) services.powerSvc.inverter.INVERTER_FIRMWARE(data)
}

function readBatteryFault(services: Services, { data }: CanRxFrame): void {
  const { dcPower } = services.powerSvc.power
  if (dcPower?.batterySystem === 'renogy') {
    const found = call(services, 'powerSvc.renogy.house.DM_RV', data)
    if (!found) console.warn('Renogy battery is not defined...')
  } else if (dcPower?.batteryRegulator === 'wakespeed500') {
    call(services, 'powerSvc.wakespeed.ws500.DM_RV', data)
  }
}

/** The pages show the hydronic heater as the device list knows it; its record there may be replaced. */
function findHeater({ aquaHotSvc, backendSvc, dgnSvc }: Services): void {
  const devices = dgnSvc.deviceList?.devices
  if (!backendSvc.views.diagnosticsPage || !devices) return
  const { aquaHotReporter: known } = aquaHotSvc
  if (!known || !devices.includes(known)) {
    aquaHotSvc.aquaHotReporter = devices.find(device => device instanceof AquaHotDevice) ?? known
  }
  aquaHotSvc.fitKeys()
}

/** The charger on the solar pages is asked for its configuration as often as it speaks. */
function readSolarCharger({ SocketSvc, backendSvc, powerSvc }: Services, { DGN: key, SA, data }: CanRxFrame): void {
  const charger = powerSvc.currentSolarCharger
  if (SA === undefined || charger.getSourceAddress?.() !== SA) return
  if (backendSvc.requestSolarConfigStatus) {
    const canID = `0x18EA${Utilities.intToHex([SA])}00`
    SocketSvc.sendCAN([canID, 0xb2, 0xfe, 0x01, 0xff, 0xff, 0xff, 0xff, 0xff])
  }
  if (key === 'FECA' && !powerSvc.hasFSIChargers) charger.readDiagnosticInfo?.(data)
}
