import { u16, u32 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { Utilities } from '../../common/Utilities'
import { BatteryMonitor } from './BatteryMonitor'
import type { CerboSettings } from './Power'
import type { PowerMeans } from './PowerMeans'

const NONE = '----'
const NO_DATA = 0xffff
/** In amperes: what lies beyond is no current. */
const MOST = 9000

/** A battery monitor behind a Victron Cerbo. A positive current charges. */
export class CerboBms extends BatteryMonitor {
  hide: boolean
  voltage: number | string = NONE
  current = '---'
  timeRemain = '0h 00m'
  timeText = 'Time Remaining'
  stateOfCharge: number | string = NONE
  targetVolts: number | string = NONE
  targetCurrent = '---'
  /** As the bus has it, the high byte first. */
  #temperature: [high: number, low: number] | undefined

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
    return this.#temperature ? HvacUtilities.getTemperature(...this.#temperature, this.means.units.tempUnits) : '---'
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    if (data[0] !== this.instance) return
    const milliamperes = 2_000_000_000 - u32(data, 4)
    const round = milliamperes > 0 ? Math.floor : Math.ceil
    this.voltage = volts(u16(data, 2))
    this.current = signed(round((milliamperes + 50) / 100) / 10, 1)
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    if (data[0] !== this.instance) return
    const minutes = u16(data, 5)
    this.#temperature = u16(data, 2) === NO_DATA ? undefined : [data[3], data[2]]
    this.stateOfCharge = data[4] > 200 ? NONE : Math.floor(data[4] / 2)
    if (this.stateOfCharge !== NONE) this.hearStateOfCharge()
    this.timeRemain = minutes > 65530 ? '0h 00m' : Utilities.convertToHoursAndMinutes(minutes)
    this.timeText = data[7] === 1 ? 'Time Till Full' : 'Time Remaining'
  }

  /** What it asks of the charger. */
  DC_SOURCE_STATUS_4(data: CanData): void {
    if (data[0] !== this.instance) return
    const current = u16(data, 5)
    this.targetVolts = volts(u16(data, 3))
    this.targetCurrent = current === NO_DATA ? NONE : signed(Math.ceil(current / 20 - 1600), 0)
  }
}

const volts = (count: number) => (count === NO_DATA ? NONE : count / 20)

function signed(amperes: number, decimals: number): string {
  if (Math.abs(amperes) > MOST) return NONE
  return `${amperes > 0 ? '+' : ''}${amperes.toFixed(decimals)}`
}
