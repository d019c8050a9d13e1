import type { CanData } from '../../common/can'
import { NONE, percentUp } from './dcSource'
import { Wakespeed } from './Wakespeed'

/** A Renogy battery. It speaks as a Wakespeed regulator does, and knows its state of charge. */
export class Renogy extends Wakespeed {
  stateOfCharge: number | string = NONE

  override DC_SOURCE_STATUS_2(data: CanData): void {
    super.DC_SOURCE_STATUS_2(data)
    this.hearStateOfCharge()
    this.stateOfCharge = percentUp(data[4])
  }
}
