import type { CommandList } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'

declare module '../../../common/circuit' {
  interface Circuit {
    fanUpPress?: unknown
    fanDownPress?: unknown
    fanExhaust?: unknown
    fanIntake?: unknown
    power?: unknown
    timer?: number
    /** What sets the timer. */
    canMessage?: string | string[]
    upName?: string
    downName?: string
    powerControls?: object
    /** An option tells its state, not its status. */
    optControlled?: unknown
    /** The code in the status that means it is on. */
    onStatus?: unknown
    maxxFan?: unknown
  }
}

export type FanMode = 'manual' | 'auto'
/** Where the air goes. */
export type FanDirection = 'Exhaust' | 'Intake'
/** The ways of a lid. */
export type LidWay = 'Up' | 'Down'

/** What a fan's rain sensor tells. An override keeps the lid open in the rain. */
export interface Rain {
  rainInactive: boolean
  rainActive: boolean
  rainOverride: boolean
  rainText: string
}

/**
 * A vent fan is a circuit of type "fan".
 *
 * The parts of "galleyFan" are circuits beside it: "galleyFanUp" and "galleyFanDown" are on while the lid is there, the same
 * with "Low", "Mid", "High", "Intake" and "Exhaust". "galleyFanTimer" is a variable that stops the fan by itself.
 */
export interface VentFan extends Circuit, Partial<Rain> {
  /** Its place among the others. */
  priority?: number
  /** The speeds that have a key, or the speeds in percent that it steps through. */
  high?: boolean
  mid?: boolean
  low?: boolean
  variableSpeeds?: number[]
  /** In percent, as reported last. */
  fanSpeed?: number
  showFanSpeedInPercent?: boolean
  /** Something else than its status tells whether it runs. */
  ignoreVentFanPowerState?: boolean
  changeDirectionWhileOff?: boolean
  /** Minutes until it stops by itself. */
  timer?: number
  fanModes?: {
    currentMode: FanMode
    manual: { name?: string; message?: CommandList }
    auto: {
      name?: string
      message?: CommandList
      /** It cannot run by itself now; `disableText` says why. */
      disabled?: boolean
      disableText?: string
      disableCondition?: string
      /** The sensor that it goes by. */
      thermostatCircuit?: number
    }
  }
  /** What else happens: switching it on opens the lid and the other way round, switching it off closes it ... */
  powerControls?: { onUp?: boolean; offDown?: boolean; downOff?: boolean; upOn?: boolean }
  /** The names on the keys of the lid. */
  upName?: string
  downName?: string
  attribute?: {
    hasTimer?: boolean
    hasIntakeAndExaust?: boolean
    /** How many speeds have a key; true for a fan that steps through its speeds. */
    hasSpeedSelection?: number | boolean
    hasLid?: boolean
    hasToggleablePower?: boolean
    isValidFan?: boolean
    hasFanModes?: boolean
  }
}
