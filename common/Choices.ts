import type { Timer, Timers } from './timers'

/** In ms after the last choice: by then a device has reported every change. */
const ANSWER_TIME = 3000

interface Choice {
  /** In ms of `performance.now()`. */
  at: number
  chosen: Record<string, unknown>
  /** The reports since then. A device may not tell again what it has told once. */
  reported: object[]
  answer: Timer
}

interface Used {
  coachTimers: Timers
  gestures?: { isTouched: boolean }
  /** `reading` is the message that is being read; when that is read again, it may have come long ago. */
  socketCanSvc?: { reading?: { at?: number }; isReadingAgain?: boolean }
}

/**
 * What an owner chooses and a device reports: modes, levels, settings.
 *
 * A touch shows at once. A report that says otherwise in the next seconds may be older, so it waits; then the latest counts.
 * What is reported together stays together.
 */
export class Choices {
  readonly #last = new WeakMap<object, Choice>()

  readonly #services: Used

  constructor(services: Used) {
    this.#services = services
  }

  /** Shows what the owner has chosen: `choices.choose(fan, { timer: 10 })`. */
  choose<Of extends object>(record: Of, fields: Partial<Of>): void {
    this.#choose(record, fields, () => false)
  }

  /** Shows where a finger has slid to: `choices.slide(fan, { speed: 40 })`. That is the finger's until it has left. */
  slide<Of extends object>(record: Of, fields: Partial<Of>): void {
    this.#choose(record, fields, () => this.#services.gestures?.isTouched === true)
  }

  /** Shows what a device reports: `choices.report(fan, { timer: data[2] })`. */
  report<Of extends object>(record: Of, fields: Partial<Of>): void {
    if (this.isOutdated(record)) return
    const { chosen, reported } = this.#awaited(record) ?? {}
    reported?.push(fields)
    const isOlder = chosen && Object.entries(fields).some(([name, value]) => name in chosen && chosen[name] !== value)
    if (!isOlder) Object.assign(record, fields)
  }

  /** What the owner has chosen in the last seconds, for a page that otherwise goes by what something else reports. */
  chosen<Of extends object>(record: Of): Partial<Of> {
    return (this.#awaited(record)?.chosen ?? {}) as Partial<Of>
  }

  /** Whether the owner has chosen something for it since the message came that is being read. */
  isOutdated(record: object): boolean {
    const { reading, isReadingAgain = false } = this.#services.socketCanSvc ?? {}
    return isReadingAgain && Number(reading?.at) <= Number(this.#last.get(record)?.at)
  }

  #choose(record: object, fields: object, isHeld: () => boolean): void {
    const { chosen, reported, answer } = this.#awaited(record) ?? { chosen: {}, reported: [] }
    answer?.stop()
    const choice = {
      at: performance.now(),
      chosen: { ...chosen, ...fields },
      // What was told of the same before this choice is older.
      reported: reported.filter(report => !Object.keys(fields).some(name => name in report)),
      answer: this.#services.coachTimers.create(),
    }
    const settle = () => {
      if (isHeld()) choice.answer.after(ANSWER_TIME, settle)
      else Object.assign(record, ...choice.reported)
    }
    choice.answer.after(ANSWER_TIME, settle)
    this.#last.set(record, choice)
    Object.assign(record, fields)
  }

  #awaited(record: object): Choice | undefined {
    const choice = this.#last.get(record)
    return choice?.answer.running ? choice : undefined
  }
}
