// biome-ignore lint/suspicious/noExplicitAny: each event tells something else, which its listener declares
export type Listener = (told: any) => void

/** Who listens to which event. */
export class Listeners {
  #listeners = new Map<string, Listener[]>()

  on(event: string, listener: Listener): void {
    this.#listeners.set(event, [...(this.#listeners.get(event) ?? []), listener])
  }

  off(event: string, listener: Listener): void {
    const others = (this.#listeners.get(event) ?? []).filter(other => other !== listener)
    this.#listeners.set(event, others)
  }

  /** Calls every listener before it returns, even if one of them fails or removes itself. */
  raise(event: string, told?: unknown): void {
    for (const listener of this.#listeners.get(event) ?? []) {
      try {
        listener(told)
      } catch (error) {
        console.error(error)
      }
    }
  }
}
