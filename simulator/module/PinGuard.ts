import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Session } from './Session'

const { MESSAGE_ASCII_TYPE_AUTH_FAIL: FAIL, MESSAGE_ASCII_TYPE_AUTH_DENY: DENY } = BleConstants

/** So many wrong PINs in a row lock everybody out for so many seconds. */
const ATTEMPTS = 3
const LOCK_OUT = 300

/** Knows the PIN, and keeps those out who try others. */
export class PinGuard {
  /** How many attempts are refused, whatever their PIN. */
  refused = 0
  #wrong = 0
  #lockedUntil = 0

  constructor(
    public pin: string,
    /** In ms. */
    readonly now: () => number,
    readonly judged: (session: Session, isRight: boolean) => void,
  ) {}

  /** Why a phone may not even try, with the time that it has to wait. */
  refusal(): string | undefined {
    if (this.#secondsLeft) return `${DENY}${this.#timeLeft()}`
    if (this.refused === 0) return undefined
    this.refused--
    return `${FAIL}${this.#timeLeft()}`
  }

  right(session: Session): void {
    this.#wrong = 0
    this.judged(session, true)
  }

  /** Answers with the time until the next attempt. */
  wrong(session: Session): string {
    this.#wrong++
    if (this.#wrong >= ATTEMPTS) {
      this.#wrong = 0
      this.#lockedUntil = this.now() + LOCK_OUT * 1000
    }
    this.judged(session, false)
    return this.#timeLeft()
  }

  get #secondsLeft(): number {
    return Math.max(0, Math.ceil((this.#lockedUntil - this.now()) / 1000))
  }

  /** "04:59" */
  #timeLeft(): string {
    const seconds = this.#secondsLeft
    return [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':')
  }
}
