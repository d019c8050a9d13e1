/*
 * Holds the ignition and the park brake as plain state that other devices read directly, the
 * awning's lock among them, and reports both in one message with an engine speed that follows the
 * ignition.
 */
import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** Eighths of a revolution per minute. The low byte is 0, by which some configurations know this message. */
const IDLE = 0x1600

export class Chassis implements Family {
  readonly address = 0x21
  ignition = false
  parkBrake = true

  readonly messages: Message[] = [
    {
      dgn: DGN.CHASSIS_MOBILITY_STATUS,
      every: 1,
      onChange: true,
      // Each flag fills the low two bits under six set ones: 0xfd is on, 0xfc off.
      data: () => [
        [
          ...twoBytes(this.ignition ? IDLE : 0),
          ...twoBytes(0),
          0xfc | Number(this.parkBrake),
          0xfc | Number(this.ignition),
        ],
      ],
      failed: () => [],
    },
  ]

  constructor(readonly coach: Coach) {}

  set(part: 'ignition' | 'parkBrake', isOn: boolean): void {
    this[part] = isOn
    this.coach.tell(part === 'ignition' ? `ignition ${isOn ? 'on' : 'off'}` : `park brake ${isOn ? 'set' : 'released'}`)
  }
}
