/** One timer with at most one pending wait: a new wait takes the place of the one before. */
export class Timer {
  #stop: (() => void) | undefined
  readonly #pending: Set<Timer>

  /** `ended` is called after every run of an action. While the timer waits, it is among `pending`. */
  constructor(
    readonly ended: () => void,
    pending = new Set<Timer>(),
  ) {
    this.#pending = pending
  }

  get running(): boolean {
    return this.#stop !== undefined
  }

  /** Runs `action` once, `ms` from now. */
  after(ms: number, action: () => void): this {
    this.stop()
    const id = setTimeout(() => {
      this.stop()
      this.#run(action)
    }, ms)
    return this.#wait(() => clearTimeout(id))
  }

  /** Runs `action` every `ms`, until stopped. */
  every(ms: number, action: () => void): this {
    this.stop()
    const id = setInterval(() => this.#run(action), ms)
    return this.#wait(() => clearInterval(id))
  }

  stop(): void {
    this.#stop?.()
    this.#stop = undefined
    this.#pending.delete(this)
  }

  #wait(stop: () => void): this {
    this.#stop = stop
    this.#pending.add(this)
    return this
  }

  #run(action: () => void): void {
    try {
      action()
    } catch (error) {
      console.error(error)
    }
    this.ended()
  }
}

/** All waiting in the panel goes through here, so that the screen shows what a timer changed. */
export class Timers {
  readonly #pending = new Set<Timer>()

  constructor(readonly services: { RootState: { apply(): void } }) {}

  /** A timer to keep: `retry = timers.create()`, then `retry.after(1000, ...)` as often as needed. */
  create(): Timer {
    return new Timer(() => this.services.RootState.apply(), this.#pending)
  }

  after(ms: number, action: () => void): Timer {
    return this.create().after(ms, action)
  }

  every(ms: number, action: () => void): Timer {
    return this.create().every(ms, action)
  }

  /** Ends all waiting. */
  stop(): void {
    for (const timer of this.#pending) timer.stop()
  }

  /**
   * Gives a server so long for its answer: `within(5000, signal => platform.fetch(address, { signal }))`.
   *
   * The page then shows what has come of it.
   */
  async within<T>(ms: number, ask: (signal: AbortSignal) => Promise<T>): Promise<T> {
    const request = new AbortController()
    const timeOut = this.after(ms, () => request.abort())
    try {
      return await ask(request.signal)
    } finally {
      timeOut.stop()
      this.services.RootState.apply()
    }
  }
}
