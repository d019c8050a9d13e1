import { Service } from '../core/Service'

/** In ms, between two values: more of them would hold up a slow link. */
const PACE = 100

/** Sends the values to which fingers move sliders, no faster than the link takes them. */
export class Sliders extends Service {
  /** What sends the value to which a slider was moved since its last one left. */
  readonly #latest = new Map<unknown, () => void>()
  readonly #pace = this.services.coachTimers.create()

  override forgetCoach(): void {
    this.#latest.clear()
  }

  /** Sends the first value at once, then the latest one each time; the last one always leaves. Two sliders take turns. */
  slide(slider: unknown, send: () => void): void {
    this.#latest.set(slider, send)
    if (!this.#pace.running) this.#sendNext()
  }

  #sendNext(): void {
    const [next] = this.#latest
    if (!next) return
    this.#pace.after(PACE, () => this.#sendNext())
    if (this.services.SocketSvc.isSending) return
    const [slider, send] = next
    this.#latest.delete(slider)
    send()
  }
}
