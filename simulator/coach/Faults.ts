import { DGN } from './DGN'
import type { Message } from './Family'

interface Fault {
  kind: 'silent' | 'failed'
  /** A message by its DGN, or everything that is said at an address. */
  what: number
  /** All of them unless given. */
  instance?: number
}

/** The sensors and devices of a coach that do not work. */
export class Faults {
  #faults: Fault[] = []
  /** The names of motors. */
  #jammed = new Set<string>()

  /** `fail('TANK_STATUS', 0)`: a sensor says that it has no reading. `fail('48')`: so does everything at that address. */
  fail(what: string, instance?: number): void {
    this.#faults.unshift({ kind: 'failed', what: numberOf(what), instance })
  }

  /** The same for what says nothing any more. */
  silence(what: string, instance?: number): void {
    this.#faults.unshift({ kind: 'silent', what: numberOf(what), instance })
  }

  /** A motor stays where it is, whatever drives it. */
  jam(motor: string): void {
    this.#jammed.add(motor)
  }

  /** Everything works again. */
  mend(): void {
    this.#faults = []
    this.#jammed.clear()
  }

  isJammed(motor: string): boolean {
    return this.#jammed.has(motor)
  }

  of(address: number, dgn: number, instance: number): Fault['kind'] | undefined {
    return this.#faults.find(
      fault => [address, dgn].includes(fault.what) && [undefined, instance].includes(fault.instance),
    )?.kind
  }

  /** The latest failure of a device that says these messages. */
  failureOf(address: number, messages: Message[]): Fault | undefined {
    return this.#faults.find(
      ({ kind, what }) => kind === 'failed' && (what === address || messages.some(({ dgn }) => dgn === what)),
    )
  }
}

function numberOf(what: string): number {
  const dgn = DGN[what as keyof typeof DGN]
  if (!dgn && !/^[\dA-F]{2}$/i.test(what)) throw new Error(`${what} is neither a message nor an address in hex digits`)
  return dgn ?? Number.parseInt(what, 16)
}
