import { type BusNode, whole } from '../bus'
import { readU16, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'

/** What devices say by themselves. */
export interface Message {
  dgn: number
  /** Seconds until they say it again. */
  every: number
  /** Something new is said at once. */
  onChange?: boolean
  /** The bytes of each instance, which is the first of them. Those that are left out say nothing. */
  data(): number[][]
  /** What is said in place of these bytes once the sensor has failed. Usually only the instance is left. */
  failed?(bytes: number[]): number[]
}

/** Devices of one kind, which share an address on the bus. */
export interface Family {
  address: number
  /** Type and instance of a controller of the module's own maker, by which the panel lists it. */
  controller?: { type: number; instance: number }
  messages?: Message[]
  /** What they do on a command, by its DGN. */
  commands?: Record<number, (data: readonly number[]) => void>
  /** What goes on from second to second: a motor turns, a lamp fades. */
  live?(seconds: number): void
  /** What takes the day: a battery runs down, a tank fills. */
  age?(hours: number): void
}

export type FamilyKind<Devices extends Family = Family> = new (coach: Coach) => Devices

const EVERYBODY = 0xff
/** The module's own maker. */
const TOVRIK = 293
/** How a device is, in its message DM_RV. */
export const [WELL, CAUTION] = [0x05, 0x15]
/** The failure has no better name. */
const NOT_IDENTIFIABLE = 11

/** Puts devices on the bus. */
export function connect(coach: Coach, family: Family): void {
  const { bus, day, families } = coach
  const { address, messages = [], commands = {} } = family
  const hasOwnFaults = messages.some(({ dgn }) => dgn === DGN.DM_RV)
  const presentsItself = !hasOwnFaults && !families.some(other => other.address === address)
  const reporters = [...messages, ...(presentsItself ? presentation(coach, family) : [])].map(
    (message, i) => new Reporter(coach, address, message, i),
  )
  bus.join(
    {
      hear({ dgn, data }) {
        commands[dgn]?.(data)
        if (dgn !== DGN.REQUEST + EVERYBODY && dgn !== DGN.REQUEST + address) return
        const requested = readU16(data) | (data[2] << 16)
        for (const reporter of reporters) if (reporter.message.dgn === requested) reporter.report()
      },
      live(seconds) {
        family.live?.(seconds)
        family.age?.(day.hoursIn(seconds))
      },
    },
    ...reporters,
  )
}

/** Says one message at its time. */
class Reporter implements BusNode {
  #due: number
  /** What each instance said last. */
  readonly #said: number[][] = []

  constructor(
    readonly coach: Coach,
    readonly address: number,
    readonly message: Message,
    place: number,
  ) {
    // Devices don't all speak at once.
    this.#due = coach.bus.now + 100 * (place + 1)
  }

  live(): void {
    const isDue = this.coach.bus.now >= this.#due
    if (isDue) this.#due += this.message.every * 1000
    if (isDue || this.message.onChange) this.report(isDue)
  }

  /** Where it isn't due, only what is new is said. */
  report(isDue = true): void {
    const { dgn, failed = ([instance]) => [instance] } = this.message
    for (const [place, bytes] of this.message.data().entries()) {
      const fault = this.coach.faults.of(this.address, dgn, bytes[0])
      const data = fault ? failed(bytes) : bytes
      if (fault === 'silent' || !(isDue || isNew(data, this.#said[place]))) continue
      this.#said[place] = data
      this.coach.bus.send({ dgn, source: this.address, data: whole(data) })
    }
  }
}

const isNew = (data: number[], said: number[] = []) =>
  data.length !== said.length || data.some((byte, i) => byte !== said[i])

/** How a device presents itself, and whether it is well. One of another maker only says that it is there. */
function presentation({ faults }: Coach, { address, controller, messages = [] }: Family): Message[] {
  const identity = controller
    ? [...twoBytes(TOVRIK), controller.type, 0x21, 1, controller.instance, ...twoBytes(1)]
    : []
  const health = () => {
    const failure = faults.failureOf(address, messages)
    return failure ? [CAUTION, address, 1, failure.instance ?? 0, NOT_IDENTIFIABLE] : [WELL, address]
  }
  const failed = (bytes: number[]) => bytes
  return [
    { dgn: DGN.GENERIC_CONFIGURATION_STATUS, every: 60, data: () => [identity], failed },
    { dgn: DGN.DM_RV, every: 5, onChange: true, data: () => [health()], failed },
  ]
}
