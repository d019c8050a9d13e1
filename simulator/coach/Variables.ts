import { readU16, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The floor plan J of the configuration's coach: "ID", version, make, model, floor plan, none, minor version. */
const identity = [0x49, 0x44, 1, 0, 0, 1, 0xff, 0]

const [WRITE, ADD, UNCHANGED] = [0xd1, 0xd4, 0xff]

const [AUTO_START, QUIET_TIME_NOW, SHORE_BREAKER, QUIET_FROM, QUIET_TO] = [1, 4, 38, 43, 44]
const [FOR_LOW_VOLTAGE, START_VOLTAGE, KEEPS_QUIET] = [47, 49, 54]

/** Two bytes each, by number. */
const usual: [number: number, bytes: number[]][] = [
  [0, [0, 0]], // automatic generator start
  [AUTO_START, [0, 0]],
  [3, twoBytes(240)], // hours until it is switched off by itself
  [QUIET_TIME_NOW, [1, 0]], // 0 while it is in force
  [12, twoBytes(60)], // seconds of low voltage before a start
  [13, twoBytes(13.6 * 20)], // voltage to stop at
  [14, twoBytes(120 * 60)], // seconds at that voltage
  [15, twoBytes(15 * 60)], // seconds that it runs at least
  [21, [5, 40]], // attempts to start, and seconds between them
  [22, twoBytes(12 * 60)], // minutes that it runs at most
  [32, [1, 0]], // energy management
  [SHORE_BREAKER, [50, 0]], // in amperes
  [QUIET_FROM, [22, 0]], // hour and minute
  [QUIET_TO, [7, 0]],
  [46, [0, 0]], // starts for the climate
  [FOR_LOW_VOLTAGE, [1, 0]],
  [START_VOLTAGE, twoBytes(11.8 * 20)],
  [51, [0, 0]], // starts when shore power is not enough
  [KEEPS_QUIET, [1, 0]],
]
/** Of the house battery, at which the generator has done its work. */
const CHARGED = 0.9

/** What the main controller remembers: which coach this is, and its variables. It also starts the generator by itself. */
export class Variables implements Family {
  readonly address = 0x81

  #values = new Map(usual)
  /** Those that were asked for or written since the last report. */
  #asked = new Set<number>()
  /** It has started the generator. */
  #started = false

  readonly messages: Message[] = [
    { dgn: DGN.COACH_IDENTITY, every: 15, data: () => [identity] },
    { dgn: DGN.VARIABLE_STATUS, every: 0.1, data: () => this.#answers() },
    { dgn: DGN.VARIABLE_STATUS, every: 30, data: () => [...this.#values.keys()].map(number => this.#report(number)) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: data => {
      const [, , number, bank, , , operation] = data
      const present = this.#values.get(number)
      if (bank >> 4 || !present) return
      const written = present.map((byte, i) => (data[4 + i] === UNCHANGED ? byte : data[4 + i]))
      if (operation === ADD) this.set(number, (readU16(present) + readU16(data, 4)) & 0xffff)
      else this.#set(number, operation === WRITE ? written : present)
    },
  }

  constructor(readonly coach: Coach) {
    for (const { number } of [...coach.circuits('agsStatus'), ...coach.circuits('cvCircuits')]) {
      if (!this.#values.has(number)) this.#values.set(number, [0, 0])
    }
  }

  get shoreBreaker(): number {
    return this.get(SHORE_BREAKER)
  }

  get(number: number): number {
    return readU16(this.#values.get(number) ?? [0, 0])
  }

  set(number: number, value: number): void {
    this.#set(number, twoBytes(value))
  }

  age(): void {
    const { batteries, day, generator } = this.coach
    const [from, to] = [QUIET_FROM, QUIET_TO].map(number => this.get(number) & 0xff)
    const isNight = from < to ? day.hour >= from && day.hour < to : day.hour >= from || day.hour < to
    const isQuiet = isNight && this.get(KEEPS_QUIET) === 1
    if (isQuiet !== (this.get(QUIET_TIME_NOW) === 0)) this.set(QUIET_TIME_NOW, Number(!isQuiet))

    const isAllowed = [AUTO_START, FOR_LOW_VOLTAGE].every(number => this.get(number) === 1) && !isQuiet
    const isLow = batteries.volts * 20 < this.get(START_VOLTAGE)
    if (!this.#started && !(isAllowed && isLow)) return
    this.#started = isAllowed && batteries.charge < CHARGED
    generator.run(this.#started)
  }

  /** Panels are told at once. */
  #set(number: number, bytes: number[]): void {
    this.#values.set(number, bytes)
    this.#asked.add(number)
  }

  #answers(): number[][] {
    const answers = [...this.#asked].map(number => this.#report(number))
    this.#asked.clear()
    return answers
  }

  #report(number: number): number[] {
    return [number, 0, ...(this.#values.get(number) ?? [])]
  }
}
