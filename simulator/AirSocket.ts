/*
 * Joins a panel to a module without a network: "bleMessage" requests go to a `Radio`, whose
 * answers come back as "bleMessage" events.
 */
import { MemorySocket } from '../platform/memory'
import type { Module } from './module/Module'
import { Radio, type Request } from './Radio'

/** The socket to the module for a panel in the same program. */
export class AirSocket extends MemorySocket {
  #radio: Radio

  constructor(url: string, module: Module) {
    super(url)
    this.#radio = new Radio(module, (type, message) => this.receive('bleMessage', { type, message }))
    // Waits until the constructor has returned, so that its caller can listen for "connect" first.
    queueMicrotask(() => this.receive('connect'))
  }

  override emit(event: string, request: Request): void {
    if (event === 'bleMessage') this.#radio.receive(request)
  }

  override close(): void {
    this.#radio.close()
    super.close()
  }
}
