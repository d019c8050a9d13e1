/*
 * Turns a relay server's report of unknown shape into one entry per device, keyed by source
 * address. The product list decides which devices appear, and the error list only adds to them.
 * Each fault arrives as a list of values, which becomes a named record with its failure code,
 * device address and time put into words. Input of the wrong shape is skipped or left undefined
 * rather than raising an error, and no state is kept between calls.
 */
import { isRecord, registry } from '../../common/records'

/** What a device is, and the faults that it reports, under keys of the sender's choosing. */
export interface DeviceFaultReport {
  /** Make, model, serial number and unit number. */
  ProductInfo: unknown[] & { SA: string }
  /**
   * Undefined when the report has no record of faults for this device; empty when it has one but
   * none of its faults could be read.
   */
  ErrorList: Record<string, { currentData: FaultRecord }> | undefined
}

/**
 * The fields typed unknown are passed on as the sender gave them, so whoever reads them must check
 * them first.
 */
interface FaultRecord {
  op1: unknown
  op2: unknown
  /** The lamps. */
  yellow: unknown
  red: unknown
  spn: unknown
  /** How it fails, in words. */
  fmi: string | undefined
  occurenceCnt: unknown
  /** The kind of device. */
  DSA: string | undefined
  DSAExt: unknown
  SA: unknown
  /** "14:20:05  2027-01-31", in UTC. */
  timestamp: string
}

/**
 * The position in this list is the failure code, so an entry put in or taken out shifts the
 * meaning of those after it. The texts written out cover 0 to 19, the filler 20 to 30, and the
 * last one is 31.
 */
const failureModes = [
  'Datum value above normal range',
  'Datum value below normal range',
  'Datum value erratic or invalid',
  'Short circuit to high voltage (or complete sensor input failure)',
  'Short circuit to low voltage (or complete sensor input failure)',
  'Open circuit, or output current below normal',
  'Grounded circuit, or output current above normal',
  'Mechanical device not responding',
  'Datum value showing error of frequency, pulse width, or period',
  'Datum not updating at proper rate',
  'Datum value fluctuating at abnormal rate',
  'Failure not identifiable',
  'Bad intelligent RV-C node',
  'Calibration required',
  "'None of the above' (use sparingly!)",
  'Datum valid but above normal operational range (least severe)',
  'Datum valid but above normal operational range (moderately severe)',
  'Datum valid but below normal operational range (least severe)',
  'Datum valid but below normal operational range (moderately severe)',
  'Received invalid network datum',
  ...new Array<string>(11).fill('Reserved'),
  'Failure mode not available',
]

/** The kinds of devices by the last of their default source addresses; a row without a kind is a gap. */
const deviceKinds: [last: number, kind?: string][] = [
  [0, 'Engine'],
  [1, 'Chassis Components'],
  [2, 'Turbocharger'],
  [3, 'Transmission'],
  [4, 'Chassis Components'],
  [5, 'Shift Console'],
  [63, 'Chassis Components'],
  [64, 'Generator'],
  [65, 'Genstart Controller'],
  [67, 'Inverter'],
  [68, 'Control Panel'],
  [70, 'Battery State of Charge'],
  [71, 'Chassis Battery S.O.C.'],
  [72, 'Water/Waste Tank System'],
  [73, 'LPG Tank System'],
  [75, 'Converter'],
  [76, 'Charge Controller'],
  [77, 'AC Load Monitor / Controller'],
  [78, 'AC Fault Protection System'],
  [79, 'Transfer Switch'],
  [80, 'Weather Station'],
  [81, 'Hydraulic System Controller'],
  [82, 'Hydraulic Leveling System'],
  [83, 'Air Leveling System'],
  [87, 'Slide Room'],
  [93, 'Thermostat'],
  [96, 'Conventional Furnace'],
  [99, 'Aux. Heat (e.g. Tile Heat)'],
  [100, 'Hydronic Furnace'],
  [102, 'Water Heater'],
  [106, 'Air Conditioners'],
  [107, 'Refrigerator'],
  [108, 'Aux. Refer (Wine Cooler)'],
  [109, 'Aux. Freezer'],
  [110, 'Ice Maker'],
  [111, 'Stove'],
  [114, 'Audio Entertainment'],
  [117, 'Video Entertainment'],
  [119, 'TV Lift'],
  [125, 'Gas Detectors'],
  [126, 'Active Air Suspension'],
  [127, 'Water Pump'],
  [128, 'Tank Autofill'],
  [129, 'Waste Dump'],
  [130, 'Safety/Security Video System'],
  [131, 'DC Load Control / DC Dimmer'],
  [132, 'DC Input / Keypad'],
  [143],
  [159, 'Controls and Displays'],
  [223],
  [239, 'Entertainment Systems'],
  [248],
  [249, 'Service Tool'],
  [250],
  [251, 'Data Logger'],
  [252, 'Chassis Bridge'],
  [253, 'Generic Network Bridge'],
]

/** The faults of every device that the relay server names in its report, by source address. */
export function readFaultReport(report: unknown): Record<string, DeviceFaultReport> {
  const devices = registry<DeviceFaultReport>()
  const { productList, errorList } = isRecord(report) ? report : {}
  // Errors without a product list yield an empty result, as devices are found through that list
  // alone.
  if (!isRecord(productList)) return devices
  for (const [SA, product] of Object.entries(productList)) {
    if (!Array.isArray(product)) continue
    // Both branches copy the list, so the report itself stays unchanged. An empty first element is
    // dropped: ['', 'A', 'B'] becomes ['A', 'B']. SA is a property on the array, not an element,
    // so it doesn't count in the length and JSON.stringify would omit it.
    const ProductInfo = Object.assign(product[0] === '' ? product.slice(1) : [...product], { SA })
    // The addresses are the sender's keys, so one such as "constructor" must not find an inherited
    // member.
    const faults = isRecord(errorList) && Object.hasOwn(errorList, SA) ? errorList[SA] : undefined
    devices[SA] = { ProductInfo, ErrorList: isRecord(faults) ? readFaults(faults) : undefined }
  }
  return devices
}

function readFaults(faults: Record<string, unknown>): DeviceFaultReport['ErrorList'] {
  const read: DeviceFaultReport['ErrorList'] = registry()
  for (const [key, fault] of Object.entries(faults)) {
    if (isRecord(fault) && Array.isArray(fault.currentData)) {
      // The named record must come after the spread, or the raw list would overwrite it.
      read[key] = { ...fault, currentData: readFault(fault.currentData) }
    }
  }
  return read
}

function readFault(data: unknown[]): FaultRecord {
  // Values are told apart by position alone; those that a shorter list lacks are undefined.
  const [op1, op2, yellow, red, spn, fmi, occurenceCnt, DSA, DSAExt, SA, time] = data
  // A device takes the first row whose upper bound reaches its address: 66 gives 'Inverter' from
  // row 67, while 140 falls in the gap that ends at 143 and gives undefined. A missing time
  // becomes NaN, since Number(null) would be 0 and show as 1970.
  return {
    op1,
    op2,
    yellow,
    red,
    spn,
    fmi: failureModes[Number(fmi)],
    occurenceCnt,
    DSA: deviceKinds.find(([last]) => Number(DSA) <= last)?.[1],
    DSAExt,
    SA,
    timestamp: timeText(new Date(Number(time ?? Number.NaN))),
  }
}

function timeText(time: Date): string {
  // toISOString throws on an invalid date, so this check has to come first.
  if (Number.isNaN(time.getTime())) return ''
  const [date, clock] = time.toISOString().split('T')
  // Eight characters keep "14:20:05" of "14:20:05.000Z".
  return `${clock.slice(0, 8)}  ${date}`
}
