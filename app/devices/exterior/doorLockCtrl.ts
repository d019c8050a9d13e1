import type { Purpose } from '../../../common/can'
import { actionOf, type Circuit } from '../../../common/circuit'
import { type CircuitEvent, circuitTouch, type Touches, touch } from '../../core/gestures'
import { Service } from '../../core/Service'
import type { DoorLock } from './Machinery'

/** The locks of the doors. */
export class DoorLockCtrl extends Service {
  /** When the last command of each door has left, by `performance.now()`. */
  readonly #busyUntil = new Map<string, number>()

  override forgetCoach(): void {
    this.#busyUntil.clear()
  }

  /** What a key sends that locks or unlocks a door in one go. */
  switchTouch(door: DoorLock, way: 'lock' | 'unlock'): Touches {
    return touch(() => this.canDelay(door, door[way]))
  }

  /** What a key sends that drives a circuit of a door at every step. */
  circuitTouch(door: DoorLock, circuit: Circuit | undefined): Touches {
    const drive = (event: CircuitEvent) => {
      // A list that is under way already does what a held key asks for.
      if (event === 'hold' && this.#waitFor(door) > 0) return
      this.services.dgnSvc.begun.step(circuit, event, purpose => {
        this.canDelay(door, actionOf(circuit, event), purpose)
      })
    }
    return circuitTouch(circuit, drive)
  }

  /**
   * Sends a list in the rhythm that the door keeps up with. It begins when the one before has ended, so that a door which is
   * locked and at once unlocked ends unlocked.
   */
  canDelay(door: DoorLock, commands: unknown, purpose?: Purpose): void {
    if (!Array.isArray(commands)) return
    const wait = this.#waitFor(door)
    this.#busyUntil.set(door.refName, performance.now() + wait + door.delay * commands.length)
    this.services.dgnSvc.canDelay(commands, door.delay, wait, purpose)
  }

  doorLockConfigCan(refName: string, event: CircuitEvent): void {
    this.services.dgnSvc.configCan(refName, event)
  }

  /** Whether a door is locked, where anything tells. */
  doorLockStatus({ refName }: DoorLock): boolean | undefined {
    const state = this.services.RootState.circuits[`${refName}Status`]?.state
    return typeof state === 'boolean' ? state : undefined
  }

  #waitFor({ refName }: DoorLock): number {
    return Math.max(0, (this.#busyUntil.get(refName) ?? 0) - performance.now())
  }
}
