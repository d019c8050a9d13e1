import type { CanData } from '../../common/can'
import type { Timer, Timers } from '../../common/timers'

/** In ms after a frame: by then the others of its message have come, unless the module holds them back. */
const MOMENT = 500

/** The first frame of a message has six bytes of it, after the number of all bytes; each other one has seven. */
const [FIRST, OTHERS] = [6, 7]

interface Message {
  /** The latest frames by their numbers. */
  frames: CanData[]
  /** The numbers of those that have come since the message was read. */
  news: Set<number>
}

/**
 * Puts together what a device says in messages of several frames.
 *
 * Each frame begins with the number of its message, from 0 to 7, and its own. The module holds back a frame that says what
 * the last one with both numbers has said: one that doesn't come is as it was last.
 */
export class LongMessages {
  /** By their numbers; the one that was heard last comes last. */
  readonly #messages = new Map<number, Message>()
  readonly #rest: Timer

  constructor(
    timers: Timers,
    /** Gets the frames of each message. */
    readonly read: (frames: CanData[]) => void,
  ) {
    this.#rest = timers.create()
  }

  take(data: CanData): void {
    const [message, frame] = [data[0] >> 5, data[0] & 0x1f]
    const { frames, news } = this.#messages.get(message) ?? { frames: [], news: new Set() }
    // It is only being read again.
    if (frames[frame] === data) return
    frames[frame] = data
    this.#messages.delete(message)
    this.#messages.set(message, { frames, news: news.add(frame) })
    // They are read in their order: what a newer one says must not be taken back by one that was waited for.
    if ([...this.#messages.values()].every(hasCome)) this.#readAll()
    else if (!this.#rest.running) this.#rest.after(MOMENT, () => this.#readAll())
  }

  #readAll(): void {
    this.#rest.stop()
    for (const { frames, news } of this.#messages.values()) {
      const all = numbersOf(frames).map(number => frames[number])
      if (news.size > 0 && all.length > 0 && all.every(Boolean)) this.read(all)
      news.clear()
    }
  }
}

/** The numbers of the frames that the message has, once the first one has told. */
function numbersOf([first]: CanData[]): number[] {
  const length = first ? 1 + Math.max(0, Math.ceil((first[1] - FIRST) / OTHERS)) : 0
  return Array.from({ length }, (_, number) => number)
}

/** All of it is new, or nothing. */
function hasCome({ frames, news }: Message): boolean {
  return news.size === 0 || (news.has(0) && numbersOf(frames).every(number => news.has(number)))
}
