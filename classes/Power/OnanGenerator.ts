import { bits, countAt, countIn, u16 } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import { HvacUtilities, type Units } from '../../common/HvacUtilities'
import type { AcPower, OnanOutput } from './Power'

interface FaultText {
  /** "FC: 45", as its manual has it. */
  code: string
  name: string
  description: string
}

/** By part and kind of failure, as app/json/onanFaults.json has them. */
export type OnanFaults = Record<string, Record<string, FaultText> | undefined>

const noFault = {
  code: '00',
  name: 'No Fault',
  description: 'None',
  lamp1: 'Off',
  lamp2: 'Off',
  spn: '000',
  fmi: '0',
  conversionMethod: 0,
  occurrences: 0,
}

const [GREY, GREEN, RED] = ['rgba(0,0,0,0.4)', 'rgb(36, 142, 47)', 'rgb(255, 65, 23)']
const states: Record<number, [text: string, color: string]> = {
  1: ['Stopped', GREY],
  2: ['Transit', GREY],
  3: ['Starting', GREEN],
  4: ['Running', GREEN],
  5: ['Priming', GREEN],
  6: ['Fault', RED],
  8: ['Test Mode', GREY],
}
const fuels: Record<number, string> = { 1: 'Gas', 5: 'LPG' }
const partStates = ['Inactive', 'Active', 'Error', 'Not available']
/** What a fault message lights, by pairs of bits. */
const lamps = ['Protect Lamp', 'Amber Warning Lamp', 'Red Stop Lamp', 'Malfunction Indicator Lamp']

const NONE = '---'
const NO_DATA = 0xff

/** The inverter of the generator is too hot, in °C. */
const TOO_HOT = 90
/** The ends of a scale, in degrees. */
const [LEFT, RIGHT] = [-90, 90]
/** How many speeds make a mean. */
const SPEEDS = 75

/** An Onan generator. What it gives is in `onan` of the AC power. */
export class OnanGenerator {
  faults: OnanFaults = {}
  generatorTextColor = GREY
  /** In turns a minute. */
  rpmSpeed: number | string = NONE
  batteryVoltage: number | string = NONE
  railVoltage: number | string = NONE
  gasType = 'Unknown'
  /** In kPa. */
  manifoldPressure: number | string = NONE
  fuelPumpStatus = partStates[0]
  starterStatus = partStates[0]
  liftPumpStatus = partStates[0]

  currentFault = noFault
  /** The latest first. */
  readonly prevFaultList: Pick<FaultText, 'code' | 'name'>[] = Array(5).fill(noFault)
  /** The owner is told of the fault. */
  showWarning = false
  /** He has read it: it comes back only with another fault. */
  warningReset = false
  /** The owner is told that the inverter is too hot. */
  inverterTempWarning = false

  readonly #output: OnanOutput = { volts: NONE, current: NONE, frequency: NONE, genLoad: NONE }
  // In °C, where they are known
  #inverterTemp: number | undefined
  #oilTemp: number | undefined
  #manifoldTemp: number | undefined
  #isTooHot = false
  #speeds: number[] = []
  /** Who has told of the fault: other devices use the same message. */
  #faultSender: number | undefined
  /** The packets in which the previous faults come. */
  readonly #longMessage: number[] = []

  constructor(
    readonly acPower: AcPower,
    readonly units: Units,
  ) {
    acPower.onan = this.#output
  }

  get inverterTempText(): string {
    return this.#textOf(this.#inverterTemp, 0)
  }

  get oilTempText(): string {
    return this.#textOf(this.#oilTemp, 1)
  }

  get manifoldTempText(): string {
    return this.#textOf(this.#manifoldTemp, 0)
  }

  /** In the owner's unit, which has decimals only in °C. */
  #textOf(celsius: number | undefined, decimals: number): string {
    const isCelsius = this.units.tempUnits === 'Celsius'
    const unit = isCelsius ? '°C' : '°F'
    if (celsius === undefined) return `${NONE} ${unit}`
    return `${isCelsius ? celsius.toFixed(decimals) : Math.floor(HvacUtilities.convertToFahrenheit(celsius))} ${unit}`
  }

  /** Where the needles point, in degrees from upright. The scale of the speed ends at 3200. */
  get rpmNeedlePosition(): number {
    const mark = Number(this.rpmSpeed) / 32
    if (mark >= 100) return RIGHT
    return mark > 63 ? LEFT + (mark - 62) * 4.649142105263158 : LEFT
  }

  get tempNeedlePosition(): number {
    return Math.min(LEFT + (this.#inverterTemp ?? 0) * 1.8, RIGHT)
  }

  // Statuses

  ONAN_GENERATOR_STATUS([state, , load]: CanData): void {
    const [text, color] = states[state] ?? states[1]
    this.acPower.genText = text
    this.generatorTextColor = color
    this.#output.genLoad = countIn(load) ?? NONE
  }

  ONAN_GENERATOR_HOURS(data: CanData): void {
    this.acPower.ags ??= {}
    this.acPower.ags.genRunTimeHours = twentieths(data, 0) ?? '--'
  }

  ONAN_ACPOWER_STATUS(data: CanData): void {
    this.setGeneratorAcVoltage(u16(data, 2))
    this.setGeneratorFrequency(u16(data, 4))
    this.setGeneratorAcCurrent(u16(data, 6))
  }

  ONAN_BATTERY_VOLTAGE_STATUS(data: CanData): void {
    this.batteryVoltage = twentieths(data, 4) ?? NONE
  }

  /** It comes so often that listening to it drains the battery of the coach. */
  ONAN_GENERATOR_RPM_STATUS(data: CanData): void {
    const speed = countAt(data, 3)
    if (speed === undefined) return
    if (this.#speeds.length === 0) console.error('ONAN_GENERATOR_RPM_STATUS drains the batteries: use DGN 1FACB')
    this.#speeds.push(speed)
    if (this.#speeds.length < SPEEDS) return
    this.rpmSpeed = Math.round(this.#speeds.reduce((sum, speed) => sum + speed) / SPEEDS)
    this.#speeds = []
  }

  ONAN_GENERATOR_GAS_TYPE_STATUS(data: CanData): void {
    this.gasType = fuels[data[6]] ?? 'Unknown'
  }

  ONAN_INTAKE_EXHAUST_CONDITIONS([, halves, temperature]: CanData): void {
    const pressure = countIn(halves)
    this.manifoldPressure = pressure === undefined ? NONE : pressure * 2
    this.#manifoldTemp = celsius(temperature)
  }

  ONAN_INVERTER_TEMPERATURE([, , temperature]: CanData): void {
    this.#inverterTemp = celsius(temperature)
    if (countIn(temperature) === undefined) return
    const isTooHot = Number(this.#inverterTemp) >= TOO_HOT
    // Once the owner has closed the warning, it stays closed until the inverter has cooled down.
    if (isTooHot !== this.#isTooHot) this.inverterTempWarning = isTooHot
    this.#isTooHot = isTooHot
  }

  ONAN_PUMP_STATUSES([parts]: CanData): void {
    this.fuelPumpStatus = partStates[bits(parts, 0, 2)]
    this.starterStatus = partStates[bits(parts, 2, 2)]
    this.liftPumpStatus = partStates[bits(parts, 4, 2)]
  }

  ONAN_DCRAIL_VOLTAGE(data: CanData): void {
    const count = countAt(data, 2)
    this.railVoltage = count === undefined ? NONE : Math.floor(count / 20)
  }

  /** What a panel needs most: byte 1 says what it is. */
  processOnanMessage(data: CanData): void {
    const count = u16(data, 4)
    const [, type, , , low, high] = data
    if (type === 0 && low !== NO_DATA && high !== NO_DATA) this.rpmSpeed = count
    if (type === 2) this.setGeneratorAcVoltage(count)
    if (type === 3) this.setGeneratorFrequency(count)
    if (type === 4) this.setGeneratorAcCurrent(count)
    if (type === 5) this.setOilTemp(count)
  }

  setGeneratorAcVoltage(volts: number): void {
    this.#output.volts = upTo(999, volts)
  }

  setGeneratorFrequency(hertz: number): void {
    this.#output.frequency = upTo(99, hertz)
  }

  setGeneratorAcCurrent(amperes: number): void {
    this.#output.current = upTo(99, amperes)
  }

  setOilTemp(count: number): void {
    const degrees = count / 32 - 273
    this.#oilTemp = degrees >= 0 && degrees <= 700 ? degrees : undefined
  }

  // Faults

  /** Two bytes of lamps, then part, kind of failure, and how often. */
  ONAN_ACTIVE_FAULT_STATUS(data: CanData, { SA }: Pick<CanRxFrame, 'SA'>): void {
    const [lamp1, lamp2, low, middle, high, count] = data
    const spn = partKey(low, middle, high)
    const fmi = String(bits(high, 0, 5))
    const text = this.faults[spn]?.[fmi]
    if (!text) {
      if (SA === this.#faultSender) this.#endFault()
      return
    }
    const isOther = text.name !== this.currentFault.name
    this.#faultSender = SA
    this.currentFault = {
      ...text,
      lamp1: lampOf(lamp1),
      lamp2: lampOf(lamp2),
      spn,
      fmi,
      conversionMethod: bits(count, 7, 1),
      occurrences: bits(count, 0, 7),
    }
    if (isOther) this.warningReset = false
    this.showWarning = !this.warningReset
  }

  #endFault(): void {
    this.currentFault = noFault
    this.releaseWarning()
  }

  /** Closes what the owner is told of the fault; for good, if he has read it. */
  releaseWarning(warningReset = false): void {
    this.warningReset = warningReset
    this.showWarning = false
  }

  /** In three packets come two bytes of lamps, and the previous faults of four bytes each. */
  LONG_MESSAGE_DATA([packet, ...bytes]: CanData): void {
    if (packet < 1 || packet > 3) return
    for (const [i, byte] of bytes.entries()) this.#longMessage[(packet - 1) * 7 + i] = byte
    for (const i of this.prevFaultList.keys()) {
      const [low = 0, middle, high] = this.#longMessage.slice(2 + 4 * i)
      // Each is read with the packet that holds its third byte.
      const isComplete = Math.floor((4 + 4 * i) / 7) === packet - 1
      const text = isComplete && this.faults[partKey(low, middle, high)]?.[bits(high, 0, 5)]
      if (text) this.prevFaultList[i] = text
    }
  }
}

/** The number of a part as the table of faults has it: three hex numbers in a row, the highest three bits first. */
const partKey = (low: number, middle: number, high: number) =>
  [bits(high, 5, 3), middle, low].map(byte => byte.toString(16)).join('')

const lampOf = (lit: number) => lamps.find((_, i) => bits(lit, 2 * i, 2) > 0) ?? 'Off'

const upTo = (most: number, count: number) => (count <= most ? count : NONE)

/** With one decimal, the rest cut off. */
function twentieths(data: CanData, at: number): number | undefined {
  const count = countAt(data, at)
  return count && Math.floor(count / 2) / 10
}

/** Below zero it is not told. */
function celsius(byte: number): number | undefined {
  return byte < 40 || countIn(byte) === undefined ? undefined : byte - 40
}
