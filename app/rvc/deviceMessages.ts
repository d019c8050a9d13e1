import { AquaHotDevice } from '../../classes/Devices/AquaHotDevice'
import type { CanRxFrame } from '../../common/can'
import type { Services } from '../services'

/** What devices tell of themselves: faults (FECA), packets of text (EBFF), configuration (FED8), and all of EF. */
export function readDeviceMessage(services: Services, frame: CanRxFrame): void {
  const { dgnSvc } = services
  const { DGN: key, data } = frame
  if (key === 'EBFF') {
    readInverterFirmware(services, frame)
    services.powerSvc.onan?.LONG_MESSAGE_DATA(data)
  }
  if (key === 'FECA' && data[1] === 128) {
    for (const device of services.powerSvc.batteryReaders('DM_RV', data)) device.DM_RV(data, frame)
  }
  if (!isPast(services, frame)) dgnSvc.deviceList?.informationRequestCheck(frame)
  dgnSvc.evaluateHardwareConditions()
  if (key.startsWith('EF')) return
  findHeater(services)
  readSolarChargers(services, frame)
}

/** What is read again doesn't show that a device is still there. Only a new list of devices needs it, if it isn't too old. */
function isPast({ dgnSvc, socketCanSvc }: Services, { DGN: key, SA, at = 0 }: CanRxFrame): boolean {
  const { devices, timeout } = dgnSvc.deviceList ?? {}
  if (!socketCanSvc.isReadingAgain || key !== 'FED8' || !devices || !timeout) return false
  return devices[SA ?? -1] !== undefined || performance.now() - at > timeout
}

function readInverterFirmware(services: Services, { data }: CanRxFrame): void {
  const { acPower } = services.powerSvc.power
  if (!acPower?.inverter?.hideFirmRev) services.powerSvc.inverter.INVERTER_FIRMWARE(data)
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

/** Solar chargers tell whether they are well. The one on view is asked for its configuration as often as it speaks. */
function readSolarChargers({ backendSvc, powerSvc }: Services, { DGN: key, SA, data }: CanRxFrame): void {
  const tellsHealth = key === 'FECA' && !powerSvc.hasFSIChargers
  for (const charger of powerSvc.solarChargersAt(SA)) {
    if (tellsHealth) charger.readDiagnosticInfo(data)
    const isOnView = backendSvc.requestSolarConfigStatus && charger === powerSvc.currentSolarCharger
    if (isOnView) charger.requestConfiguration()
  }
}
