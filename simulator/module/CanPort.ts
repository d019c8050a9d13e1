import { BleConstants } from '../../classes/BLE/BleConstants'
import { type Bus, type BusNode, type Frame, readable } from '../bus'
import { readU16, twoBytes } from '../bytes'
import type { Tell } from '../Tell'
import { builtIn, circuitOf, covers, isNews, type Policy, readFilter } from './filter'
import type { Handler } from './Processor'
import type { Session } from './Session'

const {
  MESSAGE_IO_ENDPOINT_STM: STM,
  MESSAGE_IO_TYPE_STM_CAN_RX: RECEIVED,
  MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_DONE: REPLAYED,
} = BleConstants

/** How many of the phones' commands are kept. */
const KEPT = 1000
/** What comes within so many ms after a command is its answer. */
const ANSWER = 1000

/** The latest message of one circuit. */
interface Known {
  policy: Policy
  latest: Frame
  /** What the phones know, and since when. */
  told: Frame | undefined
  toldAt: number
  /** The latest one says something else. */
  isNews: boolean
  /** Until then it answers a command, and does not wait. */
  answersUntil: number
}

/** The module's place on the coach's bus: it sends what phones want sent, and tells them what they need to know. */
export class CanPort implements BusNode {
  /** The commands of the phones, latest last: "1FEDB 01 FF FB 05 FF 00 FF FF". */
  readonly commands: string[] = []
  #rules = builtIn
  #known = new Map<string, Known>()
  /** The messages of which the console knows that no phone hears them. */
  #unnamed = new Set<number>()

  constructor(
    readonly bus: Bus,
    readonly address: number,
    readonly phones: () => Iterable<Session>,
    /** Which phones these are: those in the coach, or those away from it. */
    readonly kind: 'isLocal' | 'isRemote',
    /** Whether the module leaves out the bytes that no panel wants. */
    readonly isShortening: () => boolean,
    readonly tell: Tell = () => {},
  ) {
    bus.join(this)
  }

  readonly handlers: Record<number, Handler> = {
    [BleConstants.MESSAGE_IO_TYPE_STM_CAN_TX]: (_, content) => this.send(content),
    [BleConstants.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER]: phone => this.replay(phone),
    [BleConstants.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_BY_DGN]: (phone, content) => this.replay(phone, dgnIn(content)),
  }

  useFilter(file: Uint8Array): void {
    this.#rules = [...builtIn, ...readFilter(file)]
    this.#known.clear()
    this.#unnamed.clear()
  }

  /** Sends what a phone wants sent: the identifier without its source address, and the data. */
  send(content: Uint8Array | number[]): void {
    const frame = { dgn: dgnIn(content), source: this.address, data: [...content].slice(3) }
    this.commands.push(readable(frame))
    if (this.commands.length > KEPT) this.commands.shift()
    this.bus.send(frame)
  }

  hear(frame: Frame): void {
    if (frame.source === this.address) {
      this.#expectAnswer(frame.dgn)
      return
    }
    const rules = this.#rules.filter(rule => covers(rule, frame))
    if (!rules.length) this.#tellUnnamed(frame)
    const rule = rules.find(rule => rule.policy[this.kind])
    if (!rule) return
    const key = `${frame.dgn} ${frame.source} ${circuitOf(rule, frame)}`
    const { policy } = rule
    const { told, toldAt = 0, answersUntil = 0 } = this.#known.get(key) ?? {}
    const hasNews = !told || isNews(policy, told.data, frame.data)
    const known = { policy, latest: frame, told, toldAt, isNews: hasNews, answersUntil }
    this.#known.set(key, known)
    this.#tell(known)
  }

  #tellUnnamed(frame: Frame): void {
    if (this.#unnamed.has(frame.dgn)) return
    this.#unnamed.add(frame.dgn)
    this.tell(`no rule of the filter names ${readable(frame)}, which no phone will hear`)
  }

  /** News that had to wait goes out as soon as it may. */
  live(): void {
    for (const known of this.#known.values()) if (known.isNews) this.#tell(known)
  }

  #tell(known: Known): void {
    const { policy, latest, told, toldAt, answersUntil } = known
    const { now } = this.bus
    const waited = (now - toldAt) / 1000
    if (told && waited < policy.blackout && now > answersUntil) return
    if (!known.isNews && waited < policy.changesOnly) return
    Object.assign(known, { told: latest, toldAt: now, isNews: false })
    for (const phone of this.phones()) this.#forward(phone, policy, latest)
  }

  #expectAnswer(command: number): void {
    const answers = new Set(this.#rules.flatMap(({ commands, dgn }) => (commands.includes(command) ? dgn : [])))
    for (const known of this.#known.values())
      if (answers.has(known.latest.dgn)) known.answersUntil = this.bus.now + ANSWER
  }

  /** Tells a phone once more all that is known, or only of one message. */
  replay(phone: Session, dgn?: number): void {
    for (const known of this.#known.values()) {
      if (dgn !== undefined && dgn !== known.latest.dgn) continue
      this.#forward(phone, known.policy, known.latest)
      // From now on the phones may know different things, until all have heard the next one.
      Object.assign(known, { told: undefined, isNews: false })
    }
    phone.send(STM, twoBytes(REPLAYED))
  }

  #forward(phone: Session, { mask }: Policy, { dgn, source, data }: Frame): void {
    const sent = this.isShortening() ? data.filter((_, i) => mask & (1 << i)) : data
    phone.send(STM, [...twoBytes(RECEIVED), ...twoBytes(dgn), dgn >> 16, source, ...sent])
  }
}

/** From an identifier without its source address, whose highest byte has the priority too. */
export const dgnIn = (content: Uint8Array | number[]): number => readU16(content) | ((content[2] & 1) << 16)
