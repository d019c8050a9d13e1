import type { Timer, Timers } from '../../common/timers'

/** What is done in a turn. The turn lasts until the promise settles; without a promise it is forfeited. */
export type TicketHolder<Result = unknown> = (ticket: Ticket) => PromiseLike<Result> | undefined

/** One turn on a link. */
export class Ticket {
  /** Asked right before a message leaves: one that is not wanted any more never does. */
  isWanted = () => true
  /** Settles as the holder's own promise does, or fails with "Forfeited". */
  readonly promise: Promise<unknown>
  #resolve!: (result: unknown) => void
  #reject!: (error: unknown) => void
  #called = false
  #holder: TicketHolder | undefined
  #forfeited = false
  #wait: Timer

  constructor(
    readonly timers: Timers,
    /** Its messages pass those of others. */
    public isUrgent = false,
  ) {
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

interface Message {
  ticket: Ticket
  send: () => Promise<void>
}

/**
 * Gives out the turns on one link in the order in which they were asked for, one at a time.
 *
 * An urgent turn begins at once, beside the one that is running: what stops a slide cannot wait until the module has
 * answered something else. Only their messages go one after the other.
 */
export class TicketDispenser {
  /** Fulfilled when the turn asked for last is over. */
  #last = Promise.resolve()
  #running = new Set<Ticket>()
  /** The messages that wait for the one that is going out. */
  #waiting = { urgent: [] as Message[], others: [] as Message[] }
  #sending: Message | undefined
  #isEnding = false

  constructor(readonly timers: Timers) {}

  takeTicket<Result>(holder: TicketHolder<Result>, isUrgent = false): Promise<Result> {
    const ticket = new Ticket(this.timers, isUrgent)
    ticket.onCall(holder)
    if (isUrgent) this.#runTurn(ticket)
    else this.#last = this.#last.then(() => this.#runTurn(ticket))
    return ticket.promise as Promise<Result>
  }

  /** Whether the ticket's turn is running now. */
  isValidTicket(ticket: Ticket): boolean {
    return this.#running.has(ticket) && !ticket.isForfeited
  }

  /** Calls `send` as soon as no other message is going out. */
  sendMessage(ticket: Ticket, send: () => Promise<void>): Promise<void> {
    return new Promise((resolve, reject) => {
      const { urgent, others } = this.#waiting
      const waiting = ticket.isUrgent ? urgent : others
      const sendIfWanted = async () => {
        if (!ticket.isWanted()) throw 'Not wanted any more'
        await send()
      }
      waiting.push({ ticket, send: () => sendIfWanted().then(resolve, reject) })
      if (!this.#sending) this.#sendWaiting()
    })
  }

  /** Sends the message that ends the link. It waits only for the urgent ones that were there before. */
  sendLast(ticket: Ticket, send: () => Promise<void>): Promise<void> {
    this.#isEnding = true
    return this.sendMessage(ticket, send)
  }

  async #sendWaiting(): Promise<void> {
    const { urgent, others } = this.#waiting
    for (;;) {
      // By turns: many urgent messages must not keep the others waiting until their time is over.
      const isTurnOfOthers = this.#sending?.ticket.isUrgent && !this.#isEnding
      const [first, second] = isTurnOfOthers ? [others, urgent] : [urgent, others]
      this.#sending = first.shift() ?? second.shift()
      if (!this.#sending) return
      await this.#sending.send()
    }
  }

  async #runTurn(ticket: Ticket): Promise<void> {
    this.#running.add(ticket)
    await ticket.call().catch(error => console.error(error))
    this.#running.delete(ticket)
  }
}
