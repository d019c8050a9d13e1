import { bits, i16, u16 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { BatteryMonitor } from './BatteryMonitor'
import { NONE, signed } from './dcSource'

/** By its bit in a field of two bytes: what makes the battery switch itself off, and the alarm before that. */
const conditions: [bit: number, protection: string, alarm: string][] = [
  [1, 'Cell or Module Over Voltage', 'Cell or Module High Voltage'],
  [2, 'Cell or Module Under Voltage', 'Cell or Module Low Voltage'],
  [3, 'Cell Over Temperature', 'Cell High Temperature'],
  [4, 'Cell Under Temperature', 'Cell Low Temperature'],
  [7, 'Discharge Over Current', 'Discharge High Current'],
  [8, 'Charge Over Current', 'Charge High Current'],
  [11, 'System Error', 'Internal Communication Fail'],
]

/** A Quenzabar battery. Every field of its messages always has a value, also one of all ones. */
export class Quenzabar extends BatteryMonitor {
  voltage = NONE as string
  /** Into the battery. */
  current = NONE as string
  stateOfCharge: number | string = NONE
  stateOfHealth: number | string = NONE
  /** What it may be charged with, and down to which voltage it may be used. */
  chargeVolts = NONE as string
  chargeCurrLimit = NONE as string
  dischargeVolts = NONE as string
  dischargeCurrLimit = NONE as string
  isCharge = false
  isDischarge = false
  protectionStat = 'None'
  alarmStat = 'None'
  #celsius: number | undefined

  get temperature(): string | number {
    if (this.#celsius === undefined) return NONE
    const { tempUnits } = this.means.units
    const degrees = tempUnits === 'Celsius' ? this.#celsius : HvacUtilities.convertToFahrenheit(this.#celsius)
    return HvacUtilities.roundTemp(degrees, tempUnits)
  }

  QUENZABAR_BATTERY_STATUS_1(data: CanData): void {
    this.chargeVolts = (u16(data, 0) / 10).toFixed(1)
    this.chargeCurrLimit = `+${Math.floor(u16(data, 2) / 10)}`
    this.dischargeCurrLimit = `-${Math.floor(u16(data, 4) / 10)}`
    this.dischargeVolts = (u16(data, 6) / 10).toFixed(1)
  }

  QUENZABAR_BATTERY_STATUS_2(data: CanData): void {
    this.hearStateOfCharge()
    this.stateOfCharge = u16(data, 0)
    this.stateOfHealth = u16(data, 2)
  }

  QUENZABAR_BATTERY_STATUS_3(data: CanData): void {
    this.voltage = (u16(data, 0) / 100).toFixed(1)
    this.current = signed(Math.floor(i16(data, 2) / 10))
    this.#celsius = i16(data, 4) / 10
  }

  QUENZABAR_BATTERY_STATUS_4(data: CanData): void {
    const firstIn = (field: number) => conditions.find(([bit]) => (field >> bit) & 1) ?? [0, 'None', 'None']
    this.protectionStat = firstIn(u16(data, 0))[1]
    this.alarmStat = firstIn(u16(data, 2))[2]
  }

  QUENZABAR_BATTERY_STATUS_5([flags]: CanData): void {
    this.isCharge = bits(flags, 7, 1) === 1
    this.isDischarge = bits(flags, 6, 1) === 1
  }
}
