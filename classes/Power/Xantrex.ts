/*
 * Decodes two settings messages of an inverter into words and volts for display.
 */
import { bits, u16 } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { Inverter } from './Inverter'

export class Xantrex extends Inverter {
  override readonly name: string = 'Xantrex'
  /** In volts: with a low battery it waits for these. */
  recoveryLevel: number | string = '--'
  overloadFaultRecovery = 'Unknown'
  audibleAlarm = 'Unknown'
  transferMode = 'Unknown'

  override XANTREX_PROPRIETARY_DGN([, , settings]: CanData): void {
    // Each setting takes two bits, and any value but 0 picks the first word.
    this.overloadFaultRecovery = bits(settings, 6, 2) ? 'Auto' : 'Manual'
    this.audibleAlarm = bits(settings, 4, 2) ? 'On' : 'Off'
    this.transferMode = bits(settings, 2, 2) ? 'UPS' : 'Appliance'
  }

  override INVERTER_CONFIGURATION_STATUS_3(data: CanData): void {
    // Counts of 0.05 V, rounded up to a tenth: 251 gives 126 and then 12.6. Results above 16 V,
    // among them a field of all ones, read as 'Off'.
    const volts = Math.trunc((u16(data, 4) + 1) / 2) / 10
    this.recoveryLevel = volts > 16 ? 'Off' : volts
  }
}

/** It has no settings that are shown. */
export class Xantrex3000 extends Xantrex {
  override readonly name = 'Xantrex3000'
}
