import type { LinkHandler } from './Link'

/** Who hears the events that a link service tells the app. A listener gets what the event tells, and not its name. */
export class LinkListeners {
  #handlers = new Map<string, LinkHandler[]>()

  on(event: string, handler: LinkHandler): void {
    this.#handlers.set(event, [...(this.#handlers.get(event) ?? []), handler])
  }

  off(event: string, handler: LinkHandler): void {
    const handlers = this.#handlers.get(event) ?? []
    this.#handlers.set(
      event,
      handlers.filter(registered => registered !== handler),
    )
  }

  /** Every listener has had the event when this returns. One that fails takes it from no other. */
  raise(event: string, args?: unknown): void {
    for (const handler of this.#handlers.get(event) ?? []) {
      try {
        handler(args)
      } catch (error) {
        console.error(error)
      }
    }
  }
}
