/*
 * Turns the messages of an alternator's regulator into texts and numbers for display: battery
 * voltage and current, charging state and fault. Each handler overwrites its own fields from a
 * single message. They meet only in `current`: DC_SOURCE_STATUS_11 reads it to tell idle from
 * discharging, so that answer rests on the last DC_SOURCE_STATUS_1 before it.
 */
import type { CanData } from '../../common/can'
import { BatteryMonitor } from './BatteryMonitor'
import { milliamperes, NONE, signed, temperature, volts, warmth } from './dcSource'
import { numberOf } from './PowerBasics'

const states = [
  'Disable',
  'Not Charging',
  'Bulk',
  'Absorption',
  'Overcharge',
  'Equalize',
  'Float',
  'Constant Volt./Curr.',
]

const INTERNAL_ERROR = 'Wakespeed Internal Error'
const faultList: Record<number, string> = {
  0: 'None',
  1: 'Fault Present',
  12: 'Batt. Temp High',
  13: 'Batt. Volts High',
  14: 'Batt. Volts Low',
  15: 'Batt. Max Volts Exceeded',
  21: 'Alt. Temp High',
  22: 'Alt. RPM High',
  23: 'Alt. #2 Temp High',
  24: 'Alt. Temp High Ramping',
  41: 'FET Temp High',
  42: 'Required Sensor Missing',
  43: 'No Alt. Volt',
  44: 'Excessive Alt. Volt and Batt. Volt',
  45: 'Alt. Max Volt Exceeded',
  51: 'CAN Batt. Disconnect',
  52: 'CAN Batt. High Volt',
  53: 'Invalid Batt. Instance',
  54: 'Excess BMS to Aggregate',
  55: 'CAN AEBus Fault',
  56: 'Too Many Victron',
  57: 'CAN Batt. Disconnect Low Volt',
  58: 'CAN Batt. Disconnect High Current',
  59: 'CAN Batt. Disconnect High Temp',
  61: 'CAN Batt. Disconnect Low Temp',
  62: 'CAN Batt. Disconnect High Volt Limit',
  ...Object.fromEntries([81, 82, 83, 84, 85, 86, 87, 88, 89].map(number => [number, 'DC-DC Error'])),
  91: 'CAN BMS Sunc Lost',
  92: 'Forced to Idle',
  202: 'Primary Batt. DC-DC Over Volt',
  203: 'Primary Batt. DC-DC Under Volt',
  204: 'Secondary Batt. DC-DC Over Volt',
  205: 'Secondary Batt. DC-DC Under Volt',
  206: 'DC-DC Converter High Temp',
  207: 'DC-DC Misconfiguration',
}

/** What a device says of its faults while it has none. */
const WELL = 5
/** Of a DC source: it gives power, and it charges. */
const CHARGES = 0x14
const NO_DATA = 0xff

/** The regulator of an alternator, with the battery that this charges. */
export class Wakespeed extends BatteryMonitor {
  voltage = NONE as string
  /** Into the battery. */
  current = NONE as string
  chargeStatus = 'Idle'
  altOPStatus = 'Disable'
  faults = 'None'
  faultNum = 0
  /**
   * Kept as the bus counts it and converted on each read, so a change of the owner's unit shows
   * without a new message.
   */
  #temperature: number | undefined

  get temperature(): string | number {
    return temperature(this.#temperature, this.means.units) ?? NONE
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    this.voltage = volts(data)
    // The bus counts current out of the battery, so the sign is turned after rounding down: -12500
    // mA gives -13 and then "+13", while 12500 mA gives "-12".
    this.current = signed(-Math.floor(milliamperes(data) / 1000))
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    this.#temperature = warmth(data)
  }

  DC_SOURCE_STATUS_11(data: CanData): void {
    // A byte of all ones has both bits of CHARGES set and would pass for charging, so the last
    // status is kept instead.
    if (data[2] === NO_DATA) return
    // Both bits must be set; one alone doesn't count as charging.
    if ((data[2] & CHARGES) === CHARGES) this.chargeStatus = 'Charging'
    else this.chargeStatus = numberOf(this.current) === 0 ? 'Idle' : 'Discharging'
  }

  CHARGER_STATUS(data: CanData): void {
    this.altOPStatus = states[data[6]] ?? 'Unknown'
  }

  DM_RV(data: CanData): void {
    // An eleven-bit number: byte 3 holds the upper eight bits, the top of byte 4 the lower three.
    // Bytes 25 and 0x40 give 200 | 2 = 202.
    this.faultNum = (data[3] << 3) | (data[4] >> 5)
    // The status in byte 0 outranks the number, which stays in `faultNum` even when the text is
    // 'None'.
    this.faults = data[0] === WELL ? 'None' : (faultList[this.faultNum] ?? INTERNAL_ERROR)
  }
}
