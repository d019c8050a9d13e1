import type { DgnSvc } from './dgnSvc'

/** Errors that would fill the log, since each redraw or frame meets them again. */
export const repeatedErrors = {
  /** Logs the first occurrence of a message, then one after every `count` silent ones. */
  throwError(this: DgnSvc, message: string, count = 100): void {
    const silent = this.errorMessageObj.get(message)
    if (silent === undefined) {
      console.error(`${message} (All errors with this message will be delayed ${count})`)
    } else if (silent < 1) {
      console.error(`${message} (Delayed ${count})`)
    } else {
      this.errorMessageObj.set(message, silent - 1)
      return
    }
    this.errorMessageObj.set(message, count)
  },
}
