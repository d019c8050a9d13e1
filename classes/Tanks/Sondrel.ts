import { bits, u16 } from '../../common/bytes'
import type { Bus, CanData } from '../../common/can'
import { isRecord } from '../../common/records'
import type { Timer, Timers } from '../../common/timers'
import { Tank, type TankRecord } from './Tank'
import { colorOf } from './tankColor'

/** What the level says instead of a level: it has none, or the sensor has a fault. */
const SONDREL_INVALID_CODE = 255
const SONDREL_ERROR_CODE = 254
/** So close to its ends, in percent, a tank is shown as empty or full. */
const SONDREL_WARNING = 10

/** In ms: for so long readings count. */
const TWO_MIN_INCREMENT = 120_000
const ONE_MINUTE = 60_000

/** In centimetres: too little for an echo. */
const SHALLOW = 5
/** An echo that fills its bar, one that is good, and the least that will do. */
const signalMax = 70
const signalMaxColor = 35
const signalLow = 20
/** What a strength says instead of one. */
const NO_SIGNAL = 63

/** In millivolts. */
const thresholds = [35, 50, 75, 125, 220, 410, 775, 1500]
const modes = ['LR', 'SR', 'SENS. Check', 'Auto Thld', 'Sig Str']
const thresholdModes = ['Disabled', 'Ready to Start', 'Simple Thres.', 'Simple Sub Thr', 'Blocking']
const validities = ['Invalid', 'Valid', 'Initializing', 'Sensor Error'] as const

/** What it tells of itself, before the first message and once it has fallen silent. */
const unknownState = {
  /** In millivolts, for short and long ranges. */
  sRThreshold: 1500,
  lRThreshold: 1500,
  measurementMode: 'Unknown',
  autoThldMode: 'Unknown',
  validStatus: 'Sensor Error' as (typeof validities)[number],
  invSampleCount: 255,
}
/** The same for its echo. */
const unknownSignal = {
  numSigStrMeasures: 255,
  actualLastSigStr: 0,
  minAvgSigStr: 255,
  avgSigStr: 255,
  movingVarLastSigStr: 255,
}

type Readings = typeof unknownState & typeof unknownSignal

export interface Sondrel extends Readings {}

/** A tank with an ultrasonic sensor, or one sensor of a tank that has two. */
export class Sondrel extends Tank {
  readonly isKnown = true
  readonly color: string
  /** It has a place among the diagnostics. */
  readonly onTankDiagnostics: boolean
  /** The way to the diagnostics is open. What the tank "fresh" says counts. */
  readonly showDiagnostics: boolean
  /** Its two sensors, by their names among the tanks. */
  readonly sensors: string[]
  /** Up to 100; undefined until the first reading. */
  tankBarPercent: number | undefined
  /** In centimetres: what is in it, and what fits in. */
  currDepth = 0
  maxDepth = 0
  /** Its last message gave a fault for a level. */
  #hasFault = false
  readonly #levelTimer: Timer
  readonly #stateTimer: Timer
  readonly #signalTimer: Timer

  constructor(
    key: string,
    record: TankRecord,
    readonly bus: Pick<Bus, 'awaitSilence'>,
    timers: Timers,
  ) {
    super(key, record)
    Object.assign(this, unknownState, unknownSignal)
    this.type = 'sondrel'
    this.color = colorOf(key, this.ownColor).normal
    this.onTankDiagnostics = record.onTankDiagnostics !== false
    this.showDiagnostics = record.showDiagnostics !== false
    this.sensors = isRecord(record.dualSensors) ? Object.keys(record.dualSensors) : []
    // The worst that can be, until it is measured.
    const worst = key.startsWith('fresh') ? 0 : 100
    this.value = worst
    this.displayValue = worst
    this.customTankLevel = Number(record.customTankLevel ?? worst)
    this.#levelTimer = timers.create()
    this.#stateTimer = timers.create()
    this.#signalTimer = timers.create()
  }

  /** Reads its TANK_STATUS. */
  sondrelStatus(data: CanData): void {
    const [, level, resolution] = data
    this.currDepth = Math.trunc(u16(data, 3) / 10)
    this.maxDepth = Math.trunc(u16(data, 5) / 10)
    if (level !== SONDREL_INVALID_CODE && level !== SONDREL_ERROR_CODE) {
      this.value = Math.round((100 * level) / resolution)
      this.tankBarPercent = Math.min(this.value, 100)
      this.displayValue = this.value < SONDREL_WARNING ? 0 : this.value > 100 - SONDREL_WARNING ? 100 : this.value
    } else if (/^b2?c/.test(this.key)) {
      this.tankBarPercent = 0
      this.displayValue = 0
    }
    this.#hasFault = level === SONDREL_ERROR_CODE
    this.bus.awaitSilence(this.#levelTimer, TWO_MIN_INCREMENT, () => {
      this.currDepth = 0
      this.maxDepth = 0
    })
  }

  /** Reads its SONDREL_SENSOR_STATUS. */
  sondrelSensorDebug([, ranges, state, samples]: CanData): void {
    this.sRThreshold = thresholds[bits(ranges, 0, 3)]
    this.lRThreshold = thresholds[bits(ranges, 4, 3)]
    this.measurementMode = modes[bits(state, 0, 3)] ?? 'Unknown'
    this.autoThldMode = thresholdModes[bits(state, 3, 3)] ?? 'Unknown'
    this.validStatus = validities[bits(state, 6, 2)]
    this.invSampleCount = samples
    this.bus.awaitSilence(this.#stateTimer, TWO_MIN_INCREMENT, () => Object.assign(this, unknownState))
  }

  /** Reads its SONDREL_SIGNAL_STRENGTH, where strengths count in quarters. */
  sondrelSignalStrength([, , measures, last, least, average, variance]: CanData): void {
    this.numSigStrMeasures = measures
    this.actualLastSigStr = last >> 2
    this.minAvgSigStr = least >> 2
    this.avgSigStr = average >> 2
    this.movingVarLastSigStr = variance
    this.bus.awaitSilence(this.#signalTimer, ONE_MINUTE, () =>
      Object.assign(this, unknownSignal, { minAvgSigStr: NO_SIGNAL, avgSigStr: NO_SIGNAL }),
    )
  }

  /** What is shown is not what the sensor measures now. */
  get tankUnderline(): boolean {
    return this.#hasFault || !this.#levelTimer.running || this.validStatus !== 'Valid'
  }

  /** The strength of its echo means something. */
  get sigStrEnabled(): boolean {
    return this.currDepth >= SHALLOW && ![0, NO_SIGNAL].includes(this.actualLastSigStr)
  }

  get lastSigStr(): number {
    return this.sigStrEnabled ? this.actualLastSigStr : 0
  }

  /** The class of its bar. */
  get sigStrColor(): string {
    if (!this.sigStrEnabled) return 'grey'
    if (this.lastSigStr >= signalMaxColor) return 'good'
    return this.lastSigStr >= signalLow ? 'caution' : 'warning'
  }

  /** In percent. */
  get sigStrProgressBar(): number {
    return Math.trunc((100 * this.lastSigStr) / signalMax)
  }
}
