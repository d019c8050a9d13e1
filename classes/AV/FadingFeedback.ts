import type { Timer } from '../../common/timers'
import { FeedbackProtocol } from './FeedbackProtocol'

/** In ms: how long a report holds, and how long its texts stay to be read. */
const ITEM_TIME = 8000
const TEXT_TIME = 10_000

/** A make whose devices keep reporting: what none of them has said for a while is no longer true. */
export abstract class FadingFeedback extends FeedbackProtocol {
  readonly #itemEnds = new Map<string, Timer>()
  readonly #textEnd = this.timers.create()

  /** Empties an item of a device, unless any device of this make reports it again. */
  protected fadeItem(address: string, item: string): void {
    const end = this.#itemEnds.get(item) ?? this.timers.create()
    this.#itemEnds.set(item, end)
    end.after(ITEM_TIME, () => {
      this.feedbackOf(address)[item] = ''
    })
  }

  /** Empties the texts that a device shows, unless any device of this make reports again. */
  protected fadeTexts(address: string): void {
    this.#textEnd.after(TEXT_TIME, () => {
      const { 0: first, 1: second, popup } = this.feedbackOf(address)
      for (const line of [first, second, ...Object.values(popup)]) line.text = ''
    })
  }
}
