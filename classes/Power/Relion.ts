import { i32, u16 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { BatteryMonitor } from './BatteryMonitor'
import { NONE } from './dcSource'
import { meanOf, sumOf } from './PowerBasics'

/** What one battery has told so far. */
interface RelionBattery {
  fault?: boolean
  SOC?: number
  volts?: number
  /** In amperes, with the sign that the battery gives it. */
  curr?: number
}

/** Byte 0 says what a message is about. Every value is one, also one of all ones. */
const readers: Record<number, (data: CanData) => [battery: number, reading: RelionBattery]> = {
  32: data => [data[3], { fault: data[4] !== 0 || data[5] !== 0 }],
  48: data => [data[1], { SOC: data[2] }],
  49: data => [data[1], { volts: u16(data, 2) / 1000 }],
  51: data => [data[1], { curr: i32(data, 2) / 1000 }],
}

/** Stands for no battery. */
const NOBODY = 255

/** A bank of Relion batteries, each of which speaks for itself. */
export class Relion extends BatteryMonitor {
  /** By their numbers. */
  readonly batteries: Record<number, RelionBattery> = {}
  /** How many of them the coach was built with. */
  batteryCount = 0
  avgVoltage = NONE as string
  stateOfCharge: number | string = NONE
  sumCurrent = NONE as string

  /** How many of them have spoken. */
  get batteryConnected(): number {
    return Object.keys(this.batteries).length
  }

  get faults(): number {
    return Object.values(this.batteries).filter(({ fault }) => fault).length
  }

  get isFault(): boolean {
    return this.faults > 0
  }

  RELION_BATTERY_STATUS(data: CanData): void {
    this.hearStateOfCharge()
    const [battery, reading] = readers[data[0]]?.(data) ?? [NOBODY]
    if (battery !== NOBODY) this.batteries[battery] = { ...this.batteries[battery], ...reading }

    const told = Object.values(this.batteries)
    const volts = meanOf(told.map(({ volts }) => volts))
    const charge = meanOf(told.map(({ SOC }) => SOC))
    if (volts !== undefined) this.avgVoltage = volts.toFixed(1)
    if (charge !== undefined) this.stateOfCharge = Math.floor(charge)
    this.sumCurrent = sumOf(told.map(({ curr }) => curr)).toFixed(1)
  }
}
