import type { CanRxFrame } from '../../common/can'
import type { Services } from '../services'

/** Of these messages the first byte is a value already, so that the last one of each sender says all. */
const aboutSender = new Set([
  // Faults, and what generators do
  ...['1FECA', '1FFDC', '1FFDB'],
  // A chassis bridge and jacks
  ...['0FFDC', '0FFF4', '1FEA8', '1FFED', '1FFEB'],
  // The fuel and the engine of a generator, in the words of trucks
  ...['0FEFC', '0FF00', '0FEE5', '0FE06', '0FEF7', '0F004', '0FEEE', '0FDC2', '0FEF6', '0FB99', '0FFDF', '0F0C8'],
  // A battery with messages of its own
  ...['00351', '00355', '00356', '00359', '0035C'],
])
/** These say in two bytes what they are about: a variable and its bank, a module and its output, a device and its reading. */
const aboutTwo = new Set([
  ...['15FCE', '16392', '16383', '16F92', '16F83', '0FF2E'],
  ...['1FACB', '0FF09', '005FF', '0EFDF', '0EF00'],
])

/**
 * How the coach, its circuits, inputs and options stand. That goes on to count when the one who has told it falls silent:
 * machinery is locked by it.
 */
const lasting = new Set([
  ...['15FCE', '1E210', '0FFEF', '1FFB8', '1FBDA', '1FFF4'],
  ...['1FEDA', '1FFBB', '1FFBD', '1FEDC', '16392', '16383', '16F92', '16F83'],
])

/** What the coach has said last of everything, over either link, since one was opened: another time it may be another coach. */
export class LatestFrames {
  /** By message, and then by who has said it of what. */
  readonly #frames = new Map<string, Map<number, CanRxFrame>>()
  #count = 0
  /** Who says a message no more, and when it was heard last: "128 1FFB7". */
  readonly #missed = new Map<string, number>()
  /** The senders of these, until they say something else. */
  readonly #silent = new Set<number | undefined>()

  constructor(readonly services: Services) {
    const { bleSocketSvc, webSocketSvc } = services
    for (const { listeners } of [bleSocketSvc, webSocketSvc]) listeners.on('open', () => this.#frames.clear())
  }

  /** Notes when they came, too. */
  keep(frames: CanRxFrame[]): void {
    const at = performance.now()
    for (const frame of frames) {
      frame.at = at
      frame.count = this.#count++
      // What was passed over may be new to what was made since.
      if (this.#silent.delete(frame.SA)) this.services.socketCanSvc.readAgain()
      const known = this.#frames.get(frame.DGN)
      if (known) known.set(subjectOf(frame), frame)
      else this.#frames.set(frame.DGN, new Map([[subjectOf(frame), frame]]))
    }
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
    return [...this.#frames.values()]
      .flatMap(message => [...message.values()])
      .filter(({ DGN, SA, at = 0 }) => at > (this.#missed.get(`${SA} ${DGN}`) ?? -1))
      .filter(({ DGN, SA }) => lasting.has(DGN) || !this.#silent.has(SA))
      .sort((one, other) => Number(one.count) - Number(other.count))
  }
}

/** Who speaks of what, as a number. */
function subjectOf({ DGN, SA = 0x100, data }: CanRxFrame): number {
  const first = aboutSender.has(DGN) ? 0 : data[0]
  const second = aboutTwo.has(DGN) ? data[1] : 0
  return (SA << 16) | (first << 8) | second
}
