import { registry } from '../../../common/records'
import { Service } from '../../core/Service'

/** The diagnostics of the ultrasonic sensors. */
export class SondrelCtrl extends Service {
  /** The tanks whose readings are open. */
  sondrelDiagDisplayDict: Record<string, boolean> = registry()

  override forgetCoach(): void {
    this.sondrelDiagDisplayDict = registry()
  }

  toggleDiagDisplay(tank: string): void {
    this.sondrelDiagDisplayDict[tank] = !this.sondrelDiagDisplayDict[tank]
  }
}
