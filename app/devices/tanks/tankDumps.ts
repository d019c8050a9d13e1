import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import type { TankSvc } from './tankSvc'

declare module '../../../common/circuit' {
  interface Circuit {
    /** The circuit whose state a dot on its key shows. */
    indicatorBtn?: string
  }
}

/** The valve of a tank: two circuits, under "blackDumpOpen" and "blackDumpClose". */
export interface DumpGroup {
  /** The name of the tank. */
  refName: string
  name: string
  priority?: number
  [valve: `${string}Dump${string}`]: Circuit | undefined
}

export interface Dumps {
  /** By tank. */
  tankDumps: Record<string, DumpGroup>
  /** Locks all of them. */
  dumpSafety?: Circuit
  /** As the configuration has them. */
  priorityArray: DumpGroup[]
}

export const noDumps = (): Dumps => ({ tankDumps: registry(), priorityArray: [] })

/** The picture of the safety circuit while it keeps the valves locked. Nothing else tells. */
const LOCKED = 'img/fonts/lockBttn.svg'

/** A circuit that empties a tank, or locks what does. */
export const isDump = ({ refName }: Circuit) => /dump/i.test(refName)

/** The valves by which tanks are emptied. */
export const tankDumps = {
  /** Takes a circuit of a valve. */
  processTankDumps(this: TankSvc, circuit: Circuit): void {
    const { dumps } = this
    const { refName, name = refName, priority } = circuit
    if (refName.includes('Safety')) {
      dumps.dumpSafety = circuit
      return
    }
    const [tank, way] = refName.split(/dump/i)
    dumps.tankDumps[tank] ??= { refName: tank, name }
    const group = dumps.tankDumps[tank]
    group.name = name.split(' Dump')[0]
    if (priority !== undefined) group.priority = priority
    group[`${tank}Dump${way}`] = circuit
    dumps.priorityArray = Object.values(dumps.tankDumps)
  },

  /** Takes what an output tells that drives a valve to and fro. */
  P8TankDumpStatus(this: TankSvc, { refName }: Circuit, _data: CanData, openState: boolean, closeState: boolean): void {
    const [tank] = refName.split(/dump/i)
    const group: DumpGroup | undefined = this.dumps.tankDumps[tank]
    const [open, close] = [group?.[`${tank}DumpOpen`], group?.[`${tank}DumpClose`]]
    if (open) open.state = openState
    if (close) close.state = closeState
  },

  showTankDumps(this: TankSvc): boolean {
    return this.dumps.priorityArray.length > 0
  },

  /** The safety circuit keeps the valves where they are. */
  areDumpsLocked(this: TankSvc): boolean {
    return this.dumps.dumpSafety?.image === LOCKED
  },

  /** Whether a circuit is a valve that has to stay as it is. From afar that is every valve, and also what locks them. */
  isDumpLocked(this: TankSvc, circuit: Circuit): boolean {
    if (!isDump(circuit)) return false
    const isAway = this.services.SocketSvc.activeSocket() === 'remote'
    return isAway || (circuit !== this.dumps.dumpSafety && this.areDumpsLocked())
  },
}
