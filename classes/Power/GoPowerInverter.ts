/*
 * Reads the incoming AC power and the firmware version in its own way, and leaves the rest to the
 * base class.
 */
import type { CanData } from '../../common/can'
import { Inverter } from './Inverter'

export class GoPowerInverter extends Inverter {
  override readonly name = 'GoPower'

  override CHARGER_AC_STATUS_1(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    // A high byte of 0 means under 256 counts, shown as no input. With a low byte of 20, the last
    // readings stay.
    if (leg && data[2] === 0) Object.assign(leg.in, { _volts: '0.0', _frequency: '0.0' })
    else if (data[1] !== 20) super.CHARGER_AC_STATUS_1(data)
  }

  /** The third packet ends with the version, "1.23". */
  override INVERTER_FIRMWARE([packet, ...text]: CanData): void {
    // Byte 0 is already split off, so this text starts at byte 4 of the packet.
    const version = String.fromCharCode(...text.slice(3))
    if (packet === 3 && version[1] === '.') this.leg1._icFirmwareRev = version
  }
}
