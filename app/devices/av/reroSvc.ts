import type { CircuitSection, RadioCommands } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The Rero radio. */
export class ReroSvc extends Service {
  /** Its buttons and their commands, and the circuits that tell their state, as the configuration has them. */
  reroCommands: RadioCommands | undefined
  reroStatuses: CircuitSection | undefined

  override forgetCoach(): void {
    this.reroCommands = undefined
  }
}
