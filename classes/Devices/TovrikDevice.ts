import { bits, u16 } from '../../common/bytes'
import { type AddressedFrame, Device } from './Device'

/** The type of a module that controls a hydronic heater. */
export const AQUA_HOT = 'Aqua-Hot Controller'

/** The device-type bytes of each kind of module. */
const kinds: [bytes: number[], type: string, name: string][] = [
  [[0], '', ''],
  [[1, 2], 'Switch App', 'Switch'],
  [[3, 4], 'Analog Monitor', 'Analog'],
  [[5, 6], 'Display App', 'Display'],
  [[7, 8], 'Controller App', 'Controller'],
  [[21, 22], '4.3" LCD App', '4.3" LCD'],
  [[23, 24], 'Tank Monitor App', 'Tank'],
  [[25, 26], 'AC Monitor App', 'AC'],
  [[27, 28], 'Config Programmer', 'Config Programmer'],
  [[29, 30], 'Leveler App', 'Leveler'],
  [[31], 'Controller App (Z15)', 'Z15'],
  [[32], 'Dorvan Controller App', 'Dorvan Module'],
  [[33], 'State of Charge', 'State of Charge'],
  [[34], 'RGB HBX Dimmer', 'RGB HBX Dimmer'],
  [[35], 'P8 Card', 'P8 Card'],
  [[36], 'P8 KLT-12', 'P8 KLT-12'],
  [[101, 102], 'Color LCD App', 'Color LCD'],
  [[127, 128], 'Controller App (Z7)', 'Z7'],
  [[129, 130], AQUA_HOT, 'Aqua-Hot'],
  [[202, 203], 'Can Router', 'Can Router'],
]

/** A module of the Tovrik family, which also tells its kind, its firmware and its configuration. */
export class TovrikDevice extends Device {
  /** Its source address in hex. */
  displaySourceAddress = ''
  majorFirmwareRev = 0
  minorFirmwareRev = 0
  configRev = 0
  configInst = 0
  configBank = 0
  configType = 0
  /** It had a configuration when it was first seen. */
  readonly valid: boolean

  constructor(frame: AddressedFrame) {
    super(frame)
    this.name = TovrikDevice.getDeviceName(this.typeByte)
    this.checkForUpdates(frame)
    this.valid = this.configType !== 0xffff
  }

  static getDeviceType(typeByte: number): string | undefined {
    return kinds.find(([bytes]) => bytes.includes(typeByte))?.[1]
  }

  static getDeviceName(typeByte: number): string | undefined {
    return kinds.find(([bytes]) => bytes.includes(typeByte))?.[2]
  }

  /** Takes over what a later configuration status may change. */
  checkForUpdates({ SA, data }: AddressedFrame): void {
    this.displaySourceAddress = SA.toString(16).toUpperCase()
    this.type = TovrikDevice.getDeviceType(data[2])
    this.majorFirmwareRev = bits(data[3], 4, 4)
    this.minorFirmwareRev = bits(data[3], 0, 4)
    this.configRev = data[4]
    this.configInst = bits(data[5], 4, 4)
    this.configBank = bits(data[5], 3, 1)
    this.configType = u16(data, 6)
  }

  getFirmware(): string {
    return `${this.majorFirmwareRev}.${this.minorFirmwareRev}`
  }
}
