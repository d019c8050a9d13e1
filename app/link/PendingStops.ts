import { Moment } from '../../common/Moment'
import { Service } from '../core/Service'
import type { Services } from '../services'
import type { Link } from './Link'

/** In ms: how long the end of a touch is worth sending after the finger has left. */
const STOP_TIME = 120_000
/** In ms: after this it is tried again over a link that should have taken it. */
const STOP_PAUSE = 500

/** What ends something, but could not be sent. */
interface Stop {
  send: (link: Link) => Promise<unknown>
  since: Moment
  /** In ms: how long it is worth sending. */
  time: number
  /** The coach whose machinery moves: another one must not get the stop. */
  coachId: string | null
}

/** What ends something and found no way to the coach. It goes out first when a link is open again. */
export class PendingStops extends Service {
  #stops: Stop[] = []
  readonly #retry = this.services.timers.create()

  constructor(
    services: Services,
    readonly links: Link[],
  ) {
    super(services)
    for (const link of links) link.on('open', () => this.#sendOver(link))
  }

  /** Has it sent as soon as a link is open, if that is within two minutes or so many ms. */
  add(send: Stop['send'], time = STOP_TIME): void {
    this.#stops.push({ send, since: new Moment(), time, coachId: this.services.Settings.knownCoachId })
    this.#trySending()
  }

  get areWaiting(): boolean {
    return this.#stops.length > 0
  }

  /** One link may have opened by the time that the other is known to be lost. */
  #trySending(): void {
    const open = this.links.find(link => link.isAuthenticated)
    if (open) this.#sendOver(open)
  }

  #sendOver(link: Link): void {
    const { knownCoachId } = this.services.Settings
    for (const stop of this.#stops.splice(0)) {
      if (stop.coachId !== knownCoachId || stop.since.elapsed >= stop.time) continue
      stop.send(link).catch(() => {
        this.#stops.push(stop)
        this.#retry.after(STOP_PAUSE, () => this.#trySending())
      })
    }
  }
}
