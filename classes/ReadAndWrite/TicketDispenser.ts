import type { Timer, Timers } from '../../common/timers'

/** What is done in a turn. The turn lasts until the promise settles; without a promise it is forfeited. */
export type TicketHolder<Result = unknown> = (ticket: Ticket) => PromiseLike<Result> | undefined

/** One turn on a link. */
export class Ticket {
  /** Settles as the holder's own promise does, or fails with "Forfeited". */
  readonly promise: Promise<unknown>
  #resolve!: (result: unknown) => void
  #reject!: (error: unknown) => void
  #called = false
  #holder: TicketHolder | undefined
  #forfeited = false
  #wait: Timer

  constructor(readonly timers: Timers) {
    this.#wait = timers.create()
    this.promise = new Promise((resolve, reject) => {
      this.#resolve = resolve
      this.#reject = reject
    })
  }

  /** Given up, or over. */
  get isForfeited(): boolean {
    return this.#forfeited
  }

  /** Sets what is done when the turn comes, or at once if it has come. */
  onCall(holder: TicketHolder): this | undefined {
    if (this.#holder) {
      console.error('onCall invoked twice')
      return
    }
    this.#holder = holder
    if (this.#called) this.#invoke(holder)
    return this
  }

  /** Gives the turn up unless it comes within `ms`. */
  maxWait(ms: number): this {
    this.#wait.after(ms, () => this.forfeit())
    return this
  }

  forfeit(): void {
    this.#forfeited = true
    this.#reject('Forfeited')
  }

  /** For the dispenser: starts the turn. */
  call(): Promise<unknown> {
    this.#wait.stop()
    this.#called = true
    if (this.#holder && !this.#forfeited) this.#invoke(this.#holder)
    return this.promise
  }

  #invoke(holder: TicketHolder): void {
    let work: ReturnType<TicketHolder>
    try {
      work = holder(this)
    } catch (error) {
      console.error(error)
    }
    if (typeof work?.then !== 'function') {
      this.timers.after(0, () => this.forfeit())
      return
    }
    work.then(
      result => {
        this.#forfeited = true
        this.#resolve(result)
      },
      error => {
        this.#forfeited = true
        this.#reject(error)
      },
    )
  }
}

/** Gives out the turns on one link in the order in which they were asked for, one at a time. */
export class TicketDispenser {
  /** Fulfilled when the turn asked for last is over. */
  #last = Promise.resolve()
  #valid: Ticket | undefined
  /** The waiting turns that may go between two steps of a long one. */
  #urgent = new Set<Ticket>()

  constructor(readonly timers: Timers) {}

  takeTicket<Result>(holder: TicketHolder<Result>, isUrgent = false): Promise<Result> {
    const ticket = new Ticket(this.timers)
    ticket.onCall(holder)
    if (isUrgent) this.#urgent.add(ticket)
    this.#last = this.#last.then(() => this.#runTurn(ticket))
    return ticket.promise as Promise<Result>
  }

  /** Whether the ticket's turn is running now. */
  isValidTicket(ticket: Ticket): boolean {
    return ticket === this.#valid && !ticket.isForfeited
  }

  /** Runs the urgent turns that wait. To be called between two steps of a long turn, which then goes on. */
  async letUrgentPass(): Promise<void> {
    const running = this.#valid
    for (const ticket of this.#urgent) await this.#runTurn(ticket)
    this.#valid = running
  }

  async #runTurn(ticket: Ticket): Promise<void> {
    this.#urgent.delete(ticket)
    this.#valid = ticket
    await ticket.call().catch(error => console.error(error))
    this.#valid = undefined
  }
}
