import { countAt } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { BatteryMonitor } from './BatteryMonitor'
import {
  amperesAt,
  duration,
  inRange,
  milliamperes,
  NONE,
  percent,
  signed,
  temperature,
  voltsAt,
  warmth,
} from './dcSource'
import type { CerboSettings } from './Power'
import type { PowerMeans } from './PowerMeans'

/** A battery monitor behind a Victron Cerbo. A positive current charges. */
export class CerboBms extends BatteryMonitor {
  hide: boolean
  voltage: number | string = NONE
  current = '---'
  timeRemain = duration(0)
  timeText = 'Time Remaining'
  stateOfCharge: number | string = NONE
  targetVolts: number | string = NONE
  targetCurrent = '---'
  #temperature: number | undefined

  constructor(
    readonly instance: 1 | 2,
    readonly settings: CerboSettings,
    means: PowerMeans,
  ) {
    super(means)
    this.hide = settings.hide ?? false
  }

  get name(): string {
    return this.settings.name ?? ''
  }

  get temperature(): string | number {
    return temperature(this.#temperature, this.means.units) ?? '---'
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    if (data[0] !== this.instance) return
    const charging = -milliamperes(data)
    const round = charging > 0 ? Math.floor : Math.ceil
    const amperes = round((charging + 50) / 100) / 10
    this.voltage = voltsAt(data, 2) ?? NONE
    this.current = inRange(amperes) === NONE ? NONE : `${amperes > 0 ? '+' : ''}${amperes.toFixed(1)}`
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    if (data[0] !== this.instance) return
    this.#temperature = warmth(data)
    this.stateOfCharge = percent(data[4])
    if (this.stateOfCharge !== NONE) this.hearStateOfCharge()
    this.timeRemain = duration(countAt(data, 5))
    this.timeText = data[7] === 1 ? 'Time Till Full' : 'Time Remaining'
  }

  /** What it asks of the charger. */
  DC_SOURCE_STATUS_4(data: CanData): void {
    if (data[0] !== this.instance) return
    const amperes = amperesAt(data, 5)
    this.targetVolts = voltsAt(data, 3) ?? NONE
    this.targetCurrent = amperes === undefined ? NONE : signed(Math.ceil(amperes))
  }
}
