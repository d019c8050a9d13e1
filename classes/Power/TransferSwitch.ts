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
  /** The coach is on a service of 50 A, so that the size of its breaker is given. Unknown until it has told its service. */
  shoreBreakerLock: boolean | undefined
  /** It has told its source itself. What else speaks of the shore may be from before. */
  protected tellsSource = false
  /** In amperes: the service that was reported last. */
  #service: number | undefined

  /** The line that an instance stands for. */
  abstract determineLeg(instance: number): Leg | undefined

  /** `generatorInput` is what an input of the coach says of the generator, if the coach has one. */
  ATS_STATUS([, source]: CanData, _generatorInput?: boolean): void {
    this.active = sources[source] ?? ''
    this.tellsSource = true
  }

  /** Returns the line that the readings are of. */
  ATS_AC_STATUS_1(data: CanData): Leg | undefined {
    const leg = this.determineLeg(data[0])
    leg?.read(data)
    return leg
  }

  /** Returns what the shore gives, in amperes, if that has changed: the owner may have chosen another size since. */
  ATS_AC_STATUS_3([instance, service]: CanData, _generatorInput: boolean): number | undefined {
    this.shoreBreakerLock = bits(service, 2, 1) === 0
    if (!this.tellsSource && service !== 0 && [6, 134].includes(instance)) this.active = 'shore'
    return this.changedTo(this.shoreBreakerLock ? 50 : 30)
  }

  protected changedTo(service: number | undefined): number | undefined {
    const before = this.#service
    this.#service = service
    return service === before ? undefined : service
  }
}
