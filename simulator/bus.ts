import { hex } from './bytes'

/** One message on the coach's bus. */
export interface Frame {
  /** Data page, format and specific byte: 0x1FEDA. */
  dgn: number
  /** The address of its sender. */
  source: number
  data: readonly number[]
}

/** Whatever hangs on the bus. */
export interface BusNode {
  hear?(frame: Frame): void
  /** Comes every tenth of a second. */
  live?(seconds: number): void
}

const TICK = 100

/** The coach's bus, which also keeps its time: an hour passes as fast as the program can. */
export class Bus {
  /** In ms since the coach was built. */
  now = 0
  #nodes = new Set<BusNode>()

  join(...nodes: BusNode[]): void {
    for (const node of nodes) this.#nodes.add(node)
  }

  leave(node: BusNode): void {
    this.#nodes.delete(node)
  }

  /** Every node hears it, the sender too. */
  send(frame: Frame): void {
    for (const node of this.#nodes) node.hear?.(frame)
  }

  advance(seconds: number): void {
    for (const end = this.now + seconds * 1000; this.now < end; ) {
      this.now += TICK
      for (const node of this.#nodes) node.live?.(TICK / 1000)
    }
  }
}

/** A frame has eight bytes. Those that are left out say nothing. */
export const whole = (data: number[]): number[] => Array.from({ length: 8 }, (_, i) => data[i] ?? 0xff)

/** "1FEDA 01 FF C8 FC FF 05 04 FF" */
export function readable({ dgn, data }: Frame): string {
  return [hex(dgn, 5), ...data.map(byte => hex(byte))].join(' ')
}
