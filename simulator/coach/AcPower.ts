import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { InverterCharger, instancesIn } from './InverterCharger'
import { fromAmperes, fromVolts, NONE } from './units'

/** As the transfer switch says which source feeds the coach. */
const sources = { generator: 0, shore: 1, none: 3 }
type Source = keyof typeof sources

/** The numbers of the two lines of each source, by the make of the transfer switch. */
const linesOf: Record<string, Record<Exclude<Source, 'none'>, number[]>> = {
  40450: { generator: [9, 137], shore: [25, 153] },
  40350: { generator: [9, 137], shore: [9, 137] },
  acPowerMonitor: { generator: [6, 134], shore: [6, 134] },
}

/** How the two lines of shore power go together, by the amperes of the pedestal: as one, against each other, not at all. */
const phases: Record<number, number> = { 30: 0x04, 50: 0x08, 0: 0x3c }

/** Shore power with the transfer switch, and how much flows where. */
export class AcPower implements Family {
  readonly address = 0x4f
  /** In amperes: what the pedestal gives to which the coach is connected. */
  shore: number
  readonly inverters: InverterCharger[]
  readonly #make: string
  /** One that reads its lines behind the inverter measures more. */
  readonly #hertz: number

  readonly messages: Message[] = [
    { dgn: DGN.ATS_STATUS, every: 5, onChange: true, data: () => [[1, sources[this.source]]] },
    { dgn: DGN.ATS_AC_STATUS_1, every: 0.5, data: () => this.#lines() },
    { dgn: DGN.ATS_AC_STATUS_3, every: 5, onChange: true, data: () => this.#phase() },
  ]

  constructor(readonly coach: Coach) {
    const { acPower, ...power } = coach.configuration.power
    this.shore = acPower.shoreBreakerSize
    this.#make = acPower.transferSwitch
    this.#hertz = 'readingsFrom' in power ? 62 : 60
    this.inverters = instancesIn(coach.configuration).map(instance => new InverterCharger(coach, instance))
  }

  get source(): Source {
    if (this.coach.generator.isRunning) return 'generator'
    return this.shore ? 'shore' : 'none'
  }

  /** Shore power is weaker at noon, when the whole campground cools. */
  get volts(): number {
    return { generator: 120, shore: 121 - 3 * this.coach.day.sun - this.amperes / 30, none: 0 }[this.source]
  }

  /** What the coach takes, on both lines together. */
  get amperes(): number {
    if (this.source === 'none') return 0
    return sum(this.inverters, ({ outlets, input }) => outlets + input) + this.coach.acLoads.amperes
  }

  /** The most that the coach may take. */
  get capacity(): number {
    return { generator: 60, shore: this.shoreCapacity, none: 0 }[this.source]
  }

  get shoreCapacity(): number {
    return Math.min(this.shore, this.coach.variables.get('shoreBreaker'))
  }

  /** What the outlets take from the house battery, in its amperes. */
  get inverting(): number {
    return sum(this.inverters, ({ inverting }) => inverting)
  }

  /** What the chargers give to the house battery; less than 0 where they help the shore power out. */
  get charging(): number {
    return sum(this.inverters, ({ charging }) => charging)
  }

  /** At the house battery, while it is charged. */
  get chargeVolts(): number | undefined {
    return this.inverters.find(({ stage }) => stage.volts)?.stage.volts
  }

  live(): void {
    for (const inverter of this.inverters) inverter.live()
  }

  /** Too much was on for too long. */
  trip(): void {
    this.coach.tell('a breaker trips')
    if (this.source === 'generator') this.coach.generator.run(false)
    else this.setShore(0)
  }

  setShore(amperes: number): void {
    this.shore = amperes
    if (amperes) this.coach.variables.set('shoreBreaker', amperes)
    this.coach.tell(`shore power ${amperes ? `${amperes} A` : 'off'}`)
  }

  #lines(): number[][] {
    const lines = this.source === 'none' ? [] : linesOf[this.#make][this.source]
    return lines.map(line => [line, ...acLine(this.volts, this.amperes / 2, this.#hertz), 0])
  }

  /** Only a power monitor speaks of shore power that isn't there. */
  #phase(): number[][] {
    if (this.#make === 'acPowerMonitor') return [[6, phases[this.shore]]]
    return this.source === 'shore' ? [[6, phases[this.shore]]] : []
  }
}

const sum = <Item>(items: Item[], amountOf: (item: Item) => number) =>
  items.reduce((total, item) => total + amountOf(item), 0)

/** Volts, amperes and hertz of a line; one without power has no frequency. */
export const acLine = (volts: number, amperes: number, hertz = 60): number[] => [
  ...fromVolts(volts),
  ...fromAmperes(amperes),
  ...(volts ? twoBytes(hertz * 128) : [NONE, NONE]),
]
