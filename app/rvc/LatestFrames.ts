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

/** How many of its first bytes say what a message is about. */
const subjectSize = (DGN: string) => (aboutSender.has(DGN) ? 0 : aboutTwo.has(DGN) ? 2 : 1)

/** What the coach has said last of everything, over either link, since one was opened: another time it may be another coach. */
export class LatestFrames {
  readonly #frames = new Map<string, CanRxFrame>()

  constructor({ bleSocketSvc, webSocketSvc }: Services) {
    for (const { listeners } of [bleSocketSvc, webSocketSvc]) listeners.on('open', () => this.#frames.clear())
  }

  /** Notes when they came, too. */
  keep(frames: CanRxFrame[]): void {
    const at = performance.now()
    for (const frame of frames) {
      frame.at = at
      const { DGN, SA, data } = frame
      const key = [DGN, SA, ...data.slice(0, subjectSize(DGN))].join()
      // To be the last one again, it has to go first.
      this.#frames.delete(key)
      this.#frames.set(key, frame)
    }
  }

  /** In the order in which they came. */
  [Symbol.iterator](): Iterator<CanRxFrame> {
    return this.#frames.values()
  }
}
