import type { CpPlusHeater } from '../../../classes/Heaters/CpPlusHeater'
import { Service } from '../../core/Service'

/** The page of a heater. What the owner chooses there is sent together, once he saves it. */
export abstract class HeaterCtrl extends Service {
  /** Only what he has touched. The rest is as the heater was asked to be, or else reports. */
  #mode: string | undefined
  #setPoint: { degrees: number; units: string } | undefined

  abstract get heater(): CpPlusHeater | undefined

  override forgetCoach(): void {
    this.open()
  }

  /** The page comes on view; what was chosen there before and not saved is forgotten. */
  open(): void {
    this.#mode = undefined
    this.#setPoint = undefined
  }

  get selectedOperatingMode(): string {
    const { asked, operatingMode = '' } = this.heater ?? {}
    return this.#mode ?? asked?.mode ?? operatingMode
  }

  updateSelectedOperatingMode(mode: string): void {
    this.#mode = mode
  }

  getCurrentSetPoint(): number {
    const { firstSetPoint = 0, tempUnits } = this.heater ?? {}
    // The owner may have gone over to the other unit since.
    const chosen = this.#setPoint?.units === tempUnits ? this.#setPoint : undefined
    return chosen?.degrees ?? firstSetPoint
  }

  /** Steps the set point by a degree. */
  step(by: 1 | -1): void {
    if (!this.heater || !this.canStep(by)) return
    this.#setPoint = { degrees: this.getCurrentSetPoint() + by, units: this.heater.tempUnits }
  }

  canStep(by: 1 | -1): boolean {
    if (!this.heater) return false
    const { make, tempUnits } = this.heater
    const [lowest, highest] = make.limits[tempUnits]
    return by > 0 ? this.getCurrentSetPoint() < highest : this.getCurrentSetPoint() > lowest
  }

  save(): void {
    this.heater?.save(this.getCurrentSetPoint(), this.selectedOperatingMode)
  }
}
