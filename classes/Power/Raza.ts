import { countAt, countIn } from '../../common/bytes'
import type { CanData } from '../../common/can'
import type { Units } from '../../common/HvacUtilities'
import { amperesAt, inRange, milliamperes, NONE, volts, wholeDegrees } from './dcSource'

const chargingStates = [
  'Disabled',
  'Not Charging',
  'Bulk',
  'Absorption',
  'Overcharge',
  'Equalize',
  'Float',
  'Constant V/A',
]

/** What it says of its generator mode. */
const [OFF, ON] = [0x30, 0x31]

/** The regulator of an alternator. In generator mode it charges all that an engine gives whose speed doesn't change. */
export class Raza {
  // Of the battery
  voltage = NONE as string
  /** Into it. */
  current: number | string = NONE
  chargeOpState = 'Disabled'

  // Of the alternator
  /** In percent. */
  altDuty: number | string = NONE
  altVoltage: number | string = NONE
  altCurrent: number | string = NONE
  #altTemp: number | undefined
  generatorMode = false

  constructor(readonly units: Units) {}

  get altTemp(): number | string {
    return wholeDegrees(this.#altTemp, this.units) ?? NONE
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    this.voltage = volts(data)
    this.current = inRange(-Math.floor(milliamperes(data) / 1000))
  }

  CHARGER_STATUS(data: CanData): void {
    this.altDuty = countIn(data[5]) ?? NONE
    this.chargeOpState = chargingStates[data[6]] ?? 'Unknown'
  }

  CHARGER_STATUS_2(data: CanData): void {
    const [voltage, amperes] = [countAt(data, 3), amperesAt(data, 5)]
    this.altVoltage = voltage === undefined ? NONE : Math.round(voltage / 2) / 10
    this.altCurrent = amperes === undefined ? NONE : Math.floor(amperes)
    this.#altTemp = data[7]
  }

  GENERATOR_MODE(data: CanData): void {
    if ([OFF, ON].includes(data[3])) this.generatorMode = data[3] === ON
  }
}
