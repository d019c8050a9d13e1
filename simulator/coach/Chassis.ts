import type { Tell } from '../Tell'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

export class Chassis implements Family {
  readonly address = 0x21
  ignition = false
  parkBrake = true

  readonly messages: Message[] = [
    {
      dgn: DGN.CHASSIS_MOBILITY_STATUS,
      every: 1,
      onChange: true,
      data: () => [[0, 0xff, 0xff, 0xff, 0xfc | Number(this.parkBrake), 0xfc | Number(this.ignition)]],
    },
  ]

  constructor(readonly tell: Tell) {}

  set(part: 'ignition' | 'parkBrake', isOn: boolean): void {
    this[part] = isOn
    this.tell(part === 'ignition' ? `ignition ${isOn ? 'on' : 'off'}` : `park brake ${isOn ? 'set' : 'released'}`)
  }
}
