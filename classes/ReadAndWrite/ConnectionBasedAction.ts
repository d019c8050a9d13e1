import type { Timer } from '../../common/timers'
import type { LinkEvent, LinkEventArgs, LinkEventName } from './LinkEvents'
import type { ModuleLink } from './ModuleLink'
import type { Ticket } from './TicketDispenser'

/** An event as an action's handlers get it: with the two ways to end the action. */
interface ActionEvent<Args = unknown, Result = unknown> extends LinkEvent<Args> {
  resolve: (result: Result) => void
  reject: (error: unknown) => void
}

/** The action itself tells of its start, in which the request is sent, and of its end. */
type ActionEventArgs<Name> = Name extends LinkEventName ? LinkEventArgs<Name> : undefined

/** What a handler returns may be a promise: the action fails when that does. */
type ActionHandler<Args, Result> = (event: ActionEvent<Args, Result>) => unknown

const everyEvent = /.+/

/**
 * One request to the module and the wait for its reply, which is an event of the link.
 *
 * It ends once: by `resolve` or `reject`, by a handler that fails, with "Timeout", or with "Disconnected".
 */
export class ConnectionBasedAction<Result = void> {
  /** In ms. Actions wait for one or more times as long. */
  static readonly DEFAULT_TIMEOUT = 2000

  // biome-ignore lint/suspicious/noExplicitAny: each event has arguments of its own, which `on` declares
  #handlers = new Map<string, ActionHandler<any, Result>>()
  #lastHandled = 'start'
  #settle!: { resolve: (result: Result) => void; reject: (error: unknown) => void }
  #timer: Timer
  #started = false
  #ended = false

  constructor(
    readonly link: Pick<ModuleLink, 'timers' | 'on' | 'off'>,
    readonly ticket?: Ticket,
    private timeout?: number,
  ) {
    this.#timer = link.timers.create()
  }

  on<Name extends LinkEventName | 'start' | 'end'>(
    event: Name,
    handler: ActionHandler<ActionEventArgs<Name>, Result>,
  ): this {
    if (this.#handlers.has(event)) {
      console.warn('ConnectionBasedAction does not support multiple handlers per event')
    }
    this.#handlers.set(event, handler)
    return this
  }

  off<Name extends LinkEventName | 'start' | 'end'>(
    event: Name,
    handler: ActionHandler<ActionEventArgs<Name>, Result>,
  ): this {
    if (this.#handlers.get(event) === handler) this.#handlers.delete(event)
    return this
  }

  /** For a start that is still to come; `resetTimeout` is for an action that runs. */
  setTimeout(ms: number): this {
    this.timeout = ms
    return this
  }

  start(): Promise<Result> {
    const completion = new Promise<Result>((resolve, reject) => {
      this.#settle = { resolve, reject }
    })
    this.link.on(everyEvent, this.#heard)
    this.#deliver({ type: 'start', args: undefined })
    if (!this.#ended) {
      this.#started = true
      if (this.timeout !== undefined) this.resetTimeout(this.timeout)
    }
    return completion
  }

  /** For a subclass: sees every event, whether it has a handler or not. */
  onEvent(_event: ActionEvent<unknown, Result>): unknown {
    return undefined
  }

  resolve = (result: Result): void => {
    this.#end()
    this.#settle.resolve(result)
  }

  reject = (error: unknown): void => {
    this.#end()
    this.#settle.reject(error)
  }

  /** Gives the action `ms` from now, or all the time there is. */
  resetTimeout(ms: number | null): void {
    this.#timer.stop()
    if (ms !== null && !this.#ended) this.#timer.after(ms, () => this.#timedOut())
  }

  resetDefaultTimeout(): void {
    this.resetTimeout(ConnectionBasedAction.DEFAULT_TIMEOUT)
  }

  #heard = (event: LinkEvent): void => {
    if (this.#ended) return
    if (event.type === 'event.disconnected') this.reject('Disconnected')
    else this.#deliver(event)
  }

  #deliver(event: LinkEvent): void {
    const actionEvent = { ...event, resolve: this.resolve, reject: this.reject }
    const handler = this.#handlers.get(event.type)
    if (handler) {
      this.#lastHandled = event.type
      this.#handle(handler, actionEvent)
    }
    this.#handle(this.onEvent, actionEvent)
  }

  #handle(handler: ActionHandler<unknown, Result>, event: ActionEvent<unknown, Result>): void {
    try {
      const work = handler.call(this, event)
      if (work instanceof Promise) work.catch(this.reject)
    } catch (error) {
      this.reject(error)
    }
  }

  #end(): void {
    if (this.#ended) return
    this.#ended = true
    this.#timer.stop()
    this.link.off(everyEvent, this.#heard)
    if (this.#started) this.#deliver({ type: 'end', args: undefined })
  }

  #timedOut(): void {
    console.error(`Action timed out: ${this.#lastHandled} ${[...this.#handlers.keys()]}`)
    this.reject('Timeout')
  }
}
