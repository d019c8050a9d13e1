import type { CommandList } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'

declare module '../../../common/circuit' {
  interface Circuit {
    ext?: unknown
    ret?: unknown
    stop?: unknown
    bedLift?: unknown
    dmBedRaisedStatus?: boolean
    delay?: number
    directions?: unknown
    /** The key of the text that explains its lock. */
    lockOutMessage?: unknown
    /** It is locked while the condition of its kind of machinery fails, or what makes it so. */
    lockOut?: boolean
    parkBrakeDependant?: boolean
    lockThreeButtonRet?: boolean
    /** What else must be on before its key shows. */
    lockStatus?: string
    /** The state that means locked. */
    lock?: unknown
    /** The interlock of the machines governs it, not that of the slides. */
    machineObj?: unknown
    /** The key that must not run together with it. */
    lockedBy?: string
    /** What unlocks it. */
    unlock?: unknown
    hideArrow?: boolean
    buttonText?: string
    /** In ms: how often the module repeats its frames, and those that it repeats and ends with. */
    bleInterval?: number
    intervalPress?: unknown
    intervalPressRelease?: unknown
    intervalHold?: string[]
    intervalHoldRelease?: string[]
    circuitDiagStatus?: boolean
  }
}

/*
 * Machinery that has a circuit for each of its buttons. The circuit of the first button stands for the whole, with the
 * refNames of all. Slides and awnings are in classes/.
 */

/** What a key sends, by how it is touched. */
export type TouchCommands = Partial<Record<'press' | 'pressRelease' | 'hold' | 'holdRelease', CommandList>>

/** Something that extends and retracts, such as a bunk or a lift gate. */
export interface Machine extends Circuit {
  /** The refName of the button that extends it. */
  ext?: string
  /** The refName of the button that retracts it. */
  ret?: string
  /** The refName of the button that stops it. */
  stop?: string
  /** Its place on the page of the machines. */
  priority?: number
  /** It moves only with the park brake set. */
  parkBrakeDependent?: boolean
  bedLift?: boolean | { isBedLift?: boolean; press?: CommandList; reset?: CommandList }
  /** The bed is up, so that the machine may retract. Only some machines depend on that. */
  dmBedRaisedStatus?: boolean
  /** 3 for a machine with a key to stop it. */
  buttonCount?: number
}

/** The machine that a circuit extends or retracts. */
export function machineOf(machines: Record<string, Machine>, refName: string): Machine | undefined {
  return Object.values(machines).find(({ ext, ret }) => ext === refName || ret === refName)
}

/** Whether a circuit stops machinery. */
export function isStop(machines: Record<string, Machine>, refName: string): boolean {
  return refName.endsWith('Stop') || Object.values(machines).some(({ stop }) => stop === refName)
}

export interface Lift extends Circuit {
  /** "Up", "Down", "Open" ... to the refName of the button. */
  directions: Record<string, string>
  /** Its place on the page of the lifts. */
  priority?: number
}

/** A bed lift, in editions of the panel that keep it apart from other lifts. */
export interface BedLift extends Circuit {
  /** The refName of the button that raises it. */
  up?: string
  /** The refName of the button that lowers it. */
  down?: string
  /** Its slide is open, so that it may come down. */
  dmBedSlideExtendStatus?: boolean
}

/** The bed lift that a circuit raises or lowers. */
export function bedLiftOf(lifts: Record<string, BedLift>, refName: string): BedLift | undefined {
  return Object.values(lifts).find(({ up, down }) => up === refName || down === refName)
}

/** A TV lift, in editions of the panel that keep it apart from other lifts. It has the commands of its buttons. */
export interface TvLift extends Circuit {
  up: TouchCommands
  down: TouchCommands
}

export interface SlideLock extends Circuit {
  /** The refName of the button that locks the slide. */
  lock?: string
  /** The refName of the button that unlocks the slide. */
  unlock?: string
}

export interface DoorLock extends Circuit {
  /**
   * "twoButton" sends `lock` and `unlock`, "twoDcCircuit" drives the circuits `lockRef` and `unlockRef`, and "momentary"
   * has one key with the commands of the door's own circuit.
   */
  operation?: 'twoButton' | 'twoDcCircuit' | 'momentary'
  lock?: CommandList
  unlock?: CommandList
  lockRef?: string
  unlockRef?: string
  /** Milliseconds between its commands. */
  delay: number
}
