/*
 * Maps instances 9 and 137 to the two legs whichever source is active; other instances give
 * undefined.
 */
import type { Leg } from './Leg'
import { TransferSwitch } from './TransferSwitch'

export class Ts40350 extends TransferSwitch {
  override active = 'shore'

  determineLeg(instance: number): Leg | undefined {
    return { 9: this.leg1, 137: this.leg2 }[instance]
  }
}
