import type { CircuitTable } from '../config/CoachConfig'
import { Service } from '../core/Service'

/** The tables of the configured circuits, and the commands that drive them. */
export class DgnSvc extends Service {
  /** DGN name to the key by which frames are routed: four hex digits, or two for a PDU1 group. */
  status: Record<string, string> = {}
  /** DGN name to CAN identifier. */
  command: Record<string, string> = {}
  /** Section of the configuration to its circuits by number. */
  circuits: Record<string, CircuitTable> = {}
  machinesNotEmpty = true
  hasFans = false
}
