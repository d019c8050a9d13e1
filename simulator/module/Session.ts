/** One phone's link to the module, whichever way it takes. */
export interface Session {
  /** The phone's. */
  readonly endpoint: number
  /** The phone knows the PIN. */
  readonly isOpen: boolean
  /** Sends a message of one of the module's processors. */
  send(source: number, message: number[]): void
}
