import { registry } from '../../../common/records'
import { serviceWith } from '../../core/Service'

class CoachState {
  /** The tanks whose readings are open. */
  sondrelDiagDisplayDict: Record<string, boolean> = registry()
}

/** The diagnostics of the ultrasonic sensors. */
export class SondrelCtrl extends serviceWith(CoachState) {
  toggleDiagDisplay(tank: string): void {
    this.sondrelDiagDisplayDict[tank] = !this.sondrelDiagDisplayDict[tank]
  }
}
