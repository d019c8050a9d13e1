/** Whether something is due that is done once in so many ms. A last time that lies in the future was told by a wrong clock. */
export function isDue(lastTime: number, interval: number): boolean {
  const age = Date.now() - lastTime
  return age < 0 || age > interval
}

/**
 * A moment from which time is counted.
 *
 * A phone may sleep, while which `performance.now()` may stand still, and the clock of a wall panel is set when it finds a network.
 */
export class Moment {
  readonly #steady = performance.now()
  readonly #timeOfDay = Date.now()

  /** What has passed since, in ms: whoever sets the clock changes nothing, but sleep may not count. */
  get elapsed(): number {
    return performance.now() - this.#steady
  }

  /** What may have passed, in ms, by the clock that says more: where the two part, nobody knows. */
  get atMost(): number {
    return Math.max(this.elapsed, Math.abs(Date.now() - this.#timeOfDay))
  }

  /** Whether so many ms may have passed. */
  isOver(ms: number): boolean {
    return this.atMost >= ms
  }
}
