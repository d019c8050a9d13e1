import type { CanData } from '../../common/can'
import type { Leg } from './Leg'
import { TransferSwitch } from './TransferSwitch'

const UNPLUGGED = 'No shore auto'

/** In amperes: what the shore gives, by what it reports. */
const amperes: Record<number, number> = { 8: 50, 4: 30, 60: 0 }

/** Only watches the lines. An input of the coach may tell it of the generator. */
export class AcPowerMonitor extends TransferSwitch {
  #isUnplugged = false

  determineLeg(instance: number): Leg | undefined {
    return { 6: this.leg1, 134: this.leg2 }[instance]
  }

  override ATS_STATUS(data: CanData, generatorInput?: boolean): void {
    if (generatorInput === undefined) {
      super.ATS_STATUS(data)
      this.#showUnplugged()
    } else {
      this.followGenerator(generatorInput)
    }
  }

  followGenerator(isRunning: boolean): void {
    this.active = isRunning ? 'generator' : this.#shore
    this.specialActive = isRunning && 'gen auto'
  }

  get #shore(): string {
    return this.#isUnplugged ? UNPLUGGED : 'shore'
  }

  /** It tells no source. Why, another message may have told. */
  #showUnplugged(): void {
    if (this.active === '' || this.active === UNPLUGGED) this.active = this.#isUnplugged ? UNPLUGGED : ''
  }

  override ATS_AC_STATUS_3([instance, status]: CanData, generatorInput: boolean): number | undefined {
    this.specialActive = generatorInput && 'gen auto'
    if (!this.determineLeg(instance)) return undefined
    const service = amperes[status]
    this.shoreBreakerLock = service === 50
    if (service !== undefined) {
      this.#isUnplugged = service === 0
      if (this.tellsSource) this.#showUnplugged()
      else this.active = this.#isUnplugged && generatorInput ? 'generator' : this.#shore
    }
    return this.changedTo(service) || undefined
  }
}
