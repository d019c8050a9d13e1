import type { Purpose } from '../../common/can'
import type { Finger } from '../core/gestures'
import type { Services } from '../services'

/** The steps of a touch that end it: "pressRelease", "fanUpHoldRelease", "lowRelease" ... */
const isEnd = (action: string) => /release$/i.test(action)

/**
 * What the finger on the page has begun, and has to end.
 *
 * A press or a hold begins something once it has handed a command to the link, or once one waits for its delay. To have a
 * list of commands is not enough: where that is empty, the release is itself what begins something.
 */
export class Begun {
  /** The circuits that are driven, by refName, or whatever else has commands for a touch. */
  readonly #fingers = new Map<unknown, Finger>()
  /** Their touches have had their last word. */
  readonly #ended = new WeakSet<Finger>()
  /** How many commands were ever given. */
  #commands = 0

  constructor(readonly services: Services) {}

  /** Sends what a step of a touch asks for. `send` is told what its commands are for. */
  step(driven: unknown, action: string, send: (purpose: Purpose) => void): void {
    const finger = this.finger
    const begun = this.#fingers.get(driven)
    const before = this.#commands
    if (isEnd(action) && isPresent(begun)) {
      send('end')
      if (this.#commands > before || this.isCut) this.#ended.add(begun)
    } else if (isEnd(action)) {
      // What is cut short begins nothing.
      if (!this.isCut) send('begin')
    } else {
      send('begin')
      // What code asks for by itself has no finger, and no end.
      if (finger && this.#commands > before) this.#note(driven, finger)
    }
  }

  #note(driven: unknown, finger: Finger): void {
    for (const [other, earlier] of this.#fingers) if (!isPresent(earlier)) this.#fingers.delete(other)
    this.#fingers.set(driven, finger)
  }

  /** The one on the page, as long as something is done for it. */
  get finger(): Finger | undefined {
    const { finger } = this.services.gestures
    return isPresent(finger) ? finger : undefined
  }

  /** Whether what is done now is the end of a touch that was cut short. */
  get isCut(): boolean {
    return this.finger?.end === 'cut'
  }

  /** Whether a finger that is still at it has begun something there. */
  has(driven: unknown): boolean {
    return isPresent(this.#fingers.get(driven))
  }

  /** Whether the finger on the page has begun something, and the link is lost over which it goes on. */
  get isLost(): boolean {
    return [...this.#fingers.values()].some(isPresent) && !this.services.SocketSvc.isReady()
  }

  /** To be called for every command that is handed to the link, or waits for its delay. */
  count(): void {
    this.#commands++
  }

  /** Tells until when that may leave which moves something under the finger: not after what ends it. */
  untilEnd(): () => boolean {
    const finger = this.finger
    return () => finger !== undefined && !this.#ended.has(finger)
  }
}

/** Its steps may take their time: the end of a touch is one as long as it is being performed. */
function isPresent(finger: Finger | undefined): finger is Finger {
  return finger !== undefined && (!finger.end || finger.pending > 0)
}
