import { bits } from '../../common/bytes'
import type { CanRxFrame } from '../../common/can'
import type { ConfigRecord } from '../../common/circuit'
import { Utilities } from '../../common/Utilities'
import { AquaHotDevice } from './AquaHotDevice'
import { type AddressedFrame, Device } from './Device'
import { AQUA_HOT, TovrikDevice } from './TovrikDevice'

/** The lamps and the operating state that a node told in its latest DM-RV frame. */
interface DmrvRecord {
  SA: number
  /** Its eight bytes in decimal: "5 90 1 3 0 255 255 255". */
  diagnosticData: string
  redLampStatus: boolean
  yellowLampStatus: boolean
  operatingStatus1: 'ON' | 'OFF'
  operatingStatus2: 'active' | 'standby'
}

const TOVRIK_MANUFACTURER_CODE = 293

const SAME_INSTANCE =
  'Two devices are reporting status on the same instance, this may cause issues when attempting to control certain systems in the coach.'

/** Every node that was seen on the CAN bus since the configuration was applied. */
export class DeviceList {
  /** By source address, with holes. */
  readonly devices: (Device | undefined)[] = []
  /** By source address, too. They stay when the device goes. */
  readonly dmrvList: (DmrvRecord | undefined)[] = []
  /** How long a module may be silent before it goes, in milliseconds. */
  readonly timeout = 120_000
  /** The configuration's names for modules: DIP bank, DIP instance, device-type byte, `name`. */
  readonly bankInstanceTypeNameLookup: unknown

  constructor(systemInfo: ConfigRecord = {}) {
    this.bankInstanceTypeNameLookup = systemInfo.bankInstanceTypeNameLookup
  }

  /** Takes what a frame tells of its sender, and answers whether it is a frame that does. */
  informationRequestCheck(frame: CanRxFrame): boolean {
    if (!hasSender(frame)) return false
    switch (frame.DGN) {
      case 'FECA':
        this.updateDeviceList()
        this.dmrvList[frame.SA] = dmrvRecord(frame)
        return true
      case 'FED8':
        this.updateDeviceList()
        this.processDeviceListGeneric(frame)
        return true
      case 'EBFF':
        this.devices[frame.SA]?.updatePimCan(frame.data)
        return true
      case 'ECFF':
        return true
      default:
        return false
    }
  }

  /** Removes the modules that have fallen silent. A node that was seen only once stays. */
  updateDeviceList(): void {
    this.devices.forEach((device, sourceAddress) => {
      if (device?.lastModified && performance.now() - device.lastModified > this.timeout)
        delete this.devices[sourceAddress]
    })
  }

  /** Adds the sender of a configuration status, or takes over what has changed since the one before. */
  processDeviceListGeneric(frame: AddressedFrame): void {
    let device = this.devices[frame.SA]
    if (!device) {
      device = this.#createDevice(frame)
      this.devices[frame.SA] = device
    } else if (device instanceof TovrikDevice) {
      device.checkForUpdates(frame)
      device.lastModified = performance.now()
    }
    if (device instanceof TovrikDevice) device.displayName = this.#configuredName(device, frame.data[2])
  }

  /** Names a climate device by the instance on which it reports, and warns when another one reports there. */
  setDeviceCanInstance(sourceAddress: number, instance: number): void {
    const device = this.devices[sourceAddress]
    if (!device) return
    if (instance >= 1 && instance <= 6) device.name = 'Air Con'
    if (instance >= 81 && instance <= 84) device.name = 'Vent Fan'
    device.canInstance = instance.toString(16).toUpperCase()
    device.caution = this.devices.some(other => other && other !== device && reportsAlike(other, device))
    device.cautionReason = device.caution ? SAME_INSTANCE : ''
  }

  #createDevice(frame: AddressedFrame): Device {
    const { data } = frame
    if (Device.calculateManufacturerCode(data) !== TOVRIK_MANUFACTURER_CODE) return new Device(frame)
    return TovrikDevice.getDeviceType(data[2]) === AQUA_HOT ? new AquaHotDevice(frame) : new TovrikDevice(frame)
  }

  #configuredName({ dipBank, dipInst }: Device, typeByte: number): string | undefined {
    const path = `${dipBank}.${dipInst}.${typeByte}.name`
    return Utilities.doesPathExist(this.bankInstanceTypeNameLookup, path) as string | undefined
  }
}

function hasSender(frame: CanRxFrame): frame is AddressedFrame {
  return frame.SA !== undefined
}

function reportsAlike(a: Device, b: Device): boolean {
  return a.canInstance === b.canInstance && a.dipInst === b.dipInst && a.dipBank === b.dipBank
}

function dmrvRecord({ SA, data }: AddressedFrame): DmrvRecord {
  const isOn = (first: number) => bits(data[0], first, 2) === 1
  return {
    SA,
    diagnosticData: data.join(' '),
    redLampStatus: isOn(6),
    yellowLampStatus: isOn(4),
    operatingStatus1: isOn(2) ? 'ON' : 'OFF',
    operatingStatus2: isOn(0) ? 'active' : 'standby',
  }
}
