import type { Device } from '../../../classes/Devices/Device'
import type { AquaHotCommand } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

/** The hydronic heater. So far it keeps only which device on the bus reports for it. */
export class AquaHotSvc extends Service {
  /** Its entry in the device list, once it was seen. */
  aquaHotReporter: Device | undefined
  /** What the tests and the diagnostics of the heater send, by the name of the test. */
  getAqhCommands: Record<string, AquaHotCommand> = {}
}
