import type { Bus, BusNode, Frame } from '../bus'
import { u16 } from '../bytes'
import { DGN } from './DGN'

/** What devices say by themselves. */
export interface Message {
  dgn: number
  /** Seconds until they say it again. */
  every: number
  /** Something new is said at once. */
  onChange?: boolean
  /** The bytes of each instance. Those that are left out say nothing. */
  data(): number[][]
}

/** Devices of one kind, which share an address on the bus. */
export interface Family {
  address: number
  messages: Message[]
  /** What they do on a command, by its DGN. */
  commands?: Record<number, (data: readonly number[]) => void>
  live?(seconds: number): void
}

const EVERYBODY = 0xff
const NO_DATA = 0xff
/** The maker of all controllers here. */
const TOVRIK = 293

/** Puts devices on the bus. */
export function connect(bus: Bus, family: Family): void {
  const { address, messages, commands = {} } = family
  const reporters = messages.map((message, i) => new Reporter(bus, address, message, i))
  bus.join(
    {
      hear({ dgn, data }) {
        commands[dgn]?.(data)
        if (dgn !== DGN.REQUEST + EVERYBODY && dgn !== DGN.REQUEST + address) return
        const requested = data[0] | (data[1] << 8) | (data[2] << 16)
        for (const reporter of reporters) if (reporter.message.dgn === requested) reporter.report()
      },
      live: seconds => family.live?.(seconds),
    },
    ...reporters,
  )
}

/** Says one message at its time. */
class Reporter implements BusNode {
  #due: number
  /** What each instance said last. */
  #said: string[] = []

  constructor(
    readonly bus: Bus,
    readonly address: number,
    readonly message: Message,
    place: number,
  ) {
    // Devices don't all speak at once.
    this.#due = bus.now + 100 * (place + 1)
  }

  live(): void {
    if (this.bus.now >= this.#due) {
      this.#due += this.message.every * 1000
      this.report()
    } else if (this.message.onChange) {
      this.report((said, data) => said !== data)
    }
  }

  report(isDue: (said: string, data: string) => boolean = () => true): void {
    for (const [instance, bytes] of this.message.data().entries()) {
      const text = String(bytes)
      if (!isDue(this.#said[instance], text)) continue
      this.#said[instance] = text
      this.bus.send(this.#frame(bytes))
    }
  }

  #frame(bytes: number[]): Frame {
    const data = Array.from({ length: 8 }, (_, i) => bytes[i] ?? NO_DATA)
    return { dgn: this.message.dgn, source: this.address, data }
  }
}

/** How a controller presents itself, and that it is well. `type` is the maker's number for the kind of controller. */
export function presentation(type: number, instance: number): Message[] {
  return [
    {
      dgn: DGN.GENERIC_CONFIGURATION_STATUS,
      every: 60,
      data: () => [[...u16(TOVRIK), type, 0x21, 1, instance, ...u16(1)]],
    },
    { dgn: DGN.DM_RV, every: 5, data: () => [[0x05, type]] },
  ]
}
