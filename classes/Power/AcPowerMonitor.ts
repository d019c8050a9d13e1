import type { CanData } from '../../common/can'
import type { Leg } from './Leg'
import { TransferSwitch } from './TransferSwitch'

const [FIFTY_AMPERES, SHORE, NO_SHORE] = [0x08, 0x04, 0x3c]

/** Only watches the lines. An input of the coach may tell it of the generator. */
export class AcPowerMonitor extends TransferSwitch {
  determineLeg(instance: number): Leg | undefined {
    return { 6: this.leg1, 134: this.leg2 }[instance]
  }

  override ATS_STATUS(data: CanData, generatorInput?: boolean): void {
    if (generatorInput === undefined) super.ATS_STATUS(data)
    else this.followGenerator(generatorInput)
  }

  followGenerator(isRunning: boolean): void {
    this.active = isRunning ? 'generator' : 'shore'
    this.specialActive = isRunning && 'gen auto'
  }

  override ATS_AC_STATUS_3([instance, service]: CanData, generatorInput: boolean): number | undefined {
    const isShore = this.determineLeg(instance) !== undefined
    this.shoreBreakerLock = isShore && service === FIFTY_AMPERES
    this.specialActive = generatorInput && 'gen auto'
    if (isShore && [FIFTY_AMPERES, SHORE].includes(service)) this.active = 'shore'
    if (isShore && service === NO_SHORE) this.active = 'No shore auto'
    return this.shoreBreakerLock ? 50 : undefined
  }
}
