import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { Leg } from './Leg'

/** By what a switch reports. */
const sources = ['generator', 'shore', 'generator']

/** Chooses the source that feeds the coach. */
export abstract class TransferSwitch {
  readonly leg1 = new Leg('leg1')
  readonly leg2 = new Leg('leg2')
  /** "shore", "generator"; empty while none is known. */
  active = ''
  /** The generator feeds the coach through a power monitor. */
  specialActive: 'gen auto' | false = false
  /** The coach is on a service of 50 A, so that the size of its breaker is given. */
  shoreBreakerLock = false
  #isSmallService = false

  /** The line that an instance stands for. */
  abstract determineLeg(instance: number): Leg | undefined

  /** `generatorInput` is what an input of the coach says of the generator, if the coach has one. */
  ATS_STATUS([, source]: CanData, _generatorInput?: boolean): void {
    this.active = sources[source] ?? ''
  }

  /** Returns the line that the readings are of. */
  ATS_AC_STATUS_1(data: CanData): Leg | undefined {
    const leg = this.determineLeg(data[0])
    leg?.read(data)
    return leg
  }

  /** Returns the size of the shore breaker if the service has changed: the owner may have set a small one since. */
  ATS_AC_STATUS_3([instance, service]: CanData, _generatorInput: boolean): number | undefined {
    const wasSmall = this.#isSmallService
    this.#isSmallService = bits(service, 2, 1) === 1
    this.shoreBreakerLock = !this.#isSmallService
    if (service !== 0 && [6, 134].includes(instance)) this.active = 'shore'
    if (this.shoreBreakerLock) return 50
    return wasSmall ? undefined : 30
  }
}
