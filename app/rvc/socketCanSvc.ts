import type { CanRxFrame } from '../../common/can'
import { Service } from '../core/Service'
import type { Services } from '../services'
import { readCircuitState, readSensor } from './circuitStates'
import { readCoachId, replayCoachId, startIdentification } from './coachIdentity'
import { readDeviceMessage } from './deviceMessages'
import { dispatchTable } from './dispatchTable'
import { once } from './expression'
import { LatestFrames } from './LatestFrames'

/** An entry of the dispatch table. */
export interface DgnFunction {
  /** As in `Row`. */
  about: number[]
  functionCall(frame: CanRxFrame): void
}

/** Messages in which a device tells of itself: its faults, a long text (announced, then in packets), its configuration. */
const deviceKeys = new Set(['FECA', 'ECFF', 'EBFF', 'FED8'])
/** Messages in which the coach tells what it has, and how it is set. What others say may mean something only with them. */
const optionKeys = new Set(['5FCE', 'E210', 'FFEF', 'FFB8', 'FBDA'])
/** In ms: so that many new options in a row have all the rest read again once. */
const MOMENT = 100
/** Messages in which the coach may tell which one it is. */
const identityKeys = new Set(['FACF', '5FCE'])
/** Messages whose byte 1 is the state of the circuit that byte 0 names. */
const circuitKeys = new Set(['AABB', 'E210', 'FFB7'])

/** Routes every received frame to the service that decodes it. */
export class SocketCanSvc extends Service {
  /**
   * The dispatch table: the key of a message, or its whole DGN, to the operation that reads it. Empty until a configuration
   * has named the keys.
   */
  readonly dgnFunctions = new Map<string, DgnFunction>()
  /** The tanks whose readings come another way than by their standard status. */
  readonly ignoreInstance = new Set<number>()
  /** One for each of the solar chargers 0 to 6: it runs out when the charger has fallen silent. */
  readonly allSolarTimers = Array.from({ length: 7 }, () => this.services.timers.create())
  /** How many identity variables in a row came without a value. */
  emptyAnswers = 0
  readonly latest = new LatestFrames(this.services)
  /** The frame that is being read, as the link has given it. */
  reading: CanRxFrame | undefined
  /** What is being read has been read before: it opens nothing, and asks for nothing. */
  isReadingAgain = false
  readonly #nextReading = this.services.timers.create()
  /** What each option has said last. */
  readonly #options = new Map<string, string>()
  /** How the coach stood after the latest frames. */
  #state: unknown[] | undefined
  #started = false
  /** Frames have come while none was routed. */
  #hasMissed = false
  readonly #awaitKeys = this.services.timers.create()
  /** The keys that are not, or no longer, logged as unknown. */
  readonly #known = new Set([...deviceKeys, ...identityKeys, ...circuitKeys])

  constructor(services: Services) {
    super(services)
    services.SocketSvc.processCANImpl = frames => this.processCAN(frames)
    this.#awaitKeys.every(250, () => this.#buildTable())
  }

  override forgetCoach(): void {
    this.ignoreInstance.clear()
    this.dgnFunctions.clear()
    this.#options.clear()
    this.#state = undefined
    this.latest.forgetSilences()
  }

  /** Takes a list of frames from the module. One that cannot be read costs the others nothing. */
  processCAN(frames: CanRxFrame[]): void {
    const { RootState } = this.services
    if (!this.#started) startIdentification(this.services)
    this.#started = true
    // The module tells only once that the ignition is on, which machinery must know.
    if (this.#hasMissed && !RootState.blockCan) this.#readLatest()
    this.#hasMissed = RootState.blockCan
    this.latest.keep(frames)
    if (RootState.blockCan) return
    const before = this.#state ?? stateOf(this.services)
    this.#read(frames)
    this.#state = stateOf(this.services)
    if (this.#state.some((value, i) => value !== before[i])) this.readAgain()
    RootState.apply()
  }

  /**
   * Has all that the coach has said up to now read once more, in a moment.
   *
   * To be called wherever something was made, shown or changed on which it depends what a frame means: those that came before
   * may not come again for long.
   */
  readAgain(ms = MOMENT): void {
    if (!this.#nextReading.running) this.#nextReading.after(ms, () => this.#readLatest())
  }

  /** The bytes that say what a message is about. Of one that nobody reads, the first two may. */
  aboutOf(DGN: string): number[] {
    return this.#entryOf(...splitDgn(DGN))?.about ?? [0, 1]
  }

  #readLatest(): void {
    const { RootState, SocketSvc, messageCenterSvc } = this.services
    // Without a link, the next coach may be another one.
    if (RootState.blockCan || !SocketSvc.isAuthenticated()) return
    this.#buildTable()
    const frames = this.latest.current()
    this.isReadingAgain = true
    // The first time may make devices for which some of it was meant.
    for (let times = 0; times < 2; times++) this.#read(frames)
    this.isReadingAgain = false
    messageCenterSvc.processWarning(Object.keys(messageCenterSvc.additionalMessages))
  }

  #read(frames: CanRxFrame[]): void {
    // The module may tell the coach's state right after the configuration, and only once.
    this.#buildTable()
    for (const frame of frames) {
      this.reading = frame
      try {
        this.#route(frame)
      } catch (error) {
        console.error(`CAN frame ${frame.DGN}: ${error}`, error)
      }
    }
    this.reading = undefined
  }

  #route(received: CanRxFrame): void {
    const { dgnSvc } = this.services
    const [whole, key] = splitDgn(received.DGN)
    if (!key) throw new Error('no DGN')
    const frame = { ...received, DGN: key }
    if (dgnSvc.canTrace && !this.isReadingAgain) dgnSvc.saveCan(key, frame.data)
    if (frame.data.length < 8) throw new Error('fewer than eight bytes')
    if (deviceKeys.has(key) || key.startsWith('EF')) readDeviceMessage(this.services, frame)
    this.#dispatch(frame, this.#entryOf(whole, key))
    if (circuitKeys.has(key)) readCircuitState(this.services, key, frame.data)
    if (optionKeys.has(key)) this.#noteOption(frame)
  }

  #noteOption({ DGN: key, data }: CanRxFrame): void {
    const [number, bank] = data
    const option = [key, number, key === '5FCE' && bank].join()
    const said = data.join()
    if (this.#options.get(option) === said) return
    this.#options.set(option, said)
    if (!this.isReadingAgain) this.readAgain()
  }

  /** Whoever reads a message, or else whoever reads its whole group of messages. */
  #entryOf(whole: string, key: string): DgnFunction | undefined {
    const { dgnFunctions } = this
    return dgnFunctions.get(whole) ?? dgnFunctions.get(key) ?? dgnFunctions.get(key.slice(0, 2))
  }

  #dispatch(frame: CanRxFrame, entry: DgnFunction | undefined): void {
    const { DGN: key, data } = frame
    if (key === 'AABB') {
      readSensor(this.services, data)
    } else if (entry) {
      entry.functionCall(frame)
    } else {
      this.#mentionOnce(key)
    }
    if (identityKeys.has(key) && !this.isReadingAgain) readCoachId(this.services, frame)
  }

  #mentionOnce(key: string): void {
    if (this.dgnFunctions.size === 0 || this.#known.has(key)) return
    this.#known.add(key)
    console.warn(`Unknown DGN ${key}`)
  }

  /** Builds the dispatch table, unless it is there, if a configuration has named the keys. */
  #buildTable(): void {
    const { dgnSvc } = this.services
    if (this.dgnFunctions.size > 0 || Object.keys(dgnSvc.status).length === 0) return
    for (const { dgn = '', key = dgnSvc.status[dgn], page = '', about = [0], read } of dispatchTable) {
      if (key) this.dgnFunctions.set(page + key, { about, functionCall: frame => read?.(this.services, frame) })
    }
    this.latest.sortAnew()
    for (const key of Object.values(dgnSvc.status)) this.#known.add(key)
    if (this.#awaitKeys.running) replayCoachId(this.services)
    this.#awaitKeys.stop()
  }
}

/**
 * Whether a load is shed, and what a line is of, depends on what feeds the coach; what the generator does, on its keys; and
 * what is locked, on the ignition and the brake.
 */
function stateOf({ RootState, powerSvc }: Services): unknown[] {
  const { circuits, ignitionSwitchStatus, parkBrakeStatus } = RootState
  const { genStart, genStop } = circuits
  const { generatorInput, power } = powerSvc
  const { active, genText } = power.acPower ?? {}
  return [active, genText, generatorInput, genStart?.state, genStop?.state, ignitionSwitchStatus, parkBrakeStatus]
}

/**
 * A DGN in five digits, the first of which is the data page, and the key by which its messages are routed. Both are empty where
 * there is none.
 */
const splitDgn = once((DGN): [whole: string, key: string] => {
  if (!/^[0-9A-F]+$/i.test(DGN)) return ['', '']
  const whole = DGN.toUpperCase().padStart(5, '0')
  return [whole, whole.slice(1)]
})
