import type { CanData } from '../../common/can'
import { BatteryMonitor } from './BatteryMonitor'
import { milliamperes, NONE, percent, signed, temperature, volts, warmth } from './dcSource'

/** What measures the house battery as a DC source, and shows its current with the sign that it has on the bus. */
export abstract class DcMonitor extends BatteryMonitor {
  voltage = NONE as string
  current = NONE as string
  stateOfCharge: number | string = NONE
  #temperature: number | undefined

  get temperature(): string | number {
    return temperature(this.#temperature, this.means.units) ?? NONE
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    this.voltage = volts(data)
    this.current = signed(Math.floor(milliamperes(data) / 1000))
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    this.hearStateOfCharge()
    this.#temperature = warmth(data)
    this.stateOfCharge = percent(data[4])
  }
}
