/*
 * An inverter whose firmware version comes as text and is kept on leg 1.
 */
import type { CanData } from '../../common/can'
import { Inverter } from './Inverter'

export class ProgressiveDynamics extends Inverter {
  override readonly name = 'Progressive Dynamics'

  /** The fifth packet begins with the version, "v2.14". */
  override INVERTER_FIRMWARE([packet, ...text]: CanData): void {
    // Bytes 1 to 5; "v2.14" is stored as "2.14".
    const version = String.fromCharCode(...text.slice(0, 5))
    if (packet === 5 && version.startsWith('v')) this.leg1._icFirmwareRev = version.slice(1)
  }
}
