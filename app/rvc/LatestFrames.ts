import type { CanRxFrame } from '../../common/can'
import type { Services } from '../services'

/**
 * How the coach, its circuits, inputs and options stand. That goes on to count when the one who has told it falls silent:
 * machinery is locked by it.
 */
const lasting = new Set([
  ...['15FCE', '1E210', '0FFEF', '1FFB8', '1FBDA', '1FFF4'],
  ...['1FEDA', '1FFBB', '1FFBD', '1FEDC', '16392', '16383', '16F92', '16F83'],
])

/** What is kept of a message. */
interface Message {
  /** The bytes that say what it is about. */
  about: number[]
  /** The last frame about each thing. */
  frames: Map<number, CanRxFrame>
}

/** The most frames that are kept of a message: one that nobody reads may say anything in the bytes by which it is filed. */
const MOST = 4000

/** What the coach has said last of everything, over either link, since one was opened: another time it may be another coach. */
export class LatestFrames {
  /** By their DGNs. */
  readonly #messages = new Map<string, Message>()
  #count = 0
  /** Who says a message no more, and when it was heard last: "128 1FFB7". */
  readonly #missed = new Map<string, number>()
  /** The senders of these, until they say something else. */
  readonly #silent = new Set<number | undefined>()

  constructor(readonly services: Services) {
    const { bleSocketSvc, webSocketSvc } = services
    for (const { listeners } of [bleSocketSvc, webSocketSvc]) listeners.on('open', () => this.#messages.clear())
  }

  /** Notes when they came, too. */
  keep(frames: CanRxFrame[]): void {
    const at = performance.now()
    for (const frame of frames) {
      frame.at = at
      frame.count = this.#count++
      // What was passed over may be new to what was made since.
      if (this.#silent.delete(frame.SA)) this.services.socketCanSvc.readAgain()
      this.#file(frame)
    }
  }

  #file(frame: CanRxFrame): void {
    let message = this.#messages.get(frame.DGN)
    if (!message) {
      message = { about: this.services.socketCanSvc.aboutOf(frame.DGN), frames: new Map() }
      this.#messages.set(frame.DGN, message)
    }
    const { about, frames } = message
    frames.set(subjectOf(frame, about), frame)
    if (frames.size > MOST) frames.delete(frames.keys().next().value as number)
  }

  /** To be called when a configuration has named the messages: now it is known what they are about. */
  sortAnew(): void {
    const frames = this.#all()
    this.#messages.clear()
    for (const frame of frames) this.#file(frame)
  }

  /** In the order in which they came. */
  #all(): CanRxFrame[] {
    const frames = [...this.#messages.values()].flatMap(({ frames }) => [...frames.values()])
    return frames.sort((one, other) => Number(one.count) - Number(other.count))
  }

  /** This frame should have been followed by another one: its device has fallen silent. */
  miss({ DGN, SA, at = 0 }: CanRxFrame): void {
    // Old modules don't tell who speaks.
    if (SA === undefined) return
    const message = `${SA} ${DGN}`
    this.#missed.set(message, Math.max(at, this.#missed.get(message) ?? 0))
    this.#silent.add(SA)
  }

  /** What the silent ones have said counts once more, so that a new configuration learns of them. */
  forgetSilences(): void {
    this.#missed.clear()
    this.#silent.clear()
  }

  /**
   * What counts now, in the order in which it came.
   *
   * Of a device that has fallen silent only the state of the coach does, until it speaks again; then all does but the message
   * that is missed.
   */
  current(): CanRxFrame[] {
    return this.#all()
      .filter(({ DGN, SA, at = 0 }) => at > (this.#missed.get(`${SA} ${DGN}`) ?? -1))
      .filter(({ DGN, SA }) => lasting.has(DGN) || !this.#silent.has(SA))
  }
}

/** Who speaks of what, as a number. */
function subjectOf({ SA = 0x100, data }: CanRxFrame, about: number[]): number {
  let subject = SA
  for (const byte of about) subject = 0x100 * subject + data[byte]
  return subject
}
