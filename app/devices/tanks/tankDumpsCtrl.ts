import type { Circuit } from '../../../common/circuit'
import type { CircuitEvent } from '../../core/gestures'
import { Service } from '../../core/Service'
import type { MachineryKey } from '../exterior/drive'
import { isDump } from './tankDumps'

/** The keys of the dump valves, wherever they are shown: machinery, which nobody moves from afar. */
export class TankDumpsCtrl extends Service {
  /** Whether a circuit is a valve that has to stay as it is. What locks the valves can always be reached in the coach. */
  isLocked(circuit: Circuit): boolean {
    const { SocketSvc, tankSvc } = this.services
    if (!isDump(circuit)) return false
    if (SocketSvc.activeSocket() === 'remote') return true
    return circuit !== tankSvc.dumps.dumpSafety && tankSvc.areDumpsLocked()
  }

  /** The key of a valve, or of what locks the valves. Unless it sends something else, it may warn first. */
  dumpKey(circuit: Circuit, send: MachineryKey['send'] = event => this.#warnOrSend(circuit, event)): MachineryKey {
    return { isLocked: () => this.isLocked(circuit), send }
  }

  /** What such a key does at each step of a touch. */
  addWarning(circuit: Circuit, event: CircuitEvent): void {
    this.services.exteriorCtrl.drive(this.dumpKey(circuit), event)
  }

  #warnOrSend(circuit: Circuit, event: CircuitEvent): void {
    this.services.HomeCtrl.addWarning(circuit, event)
  }
}
