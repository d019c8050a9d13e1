import type { CanRxFrame } from '../../common/can'
import type { Timer } from '../../common/timers'
import { addOperations, Service } from '../core/Service'
import type { Services } from '../services'
import { circuitStates } from './circuitStates'
import { coachIdentity } from './coachIdentity'
import { deviceMessages } from './deviceMessages'
import { dispatchTable, type OperationName, type Row } from './dispatchTable'
import { statusEntries } from './statusEntries'
import { variableEntries } from './variableEntries'

/** An entry of the dispatch table. */
export interface DgnFunction {
  functionCall(frame: CanRxFrame): void
}

/** Messages in which a device tells of itself: its faults, a long text (announced, then in packets), its configuration. */
const deviceKeys = new Set(['FECA', 'ECFF', 'EBFF', 'FED8'])
/** Messages whose byte 1 is the state of the circuit that byte 0 names. */
const circuitKeys = new Set(['AABB', 'E210', 'FFB7'])

type Operations = typeof circuitStates &
  typeof coachIdentity &
  typeof deviceMessages &
  typeof statusEntries &
  typeof variableEntries
export interface SocketCanSvc extends Operations {}

/** Routes every received frame to the service that decodes it. */
export class SocketCanSvc extends Service {
  /** The dispatch table: the key of a message to the operation that reads it. Empty before the first configuration. */
  readonly dgnFunctions = new Map<string, DgnFunction>()
  /** The tanks whose readings come another way than by their standard status. */
  readonly ignoreInstance = new Set<number>()
  /** One for each of the solar chargers 0 to 6: it runs out when the charger has fallen silent. */
  readonly allSolarTimers = Array.from({ length: 7 }, () => this.services.timers.create())
  /** How many identity variables in a row came without a value. */
  emptyAnswers = 0
  #started = false
  readonly #awaitKeys: Timer
  /** The keys that are not, or no longer, logged as unknown. */
  readonly #known = new Set([...deviceKeys, ...circuitKeys])

  constructor(services: Services) {
    super(services)
    services.SocketSvc.processCANImpl = frames => this.processCAN(frames)
    this.#awaitKeys = services.timers.every(250, () => this.#buildTableOnce())
  }

  /** Builds the dispatch table as soon as a configuration has named the keys. Later configurations don't change it. */
  #buildTableOnce(): void {
    if (!this.#awaitKeys.running || Object.keys(this.services.dgnSvc.status).length === 0) return
    this.#awaitKeys.stop()
    this.#buildTable()
    this.replayCoachId()
  }

  /** Takes a list of frames from the module. One that cannot be read costs the others nothing. */
  processCAN(frames: CanRxFrame[]): void {
    const { RootState } = this.services
    if (!this.#started) this.startIdentification()
    this.#started = true
    if (RootState.blockCan) return
    // The module may tell the coach's state right after the configuration, and only once.
    this.#buildTableOnce()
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
    const key = keyOf(frame)
    frame.DGN = key
    if (dgnSvc.canTrace) dgnSvc.saveCan(key, frame.data)
    if (frame.data.length < 8) throw new Error('fewer than eight bytes')
    if (deviceKeys.has(key) || key.startsWith('EF')) this.readDeviceMessage(frame)
    this.#dispatch(frame)
    if (circuitKeys.has(key)) this.readCircuitState(key, frame.data)
  }

  /** Hands a frame to whoever reads its message, or else to whoever reads its whole group of messages. */
  #dispatch(frame: CanRxFrame): void {
    const { DGN: key, data } = frame
    const entry = this.dgnFunctions.get(key) ?? this.dgnFunctions.get(key.slice(0, 2))
    if (key === 'AABB') {
      this.readSensor(data)
    } else if (entry) {
      entry.functionCall(frame)
      if (key === '5FCE') this.readIdentityVariable(data)
    } else if (key === 'FACF' || key === '5FCE') {
      this.readCoachId(key, data)
    } else {
      this.#mentionOnce(key)
    }
  }

  #mentionOnce(key: string): void {
    if (this.dgnFunctions.size === 0 || this.#known.has(key)) return
    this.#known.add(key)
    console.warn(`Unknown DGN ${key}`)
  }

  #buildTable(): void {
    const { dgnSvc, powerSvc } = this.services
    const batterySystem = powerSvc.power.dcPower?.batterySystem || 'none'
    for (const row of dispatchTable) {
      const key = row.dgn ? dgnSvc.status[row.dgn] : row.key
      if (!key || (row.batteryData && batterySystem === 'none')) continue
      this.dgnFunctions.set(key, { functionCall: this.#reader(row, batterySystem) })
    }
    for (const key of Object.values(dgnSvc.status)) this.#known.add(key)
  }

  #reader({ data, frame, batteryData }: Row, batterySystem: string): DgnFunction['functionCall'] {
    if (data) return received => this.call(data, received.data)
    if (frame) return received => this.call(frame, received)
    if (batteryData) return received => this.call(batteryData, received.data, batterySystem)
    return () => {}
  }

  /**
   * Runs an operation by its name, `call('powerSvc.renogy.house.DM_RV', data)`, and tells whether it exists.
   *
   * Only for operations that may be missing, because the coach doesn't have the device or the panel doesn't read its
   * messages yet. All others are called directly.
   */
  call(name: OperationName, ...args: unknown[]): boolean {
    let owner: unknown
    let member: unknown = this.services
    for (const step of name.split('.')) {
      owner = member
      member = (owner as Record<string, unknown> | undefined)?.[step]
    }
    if (typeof member !== 'function') return false
    member.apply(owner, args)
    return true
  }
}
addOperations(SocketCanSvc, circuitStates, coachIdentity, deviceMessages, statusEntries, variableEntries)

/** The key by which a message is routed: its DGN without the data page. */
function keyOf({ DGN }: CanRxFrame): string {
  if (!/^[0-9A-F]+$/i.test(DGN)) throw new Error('no DGN')
  return (DGN.length === 5 ? DGN.slice(1) : DGN).toUpperCase()
}
