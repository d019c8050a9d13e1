import { bits } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import { amperesAt, voltsAt } from './dcSource'
import { SolarController } from './SolarController'
import { cut, NONE, type Reading, toTenth, wordAt } from './solarReadings'

/** Stands for a code that has no name, and for none. */
export const UNKNOWN = 'Unknown'
const batteryTypes: Record<number, string> = {
  0: 'Flooded',
  1: 'Gel',
  2: 'AGM',
  3: 'Lithium',
  4: 'Custom',
  12: 'Custom',
}

/** A solar charger that also tells what it was built for, and the type of a battery when it is asked. */
export abstract class RatedSolarController extends SolarController {
  /** What it can give, and take from the panels. */
  maxBatteryVolts: Reading = NONE
  maxBatteryAmps: Reading = NONE
  maxSolarVolts: Reading = NONE
  maxSolarAmps: Reading = NONE
  maxSolarPower: Reading = NONE
  /** The clock's second in which it was last asked. */
  #asked = 0

  SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS(data: CanData, { SA }: CanRxFrame): void {
    this.sourceAddress = SA
    this.chargerVolts = toTenth(voltsAt(data, 1))
    this.chargerAmps = toTenth(amperesAt(data, 3))
  }

  SOLAR_CONTROLLER_STATUS_2(data: CanData): void {
    this.maxBatteryVolts = toTenth(voltsAt(data, 1))
    this.maxBatteryAmps = toTenth(amperesAt(data, 3))
  }

  SOLAR_CONTROLLER_STATUS_3(data: CanData): void {
    this.maxSolarVolts = toTenth(voltsAt(data, 1))
    this.maxSolarAmps = toTenth(amperesAt(data, 3))
    this.maxSolarPower = wordAt(data, 5)
  }

  getMaxBatteryVolts(): Reading {
    return cut(this.maxBatteryVolts)
  }

  getMaxBatteryAmps(): Reading {
    return cut(this.maxBatteryAmps)
  }

  getMaxSolarVolts(): Reading {
    return cut(this.maxSolarVolts)
  }

  getMaxSolarAmps(): Reading {
    return cut(this.maxSolarAmps)
  }

  protected batteryTypeIn(data: CanData): string {
    return batteryTypes[bits(data[3], 4, 4)] ?? UNKNOWN
  }

  /** Of these batteries. Pages ask as often as they are drawn; this sends once a second at most. */
  protected askForTypes(batteries: number[]): void {
    const second = Math.floor(Date.now() / 1000)
    if (second === this.#asked) return
    this.#asked = second
    for (const battery of batteries) {
      this.means.sendCAN(['0x19FEB000', battery, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff])
    }
  }
}
