import type { Timer, Timers } from '../../../common/timers'

/** In ms after the last touch: by then a device has reported it. */
const ANSWER_TIME = 3000

interface Touch {
  fields: Record<string, unknown>
  /** What was reported since the first of several quick touches. */
  reported: Record<string, unknown>
  answer: Timer
}

/**
 * Records that a device reports and several keys change, as the modes of a zone. A field with keys of its own has `Choices`.
 *
 * A touch shows at once. A report that says otherwise may be older, so it waits; then the record takes the latest of all.
 */
export class Touches {
  readonly #last = new WeakMap<object, Touch>()

  constructor(readonly timers: Timers) {}

  /** Shows what the owner has touched. */
  show<Of extends object>(record: Of, fields: Partial<Of>): void {
    const before = this.#last.get(record)
    // A device may not tell again what it has told already.
    const reported = before?.answer.running ? before.reported : {}
    before?.answer.stop()
    const answer = this.timers.after(ANSWER_TIME, () => Object.assign(record, reported))
    this.#last.set(record, { fields, reported, answer })
    Object.assign(record, fields)
  }

  /** Shows what a device reports. */
  report<Of extends object>(record: Of, told: Partial<Of>): void {
    const touch = this.#last.get(record)
    const fields = touch?.answer.running ? touch.fields : {}
    const isOlder = Object.entries(told).some(([name, value]) => name in fields && fields[name] !== value)
    if (touch) Object.assign(touch.reported, told)
    Object.assign(record, isOlder ? fields : told)
  }
}
