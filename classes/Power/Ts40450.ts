import type { Leg } from './Leg'
import { TransferSwitch } from './TransferSwitch'

/** It reports the lines of both sources, and only those of one count. */
export class Ts40450 extends TransferSwitch {
  override active = 'shore'

  determineLeg(instance: number): Leg | undefined {
    if (this.active === 'generator') return { 9: this.leg1, 137: this.leg2 }[instance]
    if (this.active === 'shore') return { 25: this.leg1, 153: this.leg2 }[instance]
    return undefined
  }
}
