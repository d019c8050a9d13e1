import { fourBytes, fromText, twoBytes } from '../bytes'
import { Answers } from './Answers'
import { PRIORITY } from './Batteries'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import { type Family, type Message, WELL } from './Family'
import { inPackets } from './longMessages'
import { fromAmperes, fromCelsius, fromExactAmperes, fromVolts, fromWholeCelsius, NONE } from './units'

/** In amperes of the house battery: what the panels of a charger give at noon. Theirs are fewer, at so many volts. */
const NOON = 20
const PANEL_VOLTS = 36
/** What a charger does. */
const [RESTS, BULK, FLOAT] = [1, 2, 6]
const THREE_STAGES = 2
/** It has a sensor for the temperature of the battery, and follows no other charger. */
const SENSOR = 0x01
/** The kind of the battery, in the high bits of the same byte. */
const LITHIUM = 0x30
const ERROR = 0x14
/** On how many days it has worked. */
const DAYS = 412
/** What a full battery gets. */
const NOTHING = [...fromVolts(13.2), ...fromAmperes(0)]
const ratedOutput = [...fromVolts(15), ...fromAmperes(30)]
const ratedInput = [...fromVolts(50), ...fromAmperes(30), ...twoBytes(500)]

/** Chargers that give the house battery what the sun gives them. Those that fail give nothing. */
abstract class SolarChargers implements Family {
  abstract readonly address: number
  abstract readonly messages: Message[]
  protected isWell = true

  constructor(
    readonly coach: Coach,
    readonly count = 1,
  ) {
    coach.batteries.panels += NOON * count
  }

  live(): void {
    const isWell = !this.coach.faults.failureOf(this.address, this.messages)
    if (isWell !== this.isWell) this.coach.batteries.panels += (isWell ? NOON : -NOON) * this.count
    this.isWell = isWell
  }

  /** What each gives to the battery now. */
  protected get amperes(): number {
    const { panels, sources } = this.coach.batteries
    return this.isWell && panels > 0 ? (sources.sun * NOON) / panels : 0
  }

  protected get state(): number {
    if (this.amperes === 0) return RESTS
    return this.coach.batteries.charge < 1 ? BULK : FLOAT
  }

  /** Volts and amperes at the battery. */
  protected get output(): number[] {
    return [...fromVolts(this.coach.batteries.volts), ...fromAmperes(this.amperes)]
  }

  protected get panelAmperes(): number {
    return (this.amperes * this.coach.batteries.volts) / PANEL_VOLTS
  }

  protected get panelVolts(): number {
    return this.coach.day.sun > 0 ? PANEL_VOLTS : 0
  }

  protected get input(): number[] {
    return [...fromVolts(this.panelVolts), ...fromAmperes(this.panelAmperes)]
  }

  protected get warmth(): number {
    return Math.round(this.coach.day.temperature)
  }

  protected readonly health: Message = {
    dgn: DGN.DM_RV,
    every: 5,
    onChange: true,
    data: () => [[WELL, this.address]],
    failed: () => [ERROR, this.address],
  }
}

/** One of 30 A by Go Power!. Its second battery is full. */
abstract class GoPowerCharger extends SolarChargers {
  abstract readonly number: number
  abstract readonly serialNumber: string
  /** In ampere-hours: what the house battery got today and on each day before. */
  days = [0, 92, 118, 104, 87, 110, 95]
  /** In kWh: all that it got so far. */
  generation = 320
  #hour = 0
  readonly #settings = new Answers(DGN.SOLAR_CONFIG_STATUS)
  readonly #identity = new Answers(DGN.PRODUCT_TEXT)

  readonly messages: Message[] = [
    this.health,
    this.#settings,
    this.#identity,
    {
      dgn: DGN.SOLAR_CONTROLLER_STATUS,
      every: 5,
      onChange: true,
      data: () => this.#outputs(output => [...output, NONE, output === NOTHING ? RESTS : this.state]),
    },
    {
      dgn: DGN.SOLAR_CONTROLLER_BATTERY_STATUS,
      every: 1,
      data: () => this.#outputs(output => [NONE, NONE, ...output, fromWholeCelsius(this.warmth)]),
    },
    { dgn: DGN.SOLAR_CONTROLLER_ARRAY_STATUS, every: 1, data: () => [[this.#house, ...this.input]] },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS_2, every: 30, data: () => [[this.#house, ...ratedOutput]] },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS_3, every: 30, data: () => [[this.#house, ...ratedInput]] },
    {
      dgn: DGN.SOLAR_CONTROLLER_STATUS_4,
      every: 10,
      data: () => [[this.#house, ...this.days.slice(0, 3).flatMap(twoBytes)]],
    },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS_5, every: 10, data: () => [[this.#house, ...this.#sums()]] },
    {
      dgn: DGN.SOLAR_CONTROLLER_STATUS_6,
      every: 10,
      data: () => [[this.#house, ...twoBytes(DAYS), ...fromCelsius(this.warmth + 10)]],
    },
    { dgn: DGN.SOLAR_EQUALIZATION_STATUS, every: 30, data: () => [[this.#house, NONE, NONE, NONE, 12]] },
  ]

  get commands(): Family['commands'] {
    return {
      [DGN.SOLAR_CONFIG_COMMAND]: ([battery]) => this.#tellSettings(battery),
      [DGN.REQUEST + this.address]: ([low]) => {
        if (low === 0xb2) this.#tellSettings()
        if (low === 0xeb) this.#identity.give(...inPackets(fromText(`GoPower*GP-RVC-30-MPPT*${this.serialNumber}*`)))
      },
    }
  }

  age(hours: number): void {
    const { hour } = this.coach.day
    if (hour < this.#hour) this.days = [0, ...this.days.slice(0, 6)]
    this.#hour = hour
    this.days[0] += this.amperes * hours
    this.generation += (this.amperes * this.coach.batteries.volts * hours) / 1000
  }

  /** Of one battery, or of both if none is named. */
  #tellSettings(wanted = 0): void {
    const batteries = [this.#house, this.#house + 1].filter(battery => [0, battery].includes(wanted))
    const settings = [THREE_STAGES, 0, SENSOR | LITHIUM, ...twoBytes(400), NONE, 30]
    this.#settings.give(...batteries.map(battery => [battery, ...settings]))
  }

  /** The number of its first battery. */
  get #house(): number {
    return 2 * this.number - 1
  }

  /** A message about each of its batteries. */
  #outputs(content: (output: number[]) => number[]): number[][] {
    return [this.output, NOTHING].map((output, i) => [this.#house + i, ...content(output)])
  }

  /** Of the last seven days; the energy counts in halves of a kWh. */
  #sums(): number[] {
    return [...twoBytes(this.days.reduce((sum, day) => sum + day, 0)), ...fourBytes(2 * this.generation)]
  }
}

export class FirstGoPower extends GoPowerCharger {
  readonly address = 0x8a
  readonly number = 1
  readonly serialNumber = '21070300114'
}

export class SecondGoPower extends GoPowerCharger {
  readonly address = 0x8b
  readonly number = 2
  readonly serialNumber = '21070300115'
}

/** One by Jaboni, whose panels are a DC source of their own. */
export class Jaboni extends SolarChargers {
  readonly address = 0x8d
  readonly messages: Message[] = [
    this.health,
    { dgn: DGN.SOLAR_CONFIG_STATUS, every: 15, data: () => [[1, THREE_STAGES, 0, LITHIUM, NONE, NONE, NONE, 30]] },
    {
      dgn: DGN.SOLAR_CONTROLLER_STATUS,
      every: 1,
      data: () => [[1, ...this.output, Math.round((200 * this.amperes) / NOON), this.state]],
    },
    {
      dgn: DGN.DC_SOURCE_STATUS_6,
      every: 1,
      data: () => [[1, PRIORITY, ...fromVolts(this.panelVolts), ...fromExactAmperes(this.panelAmperes)]],
    },
    // It has the degrees of its board and its heat sink where others count in 32nds.
    {
      dgn: DGN.SOLAR_CONTROLLER_STATUS_6,
      every: 10,
      data: () => [[1, NONE, NONE, NONE, this.warmth, this.warmth + 8]],
    },
  ]
}

/** Five by FSi, which speak from one address. */
export class Fsi extends SolarChargers {
  readonly address = 0x8e
  readonly messages: Message[] = [
    this.health,
    {
      dgn: DGN.SOLAR_CONFIG_STATUS,
      every: 15,
      data: () => this.#each(THREE_STAGES, 0, SENSOR | LITHIUM, NONE, NONE, NONE, 25),
    },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS, every: 5, data: () => this.#each(...this.output, NONE, this.state) },
    { dgn: DGN.SOLAR_CONTROLLER_ARRAY_STATUS, every: 1, data: () => this.#each(...this.input) },
    {
      dgn: DGN.SOLAR_CONTROLLER_BATTERY_STATUS,
      every: 1,
      data: () => this.#each(NONE, NONE, ...this.output, fromWholeCelsius(this.warmth)),
    },
  ]

  constructor(coach: Coach) {
    super(coach, 5)
  }

  #each(...content: number[]): number[][] {
    return Array.from({ length: this.count }, (_, i) => [i + 1, ...content])
  }
}
