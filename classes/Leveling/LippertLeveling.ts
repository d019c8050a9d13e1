import type { CanData } from '../../common/can'
import { OPERATORS_MANUAL } from './HwhLeveling'
import { type GridPoint, type JackPosition, type LevelingRecord, LevelingSystem } from './LevelingSystem'

/** A point of its grid, which shows how a jack was moved from level. */
export interface LippertPoint extends GridPoint {
  /** Its role: "front", "frontLeft" ... */
  displayName?: string
  red?: string
  green?: string
  blue?: string
}

export interface LippertRecord extends LevelingRecord {
  statusGrid?: LippertPoint[][]
  jackButtonsHC?: JackPosition[]
  jackButtonsHS?: JackPosition[]
  jackButtonsEC?: JackPosition[]
  jackButtonsES?: JackPosition[]
}

const HITCH_HEIGHT = 10

/** What byte 0 of a control status says. Each lights its button, and the one that aborts, or none. */
const processes: Record<number, { text: string; button?: string }> = {
  0: { text: '' },
  3: { text: 'Retract All Jacks in Progress', button: 'allRetract' },
  8: { text: 'Auto Leveling in Progress', button: 'autoLevel' },
  [HITCH_HEIGHT]: { text: 'Hitch Height Process is Running', button: 'cancel' },
  11: { text: '' },
  72: { text: "Jacks are Moving via Lippert's™ Touchpad", button: 'cancel' },
  76: { text: "Jacks are Moving via Lippert's™ Touchpad", button: 'cancel' },
}
const byTouchpad = [72, 76]

const FAULT = 'Fault has Occured'
const [NO_FAULT, FAULT_REPORT, NO_CODE] = [5, 15, 255]

/** The faults by the kind of the report and their code. */
const faults: Record<number, Record<number, string>> = {
  64: {
    109: 'Zero Not Configured',
    1: 'Rear Remote Sensor Failure',
    205: 'Jacks not configured',
  },
  68: {
    160: 'High battery Voltage fault',
    161: 'Low battery Voltage fault',
    162: 'Operating Voltage Dropout',
    191: 'Leveling System Error',
    201: 'Sensor Failure',
    233: 'Front Remote Sensor Failure',
    2: 'Jack out of stroke - Left Front',
    34: 'Jack out of stroke - Left Middle',
    66: 'Jack out of stroke - Left Rear',
    98: 'Jack out of stroke - Right Front',
    130: 'Jack out of stroke - Right Middle',
    194: 'Jack out of stroke - Tongue',
  },
}

/** The jacks whose touches are counted, by the position of their keys. */
const counted = ['front', 'left', 'right', 'rear'] as const
/** Hydraulic jacks on the sides have none at the rear, whatever the configuration lists. */
const HYDRAULIC_SIDES = 3
/** Whose count a point of the grid shows, by its role. */
const countOf: Record<string, (typeof counted)[number]> = {
  front: 'front',
  frontLeft: 'front',
  left: 'left',
  bottomLeft: 'left',
  right: 'right',
  frontRight: 'right',
  rear: 'rear',
  bottomRight: 'rear',
}

/** A leveling system that is also worked from a touchpad of its own, and tells its faults. */
export class LippertLeveling extends LevelingSystem {
  declare readonly statusGrid: LippertPoint[][]
  /** What it does now. */
  processStatus = ''
  /** The faults by their codes. */
  readonly errorDict = new Map<number, string>()
  /** The owner is to look at the rear jacks once the hitch has its height. */
  warnsOfHitch = false
  /** The jacks are being moved from the touchpad. */
  accessOpen = false
  jackType: 'HYDRAULIC' | 'ELECTRIC' = 'HYDRAULIC'
  jackAngle: 'Sides' | 'Corners' = 'Sides'
  /** How often each jack was moved out, less how often in. It began level, at 1. Nothing measures it. */
  readonly counters = { front: 1, left: 1, right: 1, rear: 1 }
  #hitchIsKnown = false

  constructor(readonly record: LippertRecord) {
    super(record, OPERATORS_MANUAL)
  }

  /** The jacks of the arrangement on view. */
  get jackButtons(): JackPosition[] {
    const { jackButtonsEC, jackButtonsES, jackButtonsHC, jackButtonsHS } = this.record
    const hasCorners = this.jackAngle === 'Corners'
    const isElectric = this.jackType === 'ELECTRIC'
    if (isElectric) return (hasCorners ? jackButtonsEC : jackButtonsES) ?? []
    return (hasCorners ? jackButtonsHC : jackButtonsHS?.slice(0, HYDRAULIC_SIDES)) ?? []
  }

  LEVELING_CONTROL_STATUS([code]: CanData): void {
    const process = processes[code]
    if (!process) return
    this.processStatus = process.text
    this.showProcess(process.button)
    if (byTouchpad.includes(code)) this.accessOpen = true
    if (code === HITCH_HEIGHT && !this.#hitchIsKnown) this.warnsOfHitch = true
    if (code === HITCH_HEIGHT) this.#hitchIsKnown = true
    if (code === 0) {
      this.#hitchIsKnown = false
      this.accessOpen = false
    }
  }

  LIPPERT_LEVELING_SENSOR_STATUS([kind, , , , code, , , report]: CanData): void {
    if (report !== FAULT_REPORT) return
    const fault = faults[kind]?.[code]
    if (kind === NO_FAULT && code === NO_CODE) {
      this.processStatus = ''
      this.errorDict.clear()
    } else if (fault) {
      this.processStatus = FAULT
      this.errorDict.set(code, fault)
    }
  }

  /** Lights the key of what is under way, if anything is, and shows the one that aborts it. */
  showProcess(button?: string): void {
    for (const refName of ['autoLevel', 'allRetract']) this.setUtilityButtonsState(refName, false)
    if (button) this.setUtilityButtonsState(button, true)
    const cancel = this.utilityButtons.find(({ refName }) => refName === 'cancel')
    if (cancel) cancel.hide = !button
  }

  setFaultClear(): void {
    this.errorDict.clear()
    if (this.processStatus === FAULT) this.processStatus = ''
  }

  setJackType(): void {
    this.jackType = this.jackType === 'HYDRAULIC' ? 'ELECTRIC' : 'HYDRAULIC'
  }

  setJackAngle(): void {
    this.jackAngle = this.jackAngle === 'Sides' ? 'Corners' : 'Sides'
  }

  /** Counts a touch on the keys of a position, as far as the touchpad lets them move anything. */
  countTouch(position: number, way: 1 | -1): void {
    const jack = counted[position]
    if (this.accessOpen && jack) this.counters[jack] += way
  }

  /** The colour of a point: the jack is further in than level, level, or further out. */
  colorOf({ blue, displayName = '', green, red }: LippertPoint): string | undefined {
    const jack = countOf[displayName]
    const count = jack ? this.counters[jack] : 1
    return count <= 0 ? red : count >= 2 ? blue : green
  }
}
