import { bits } from '../../common/bytes'
import type { CanData, CommandList } from '../../common/can'

/** A key of a leveling system, with what it sends at each step of a touch. */
export interface LevelingButton {
  refName?: string
  displayName?: string
  icon?: string
  hide?: boolean
  state?: boolean
  press?: CommandList
  pressRelease?: CommandList
  hold?: CommandList
  holdRelease?: CommandList
}

/** Where jacks stand: one that is moved by these keys, or a pair of them. */
export interface JackPosition {
  displayName?: string
  retractJack?: LevelingButton
  extendJack?: LevelingButton
}

/** A jack or a side of the coach, as a dot in the picture of the coach. */
export interface GridPoint {
  state?: boolean
  hide?: boolean
  activeColor?: string
  inactiveColor?: string
  /** What lies under it, also where the point itself is hidden. */
  image?: string
}

/** What the system tells beside its jacks. */
export interface StatusIndicator extends GridPoint {
  refName: string
  abbreviation?: string
  displayName?: string
}

/** What a configuration says of a leveling system. */
export interface LevelingRecord {
  type?: string
  utilityButtons?: LevelingButton[]
  statusGrid?: GridPoint[][]
  additionalStatusBox?: StatusIndicator[]
  jackButtons?: JackPosition[]
}

/** The corners of the grid and the lower of their two bits in a jack status. */
const corners = [
  [0, 0, 6],
  [0, 2, 2],
  [2, 2, 4],
  [2, 0, 0],
]

/** Jacks that lift and level a parked coach. The commands are all in the configuration. */
export abstract class LevelingSystem {
  readonly utilityButtons: LevelingButton[]
  readonly statusGrid: GridPoint[][]

  constructor(
    { utilityButtons = [], statusGrid = [] }: LevelingRecord,
    /** What the owner is told before he gets to the keys. */
    readonly warningText: string,
  ) {
    this.utilityButtons = utilityButtons
    this.statusGrid = statusGrid
  }

  LEVELING_JACK_STATUS([, jacks]: CanData): void {
    for (const [row, column, first] of corners) this.setStatusGridState(row, column, bits(jacks, first, 2) === 1)
  }

  /** One that the configuration leaves out is nowhere to be seen. */
  protected setUtilityButtonsState(refName: string, state: boolean): void {
    const button = this.utilityButtons.find(button => button.refName === refName)
    if (button) button.state = state
  }

  protected setStatusGridState(row: number, column: number, state: boolean): void {
    const point = this.statusGrid[row]?.[column]
    if (point) point.state = state
  }
}
