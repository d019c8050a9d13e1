import type { CanRxFrame } from '../../common/can'
import { Service } from '../core/Service'
import type { Services } from '../services'
import { readCircuitState, readSensor } from './circuitStates'
import { readCoachId, readIdentityVariable, replayCoachId, startIdentification } from './coachIdentity'
import { readDeviceMessage } from './deviceMessages'
import { dispatchTable } from './dispatchTable'

/** An entry of the dispatch table. */
export interface DgnFunction {
  functionCall(frame: CanRxFrame): void
}

/** Messages in which a device tells of itself: its faults, a long text (announced, then in packets), its configuration. */
const deviceKeys = new Set(['FECA', 'ECFF', 'EBFF', 'FED8'])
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
  #started = false
  /** Frames have come while none was routed. */
  #hasMissed = false
  readonly #awaitKeys = this.services.timers.create()
  /** The keys that are not, or no longer, logged as unknown. */
  readonly #known = new Set([...deviceKeys, ...circuitKeys])

  constructor(services: Services) {
    super(services)
    services.SocketSvc.processCANImpl = frames => this.processCAN(frames)
    this.#awaitKeys.every(250, () => this.#buildTable())
  }

  override forgetCoach(): void {
    this.ignoreInstance.clear()
    this.dgnFunctions.clear()
  }

  /** Takes a list of frames from the module. One that cannot be read costs the others nothing. */
  processCAN(frames: CanRxFrame[]): void {
    const { RootState, SocketSvc } = this.services
    if (!this.#started) startIdentification(this.services)
    this.#started = true
    // The module tells only once that the ignition is on, which machinery must know.
    if (this.#hasMissed && !RootState.blockCan) SocketSvc.requestCurrentState()
    this.#hasMissed = RootState.blockCan
    if (RootState.blockCan) return
    // The module may tell the coach's state right after the configuration, and only once.
    if (this.dgnFunctions.size === 0) this.#buildTable()
    for (const frame of frames) {
      try {
        this.#route(frame)
      } catch (error) {
        console.error(`CAN frame ${frame?.DGN}: ${error}`, error)
      }
    }
    RootState.apply()
  }

  #route(frame: CanRxFrame): void {
    const { dgnSvc } = this.services
    const [page, key] = splitDgn(frame)
    frame.DGN = key
    if (dgnSvc.canTrace) dgnSvc.saveCan(key, frame.data)
    if (frame.data.length < 8) throw new Error('fewer than eight bytes')
    if (deviceKeys.has(key) || key.startsWith('EF')) readDeviceMessage(this.services, frame)
    this.#dispatch(frame, page)
    if (circuitKeys.has(key)) readCircuitState(this.services, key, frame.data)
  }

  /** Hands a frame to whoever reads its message, or else to whoever reads its whole group of messages. */
  #dispatch(frame: CanRxFrame, page: string): void {
    const { DGN: key, data } = frame
    const { dgnFunctions } = this
    const entry = dgnFunctions.get(page + key) ?? dgnFunctions.get(key) ?? dgnFunctions.get(key.slice(0, 2))
    if (key === 'AABB') {
      readSensor(this.services, data)
    } else if (entry) {
      entry.functionCall(frame)
      if (key === '5FCE') readIdentityVariable(this.services, data)
    } else if (key === 'FACF' || key === '5FCE') {
      readCoachId(this.services, key, data)
    } else {
      this.#mentionOnce(key)
    }
  }

  #mentionOnce(key: string): void {
    if (this.dgnFunctions.size === 0 || this.#known.has(key)) return
    this.#known.add(key)
    console.warn(`Unknown DGN ${key}`)
  }

  /** Builds the dispatch table if a configuration has named the keys. */
  #buildTable(): void {
    const { dgnSvc } = this.services
    if (Object.keys(dgnSvc.status).length === 0) return
    for (const { dgn = '', key = dgnSvc.status[dgn], page = '', read } of dispatchTable) {
      if (key) this.dgnFunctions.set(page + key, { functionCall: frame => read?.(this.services, frame) })
    }
    for (const key of Object.values(dgnSvc.status)) this.#known.add(key)
    if (this.#awaitKeys.running) replayCoachId(this.services)
    this.#awaitKeys.stop()
  }
}

/** The data page of a message, which is the first of the five digits of its DGN, and the key by which it is routed. */
function splitDgn({ DGN }: CanRxFrame): [page: string, key: string] {
  if (!/^[0-9A-F]+$/i.test(DGN)) throw new Error('no DGN')
  const digits = DGN.toUpperCase()
  return digits.length === 5 ? [digits[0], digits.slice(1)] : ['0', digits]
}
