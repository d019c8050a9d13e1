import type { Condition } from '../../common/circuit'
import { fieldOf } from '../../common/records'

/** What a configuration may say of a tank, and what holds where it says nothing. */
const usual = {
  title: '',
  /** The coach has it. */
  present: false,
  /** While it holds, the tank is not shown. */
  disable: false as Condition,
  /** How its level is measured: "pads", "seelevel", "sondrel", "lpg" or "fuel". */
  type: '',

  // How its level is told. What the tank "fresh" has of these two counts for every tank.
  showInPercent: false,
  showInThirds: false,
  /** Has all gas tanks tell only that they are full or low, each in its own words. What the tank "lpg" has counts. */
  hideText: false,
  fullText: 'Full',
  hideFullText: false,
  lowText: 'Low',
  hideLowText: false,

  // What is drawn on its bar
  displayLow: false,
  displayFull: false,
  displayFullThreshold: 100,
  displayFullColor: 'red',
  hasMarks: false,
  hasFuelLines: false,
}

type Settings = typeof usual

/** What the configuration has of a tank. */
export interface TankRecord extends Partial<Settings> {
  homeDisplay?: boolean
  [setting: string]: unknown
}

export interface Tank extends Settings {}

/** A tank as the pages show it, however its level is measured. */
export abstract class Tank {
  /** It is among the upright tanks of the home screen. */
  readonly homeDisplay: boolean
  /** In percent: what was measured, and what is shown. */
  value = 0
  displayValue = 0
  /** The level that it has until its sensor tells one, or where that cannot tell any. */
  customTankLevel: number | undefined
  /** The class that colours its bar, and the colour that the configuration gives it for "ownColor". */
  abstract color: string
  readonly ownColor: string | undefined
  /** Its level is known. */
  abstract readonly isKnown: boolean
  /** Below and above these it counts as empty and full; above the last one gas has to be disconnected. */
  readonly lowLevel: number | undefined
  readonly fullLevel: number | undefined
  readonly discLevel: number | undefined

  /** `key` is its name in the configuration: "fresh", "g2", "lpg". */
  constructor(
    readonly key: string,
    record: TankRecord,
  ) {
    Object.assign(this, settingsOf(record, usual))
    this.type = String(this.type).toLowerCase()
    this.homeDisplay = record.homeDisplay ?? true
    // "62, 119, 217", or as a style sheet has it
    if (record.color) this.ownColor = /^\d/.test(String(record.color)) ? `rgb(${record.color})` : String(record.color)
    const [low, full, disc] = key.includes('lpg') ? [25, 73, 79] : []
    this.lowLevel = numberIn(record, 'lowLevel') ?? low
    this.fullLevel = numberIn(record, 'fullLevel') ?? full
    this.discLevel = numberIn(record, 'discLevel') ?? disc
  }

  /** Shows its custom level, if it has one. */
  useCustomLevel(): void {
    if (this.customTankLevel === undefined) return
    this.value = this.customTankLevel
    this.displayValue = this.customTankLevel
  }
}

/** Those of the usual settings, as a record has them. 0, false and an empty text say nothing there. */
export function settingsOf<Usual extends object>(record: TankRecord, usual: Usual): Usual {
  const settings = Object.entries(usual).map(([name, value]) => [name, fieldOf(record, name) || value])
  return Object.fromEntries(settings)
}

/** The number that a record has under a name. */
export function numberIn(record: TankRecord, name: string): number | undefined {
  return Number(fieldOf(record, name)) || undefined
}
