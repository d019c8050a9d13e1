import type { Timer, Timers } from './timers'

/** In ms after the last choice: by then a device has reported every change. */
const ANSWER_TIME = 3000

interface Choice {
  chosen: Record<string, unknown>
  /** What was reported since then. A device may not tell again what it has told once. */
  reported: object
  answer: Timer
}

/**
 * What an owner chooses and a device reports: modes, levels, settings.
 *
 * A touch shows at once. A report that says otherwise in the next seconds may be older, so it waits; then the latest counts.
 * What is reported together stays together.
 */
export class Choices {
  readonly #timers: Timers
  readonly #last = new WeakMap<object, Choice>()

  constructor({ coachTimers }: { coachTimers: Timers }) {
    this.#timers = coachTimers
  }

  /** Shows what the owner has chosen: `choices.choose(fan, { timer: 10 })`. */
  choose<Of extends object>(record: Of, fields: Partial<Of>): void {
    const { chosen, reported, answer } = this.#awaited(record) ?? { chosen: {}, reported: {} }
    answer?.stop()
    this.#last.set(record, {
      chosen: { ...chosen, ...fields },
      reported,
      answer: this.#timers.after(ANSWER_TIME, () => Object.assign(record, reported)),
    })
    Object.assign(record, fields)
  }

  /** Shows what a device reports: `choices.report(fan, { timer: data[2] })`. */
  report<Of extends object>(record: Of, fields: Partial<Of>): void {
    const { chosen, reported } = this.#awaited(record) ?? {}
    if (reported) Object.assign(reported, fields)
    const isOlder = chosen && Object.entries(fields).some(([name, value]) => name in chosen && chosen[name] !== value)
    if (!isOlder) Object.assign(record, fields)
  }

  #awaited(record: object): Choice | undefined {
    const choice = this.#last.get(record)
    return choice?.answer.running ? choice : undefined
  }
}
