import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { inPackets } from './longMessages'
import { fromCelsius, fromVolts, fromWholeCelsius, NONE } from './units'

/** By its stage: what it does, as it says it. */
const states = {
  stopped: 1,
  stopping: 2,
  preheating: 3,
  cranking: 3,
  starting: 3,
  warming: 3,
  running: 4,
  priming: 5,
  failed: 6,
}

/** Its faults by their codes: the part, and how it fails. */
const faults: Record<number, [part: number, failure: number]> = {
  1: [175, 0],
  4: [1675, 14],
  6: [98, 1],
  12: [2444, 0],
  13: [2444, 1],
  14: [2436, 0],
  15: [2436, 1],
  19: [51, 2],
  25: [8890, 0],
  26: [8890, 1],
  27: [589, 2],
  29: [168, 0],
  31: [190, 0],
  32: [1675, 8],
  34: [9206, 0],
  35: [234, 13],
  36: [190, 11],
  38: [2448, 0],
  45: [190, 2],
  49: [51, 0],
  52: [1440, 14],
  53: [175, 2],
  54: [105, 2],
  56: [102, 2],
  67: [2448, 6],
  81: [3353, 4],
  82: [6814, 2],
}

const RED_LAMP = 0x10
const GASOLINE = 1

/** In degrees Celsius: by how much its inverter gets warmer than the weather at full load, and how fast in an hour. */
const INVERTER = 70
const PACE = 6

/** What an Onan generator tells beyond the usual: of its engine, its inverter and its faults. */
export class OnanGenerator implements Family {
  readonly address = 0x41
  /** Of its inverter, in degrees Celsius. */
  temperature = 20
  /** The codes of its faults, the latest first. */
  history = [36, 4]

  readonly messages: Message[] = [
    { dgn: DGN.ONAN_GENERATOR_STATUS, every: 1, onChange: true, data: () => [this.#status()] },
    { dgn: DGN.ONAN_GENERATOR_HOURS, every: 10, data: () => [twoBytes(this.coach.generator.minutesRun / 3)] },
    { dgn: DGN.ONAN_ACPOWER_STATUS, every: 1, data: () => from(2, this.#output.flatMap(twoBytes)) },
    {
      dgn: DGN.ONAN_BATTERY_VOLTAGE_STATUS,
      every: 5,
      data: () => from(4, fromVolts(this.coach.batteries.chassis.volts)),
    },
    { dgn: DGN.ONAN_GENERATOR_GAS_TYPE_STATUS, every: 30, data: () => from(6, [GASOLINE]) },
    {
      dgn: DGN.ONAN_INTAKE_EXHAUST_CONDITIONS,
      every: 5,
      data: () => from(1, [50, fromWholeCelsius(this.coach.day.temperature)]),
    },
    { dgn: DGN.ONAN_INVERTER_TEMPERATURE, every: 5, data: () => from(2, [fromWholeCelsius(this.temperature)]) },
    { dgn: DGN.ONAN_PUMP_STATUSES, every: 1, onChange: true, data: () => [[this.#pumps]] },
    { dgn: DGN.ONAN_DCRAIL_VOLTAGE, every: 5, data: () => from(2, fromVolts(this.#railVolts)) },
    { dgn: DGN.DEVICE_DATA_STATUS, every: 1, data: () => this.#deviceData() },
    { dgn: DGN.DM_RV, every: 5, onChange: true, data: () => [this.#activeFault()] },
    { dgn: DGN.PRODUCT_TEXT, every: 10, data: () => this.#previousFaults() },
  ]

  constructor(readonly coach: Coach) {}

  /** It stops with one of its faults, until it is mended. */
  fail(code: number): void {
    if (!(code in faults)) throw new Error(`It has the faults ${Object.keys(faults).join(', ')}`)
    this.history = [code, ...this.history].slice(0, 5)
    this.coach.faults.fail('GENERATOR_STATUS_1')
  }

  age(hours: number): void {
    const { day, generator } = this.coach
    const wanted = day.temperature + (INVERTER * generator.load) / 100
    this.temperature += (wanted - this.temperature) * Math.min(1, PACE * hours)
  }

  /** Volts, hertz and amperes. */
  get #output(): number[] {
    const { acPower, generator } = this.coach
    return generator.isRunning ? [acPower.volts, 60, acPower.amperes] : [0, 0, 0]
  }

  get #railVolts(): number {
    return this.coach.generator.isRunning ? 200 : 0
  }

  /** It turns faster the more it has to give. */
  get #speed(): number {
    const { isRunning, load } = this.coach.generator
    return isRunning ? 2200 + 12 * load : 0
  }

  /** Two bits each for the fuel pump, the starter and the lift pump. */
  get #pumps(): number {
    const { isRunning, stage } = this.coach.generator
    return Number(isRunning) * 0b010001 + Number(stage === 'cranking') * 0b010101
  }

  #status(): number[] {
    const { load, stage } = this.coach.generator
    return [states[stage], NONE, Math.round(load)]
  }

  /** What a panel asks for most, each by its number: speed, DC rail, volts, hertz, amperes, temperature of the oil. */
  #deviceData(): number[][] {
    const values = [
      ...[this.#speed, this.#railVolts, ...this.#output].map(twoBytes),
      fromCelsius(this.temperature + 20),
    ]
    return values.map((value, i) => [0, i, NONE, NONE, ...value])
  }

  /** Lamps, part, failure and how often. */
  #activeFault(): number[] {
    const hasFailed = this.coach.generator.stage === 'failed'
    return hasFailed ? [RED_LAMP, 0, ...faultBytes(this.history[0])] : [0, 0, 0, 0, 0, 0]
  }

  #previousFaults(): number[][] {
    return inPackets([0, 0, ...this.history.flatMap(faultBytes)]).slice(0, 3)
  }
}

/** A reading that begins at this byte. */
const from = (place: number, reading: number[]) => [[...Array<number>(place).fill(NONE), ...reading]]

/** The highest bits of the part share a byte with the failure. */
function faultBytes(code: number): number[] {
  const [part, failure] = faults[code]
  return [...twoBytes(part), ((part >> 16) << 5) | failure, 1]
}
