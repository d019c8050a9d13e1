import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Tell } from '../Tell'
import type { AuthenticationLog } from './AuthenticationLog'

const { MESSAGE_ASCII_TYPE_AUTH_FAIL: FAIL, MESSAGE_ASCII_TYPE_AUTH_DENY: DENY } = BleConstants

/** So many wrong PINs in a row lock everybody out for so many seconds. */
const ATTEMPTS = 3
const LOCK_OUT = 300

/** Knows the PIN, and keeps those out who try others. */
export class PinGuard {
  /** How many attempts are refused, whatever their PIN. */
  refused = 0
  #wrong = 0
  /** In ms. */
  #lockedUntil = 0

  constructor(
    public pin: string,
    readonly now: () => number,
    readonly log: AuthenticationLog,
    readonly tell: Tell,
  ) {}

  /** What is said to a phone that may not even try. */
  refusal(): string | undefined {
    if (!this.#secondsLeft && !this.refused) return undefined
    const word = this.#secondsLeft ? DENY : FAIL
    if (!this.#secondsLeft) this.refused--
    this.tell(`a phone is refused, time left ${this.#timeLeft}`)
    return word + this.#timeLeft
  }

  right(): void {
    this.#wrong = 0
    this.tell('a phone is connected')
  }

  /** Answers with what is said to the phone. */
  wrong(phone: number): string {
    this.#wrong++
    if (this.#wrong >= ATTEMPTS) {
      this.#wrong = 0
      this.#lockedUntil = this.now() + LOCK_OUT * 1000
    }
    this.log.add(phone)
    this.tell('a phone gave a wrong PIN')
    return FAIL + this.#timeLeft
  }

  get #secondsLeft(): number {
    return Math.max(0, Math.ceil((this.#lockedUntil - this.now()) / 1000))
  }

  /** Until the next attempt: "04:59" */
  get #timeLeft(): string {
    const seconds = this.#secondsLeft
    return [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':')
  }
}
