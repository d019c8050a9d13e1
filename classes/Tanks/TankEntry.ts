import type { Bus } from '../../common/can'
import type { Timer, Timers } from '../../common/timers'
import { numberIn, settingsOf, Tank, type TankRecord } from './Tank'
import { colorOf, type TankColor } from './tankColor'

export type TankSensor = 'pads' | 'seelevel' | 'sondrel'

/** Whether sensors of this type tell more than a few steps. */
export const isExact = (type: string) => type === 'seelevel' || type === 'sondrel'

/** Whatever knows how the tanks of the coach are measured. */
interface Sensing {
  readonly tankSensor: TankSensor
}

const usual = {
  /** From which percentage on its colour changes: of how full it is, or how empty if it is one that runs dry. */
  cautionLevel: 75,
  warningLevel: 26,
  /** In ms: after so long without a level it is unknown. */
  timeout: 120_000,
}

/** A fuel gauge moves in steps: up to `gasLevelOne` it shows `gasPercentOne`, and so on. */
const steps = { One: 10, Two: 25, Three: 40, Four: 50, Five: 65, Six: 80, Seven: 100 }
type Step = keyof typeof steps
const stepNames = Object.keys(steps) as Step[]
type Gauge = Record<`gasLevel${Step}` | `gasPercent${Step}`, number>
const usualGauge = Object.fromEntries(
  stepNames.flatMap(step => [`gasLevel${step}`, `gasPercent${step}`].map(name => [name, steps[step]])),
) as Gauge

type Settings = typeof usual & Gauge

export interface TankEntry extends Settings {}

/** A tank whose sensor tells nothing but how full it is. */
export class TankEntry extends Tank {
  color: string
  /** Of its own status, for a tank with an XLR sensor. */
  readonly instance: number | null
  /** Runs until its level is out of date. */
  readonly resetTimer: Timer
  readonly #colors: TankColor
  readonly #sensing: Sensing
  readonly #bus: Pick<Bus, 'awaitSilence'>
  /** It shows its custom level. */
  #isCustom = false

  constructor(key: string, record: TankRecord, sensing: Sensing, bus: Pick<Bus, 'awaitSilence'>, timers: Timers) {
    super(key, record)
    if (key.includes('lpg')) this.type ||= 'lpg'
    else if (/fresh|grey|black/.test(key)) this.type ||= 'pads'
    Object.assign(this, settingsOf(record, { ...usual, ...usualGauge }))
    this.instance = numberIn(record, 'instance') ?? null
    this.customTankLevel = numberIn(record, 'customTankLevel') ?? numberIn(record, 'displayValue')
    this.resetTimer = timers.create()
    this.#sensing = sensing
    this.#bus = bus
    this.#colors = colorOf(key, this.ownColor)
    this.color = this.#colors.normal
  }

  get isKnown(): boolean {
    return this.#isCustom || this.resetTimer.running
  }

  /** Takes the level that its sensor tells, in percent. From 254 on it says that it cannot tell any. */
  setWater(level: number): void {
    if (level >= 254) {
      this.#forget()
      this.useCustomLevel()
      return
    }
    this.#bus.awaitSilence(this.resetTimer, this.timeout, () => this.#forget())
    this.#isCustom = false
    this.value = this.showInThirds ? Math.min(level, 100) : level
    this.displayValue = this.#shown(level)
    this.#setColor(level)
  }

  override useCustomLevel(): void {
    super.useCustomLevel()
    if (this.customTankLevel === undefined) return
    this.#isCustom = true
    this.resetTimer.stop()
  }

  #forget(): void {
    this.resetTimer.stop()
    this.#isCustom = false
    this.value = 0
    this.displayValue = 0
  }

  #shown(level: number): number {
    // "LP", "LPG" or "LNG", but not "Livewell"
    const isGas = /^l[pn]/i.test(this.title)
    const isMeasured = this.#checkTankType()
    if (level >= 105) return 100
    if ((isGas && level > (this.fullLevel ?? 73)) || (isMeasured && level > 90)) return this.showInPercent ? level : 100
    if ((isGas || isMeasured) && level < 0) return 0
    return this.type === 'fuel' ? this.#step() : level
  }

  #checkTankType(): boolean {
    return this.type !== '' && (isExact(this.type) || isExact(this.#sensing.tankSensor))
  }

  #step(): number {
    const { value } = this
    const step = stepNames.find(step => value <= this[`gasLevel${step}`])
    if (value === 0) return 0
    return step && value > 0 ? this[`gasPercent${step}`] : this.displayValue
  }

  #setColor(level: number): void {
    const { cautionLevel, warningLevel, lowLevel = 0, fullLevel = 100, discLevel = 100 } = this
    const { normal, caution = normal, warning = normal, low, full = normal, disc = normal, runsDry } = this.#colors
    const used = runsDry ? 100 - level : level
    if (low) this.color = level <= lowLevel ? low : level >= discLevel ? disc : level >= fullLevel ? full : normal
    else this.color = used < cautionLevel ? normal : used < warningLevel ? caution : warning
  }
}
