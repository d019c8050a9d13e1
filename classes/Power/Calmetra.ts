import { countAt, u16 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { DcMonitor } from './DcMonitor'
import { amountAt, duration, NONE, percent } from './dcSource'
import type { DcPower } from './Power'
import { numberOf, PowerBasics } from './PowerBasics'
import type { PowerMeans } from './PowerMeans'

/** Stands for the time till full while the battery is not charged. */
const NEVER = 0xffff

/** The times that it counts in messages of its own, by their numbers. */
const times = { 218: 'timeTillFull', 228: 'timeSinceFull', 229: 'timeInCurrCycle' } as const

/** A Calmetra monitor at the house battery. Its current is more than 0 while the battery is charged. */
export class Calmetra extends DcMonitor {
  timeRemain = duration(0)
  timeTillFull = duration(0)
  timeSinceFull = duration(0)
  timeInCurrCycle = duration(0)
  isDischarge = false

  stateOfHealth: number | string = NONE
  relativeCap: number | string = NONE
  /** In ampere-hours. */
  capacityRemain: number | string = NONE
  fullCap: number | string = NONE

  lowestVolt = NONE as string
  highestVolt = NONE as string
  /** How often the battery was discharged, and how deep. */
  discCycle: number | string = NONE
  deepestDisc: number | string = NONE
  avgDisc: number | string = NONE

  /** On a Dalwyn: the battery is charged, or an option of the coach says so. */
  isDalwynCharge = false
  #averageCurrent: number | undefined
  /** The report that came into the average last. It may be read again. */
  #averaged: CanData | undefined

  constructor(
    means: PowerMeans,
    readonly dcPower: DcPower,
  ) {
    super(means)
  }

  override DC_SOURCE_STATUS_1(data: CanData): void {
    super.DC_SOURCE_STATUS_1(data)
    const current = numberOf(this.current)
    if (Number.isNaN(current) || data === this.#averaged) return
    this.#averaged = data
    this.#averageCurrent = Math.floor((current + 4 * (this.#averageCurrent ?? current)) / 5)
  }

  override DC_SOURCE_STATUS_2(data: CanData): void {
    super.DC_SOURCE_STATUS_2(data)
    this.timeRemain = duration(countAt(data, 5))
    if (!this.dcPower.house?.dalwynMY23Charging) return
    this.isDalwynCharge = this.means.isChargerACValid() || (this.#averageCurrent ?? 0) > 0
  }

  DC_SOURCE_STATUS_3(data: CanData): void {
    this.stateOfHealth = percent(data[2])
    this.capacityRemain = amountAt(data, 3)
    this.relativeCap = percent(data[5])
  }

  /** Says nothing new. It is taken all the same, or else the regulator of an alternator would read it. */
  DC_SOURCE_STATUS_11(): void {}

  DC_SOURCE_STATUS_12(data: CanData): void {
    this.discCycle = amountAt(data, 2)
    this.deepestDisc = amountAt(data, 4)
    this.avgDisc = amountAt(data, 6)
  }

  DC_SOURCE_STATUS_13(data: CanData): void {
    this.lowestVolt = PowerBasics.getVolts(data[3], data[2])
    this.highestVolt = PowerBasics.getVolts(data[5], data[4])
  }

  DC_SOURCE_CONFIGURATION_STATUS_1(data: CanData): void {
    this.fullCap = amountAt(data, 5)
  }

  CALMETRA_PROPRIETARY_B_STATUS(data: CanData): void {
    const time = times[data[1] as keyof typeof times]
    if (time) this[time] = duration(countAt(data, 4))
    if (time === 'timeTillFull') this.isDischarge = u16(data, 4) === NEVER
  }
}
