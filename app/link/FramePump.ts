import type { CanTxFrame } from '../../common/can'
import type { Timers } from '../../common/timers'

/** In ms: how long the first frame waits for others that belong to it. */
const COLLECTING = 50

/** Lets frames out one after the other, at a pace that the module keeps up with. */
export class FramePump {
  #waiting: { frame: CanTxFrame; sent: () => void; dropped: (reason: string) => void }[] = []
  readonly #timer

  constructor(
    timers: Timers,
    /** In ms, between two frames. */
    readonly pause: number,
    readonly send: (frame: CanTxFrame) => void,
    /** Whether others have to leave first. */
    readonly isHeld = () => false,
  ) {
    this.#timer = timers.create()
  }

  /** How many frames wait. */
  get length(): number {
    return this.#waiting.length
  }

  /** Fulfilled when the frame has left. */
  add(frame: CanTxFrame): Promise<void> {
    if (!this.#timer.running) this.#timer.after(COLLECTING, () => this.#sendNext())
    return new Promise((sent, dropped) => {
      this.#waiting.push({ frame, sent, dropped })
    })
  }

  /** Lets out at once what waits, in its order. */
  flush(): void {
    this.#timer.stop()
    for (const { frame, sent } of this.#waiting.splice(0)) {
      this.send(frame)
      sent()
    }
  }

  drop(reason: string): void {
    this.#timer.stop()
    for (const { dropped } of this.#waiting.splice(0)) dropped(reason)
  }

  #sendNext(): void {
    const [next] = this.#waiting
    if (!next) return
    if (this.isHeld()) {
      this.#timer.after(this.pause, () => this.#sendNext())
      return
    }
    this.send(next.frame)
    this.#waiting.shift()
    next.sent()
    if (this.#waiting.length) this.#timer.after(this.pause, () => this.#sendNext())
  }
}
