import type { Timer, Timers } from '../../common/timers'

/** One step in a link's life, such as a scan. It is never started twice: a call while it runs gets the same promise. */
export class PromiseHelper<Owner extends { readonly timers: Timers }, Result = void> {
  /** These two end the step, and do nothing once it has ended. */
  resolve: (result: Result) => void = () => {}
  reject: (error: unknown) => void = () => {}
  #pending: Promise<Result> | undefined
  #timer: Timer | undefined

  constructor(readonly owner: Owner) {}

  /** `start` is called on the owner. It makes the step's promise, and gives `keep` the two functions that settle it. */
  newOrPendingPromise(start: (this: Owner) => Promise<Result>): Promise<Result> {
    this.#pending ??= start.call(this.owner).finally(() => {
      this.clearTimeout()
      this.#pending = undefined
    })
    return this.#pending
  }

  keep(resolve: (result: Result) => void, reject: (error: unknown) => void): void {
    this.resolve = resolve
    this.reject = reject
  }

  setTimeout(ms: number): void {
    this.#timer = this.owner.timers.after(ms, () => this.reject('Timeout'))
  }

  clearTimeout(): void {
    this.#timer?.stop()
  }
}
