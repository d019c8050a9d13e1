import type { Timer, Timers } from './timers'

/** In ms after the last touch: by then a device has reported every change. */
const ANSWER_TIME = 3000

interface Touch {
  answer: Timer
  /** The device has reported what was chosen. */
  isAnswered: boolean
  reported?: unknown
}

/**
 * Fields that a touch sets and a device reports.
 *
 * A touch shows at once. What is reported in the next seconds may be older, so it waits; then the field keeps what was
 * chosen if the device has reported that at all, and otherwise takes the latest.
 */
export class Touches {
  readonly #touched = new WeakMap<object, Map<unknown, Touch>>()

  constructor(readonly timers: Timers) {}

  /** Shows what the owner has chosen. */
  choose<Of extends object, Field extends keyof Of>(record: Of, field: Field, value: Of[Field]): void {
    const touches = this.#touched.get(record) ?? new Map<unknown, Touch>()
    touches.get(field)?.answer.stop()
    const touch: Touch = { isAnswered: false, answer: this.timers.create() }
    touch.answer.after(ANSWER_TIME, () => {
      if ('reported' in touch) record[field] = touch.reported as Of[Field]
    })
    this.#touched.set(record, touches.set(field, touch))
    record[field] = value
  }

  /** Shows what a device reports. */
  report<Of extends object, Field extends keyof Of>(record: Of, field: Field, value: Of[Field]): void {
    const touch = this.#touched.get(record)?.get(field)
    if (!touch?.answer.running) {
      record[field] = value
      return
    }
    const isAnswer = value === record[field]
    if (isAnswer || !touch.isAnswered) touch.reported = value
    touch.isAnswered ||= isAnswer
  }
}
