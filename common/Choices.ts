import type { Timer, Timers } from './timers'

/** In ms after the last choice: by then a device has reported every change. */
const ANSWER_TIME = 3000

interface Choice {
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
export class Choices {
  readonly #chosen = new WeakMap<object, Map<unknown, Choice>>()

  constructor(readonly timers: Timers) {}

  /** Shows what the owner has chosen. */
  choose<Of extends object, Field extends keyof Of>(record: Of, field: Field, value: Of[Field]): void {
    const choices = this.#chosen.get(record) ?? new Map<unknown, Choice>()
    choices.get(field)?.answer.stop()
    const choice: Choice = { isAnswered: false, answer: this.timers.create() }
    choice.answer.after(ANSWER_TIME, () => {
      if ('reported' in choice) record[field] = choice.reported as Of[Field]
    })
    this.#chosen.set(record, choices.set(field, choice))
    record[field] = value
  }

  /** Shows what a device reports. */
  report<Of extends object, Field extends keyof Of>(record: Of, field: Field, value: Of[Field]): void {
    const choice = this.#chosen.get(record)?.get(field)
    if (!choice?.answer.running) {
      record[field] = value
      return
    }
    const isAnswer = value === record[field]
    if (isAnswer || !choice.isAnswered) choice.reported = value
    choice.isAnswered ||= isAnswer
  }
}
