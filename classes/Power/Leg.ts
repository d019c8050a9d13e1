import type { CanData } from '../../common/can'
import { numberOf, PowerBasics } from './PowerBasics'

/** One line of AC power as a transfer switch reports it. */
export class Leg {
  volts = '---'
  current = '---'
  frequency = '---'

  constructor(readonly refName: 'leg1' | 'leg2') {}

  read(data: CanData): void {
    const current = PowerBasics.getCurrent(data[4], data[3])
    this.volts = PowerBasics.getVolts(data[2], data[1])
    this.current = numberOf(current) <= -100 ? '---' : current
    this.frequency = PowerBasics.getFrequency(data[6], data[5])
  }
}
