import type { CanData } from '../../common/can'
import { Inverter } from './Inverter'

/** By the codes that they report. */
const models: Record<number, string> = {
  6: 'MM612',
  7: 'MM612 - AE',
  8: 'MM1212',
  9: 'MMS1012',
  10: 'MM1012E',
  11: 'MM1512',
  12: 'MMS912E',
  13: 'MMA1212',
  14: 'MMSA1012',
  15: 'ME1512',
  20: 'ME2012',
  21: 'RD2212',
  25: 'ME2512',
  30: 'ME3112',
  35: 'MS2012',
  36: 'MS1512E',
  40: 'MS2x12E',
  43: 'MSH3012RV',
  44: 'MSH3012M',
  45: 'MS2812',
  47: 'MS2712E',
  53: 'MM1324E',
  54: 'MM1524',
  55: 'RD1824',
  59: 'RD2624E',
  63: 'RD2824',
  69: 'RD4024E',
  74: 'RD3924',
  89: 'MS4124PE',
  90: 'MS4124E',
  91: 'MS2024',
  102: 'MSH4024D',
  103: 'MSH4024M',
  104: 'MSH4024RE',
  105: 'MS4024',
  106: 'MS4024AE',
  107: 'MS4024PAE',
  111: 'MS4448AE',
  112: 'MS3748AEJ',
  114: 'MS4048',
  115: 'MS4448PAE',
  116: 'MS3748PAEJ',
  117: 'MS4348PE',
}

/** Where the packets of its text have the three digits of the bridge's version, and what each may be. */
const bridgeDigits = [
  { packet: 4, byte: 5, digit: /[0-2]/ },
  { packet: 4, byte: 7, digit: /[0-9]/ },
  { packet: 5, byte: 1, digit: /[0-9]/ },
]

export class Magnum extends Inverter {
  override readonly name = 'Magnum'
  /** The firmware of what joins it to the bus. */
  override _bridgeFirmware = '0.00'

  /** Byte 0 is the unit, as 0x10 or 0x20. */
  override MAGNUM_PROPRIETARY_DGN([unit, model, firmware]: CanData): void {
    const named = { 16: this.leg1, 32: this.leg2 }[unit]
    if (!named) console.error('Could not identify inverter leg.')
    const leg = named ?? this._getCurrentLeg(unit)
    if (leg) Object.assign(leg, { _icFirmwareRev: firmware / 10, _icModel: models[model] })
  }

  override INVERTER_FIRMWARE(packet: CanData): void {
    const digits = this._bridgeFirmware.replace('.', '').split('')
    for (const [i, place] of bridgeDigits.entries()) {
      const character = String.fromCharCode(packet[place.byte])
      if (packet[0] === place.packet && place.digit.test(character)) digits[i] = character
    }
    this._bridgeFirmware = `${digits[0]}.${digits[1]}${digits[2]}`
  }
}
