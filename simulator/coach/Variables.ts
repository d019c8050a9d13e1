import { readU16, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

/** The floor plan J of the configuration's coach: "ID", version, make, model, floor plan, none, minor version. */
const identity = [0x49, 0x44, 1, 0, 0, 1, 0xff, 0]

const [WRITE, ADD] = [0xd1, 0xd4]

/** What the coach itself goes by: the number of each variable, and its two bytes at first. */
const usual = {
  startsByItself: [1, [0, 0]],
  /** After them the automatic start is switched off. */
  hoursLeft: [3, twoBytes(240)],
  /** 0 while quiet time is in force. */
  isLoud: [4, [1, 0]],
  /** In seconds, as all delays. */
  startDelay: [12, twoBytes(60)],
  /** In twentieths, as all voltages. */
  stopVoltage: [13, twoBytes(13.6 * 20)],
  stopDelay: [14, twoBytes(120 * 60)],
  shortestRun: [15, twoBytes(15 * 60)],
  /** In minutes. */
  longestRun: [22, twoBytes(12 * 60)],
  managesEnergy: [32, [1, 0]],
  /** In amperes. It begins as the size of the pedestal. */
  shoreBreaker: [38, [0, 0]],
  /** Hour and minute. */
  quietFrom: [43, [22, 0]],
  quietTo: [44, [7, 0]],
  startsForClimate: [46, [0, 0]],
  startsForBattery: [47, [1, 0]],
  startVoltage: [49, twoBytes(11.8 * 20)],
  startsForShore: [51, [0, 0]],
  keepsQuiet: [54, [1, 0]],
} satisfies Record<string, [number: number, bytes: number[]]>

/** What panels write and ask for, but nothing goes by: the main switch of the automatic start, and its attempts. */
const others: [number: number, bytes: number[]][] = [
  [0, [0, 0]],
  [21, [5, 40]],
]

type Variable = number | keyof typeof usual

/** What the main controller remembers: which coach this is, and its variables. */
export class Variables implements Family {
  readonly address = 0x81

  readonly #values = new Map<number, number[]>([...Object.values(usual), ...others])
  /** The numbers of the variables that panels have yet to be told of. */
  readonly #news = new Set<number>()

  readonly messages: Message[] = [
    { dgn: DGN.COACH_IDENTITY, every: 15, data: () => [identity] },
    { dgn: DGN.VARIABLE_STATUS, every: 0.1, data: () => this.#tellNews() },
    { dgn: DGN.VARIABLE_STATUS, every: 30, data: () => [...this.#values.keys()].map(number => this.#report(number)) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: data => {
      const [, , number, bank, , , operation] = data
      const present = this.#values.get(number)
      if (bank >> 4 || !present) return
      const written = present.map((byte, i) => (data[4 + i] === NONE ? byte : data[4 + i]))
      if (operation === ADD) this.set(number, (readU16(present) + readU16(data, 4)) & 0xffff)
      else this.#set(number, operation === WRITE ? written : present)
    },
  }

  constructor(readonly coach: Coach) {
    for (const { number } of [...coach.circuits('agsStatus'), ...coach.circuits('cvCircuits')]) {
      if (!this.#values.has(number)) this.#values.set(number, [0, 0])
    }
    this.set('shoreBreaker', coach.acPower.shore)
  }

  get(variable: Variable): number {
    return readU16(this.#values.get(numberOf(variable)) ?? [0, 0])
  }

  set(variable: Variable, value: number): void {
    this.#set(numberOf(variable), twoBytes(value))
  }

  /** Panels are told with the next beat, once all have heard the command. */
  #set(number: number, bytes: number[]): void {
    this.#values.set(number, bytes)
    this.#news.add(number)
  }

  #tellNews(): number[][] {
    const news = [...this.#news].map(number => this.#report(number))
    this.#news.clear()
    return news
  }

  #report(number: number): number[] {
    return [number, 0, ...(this.#values.get(number) ?? [])]
  }
}

const numberOf = (variable: Variable) => (typeof variable === 'number' ? variable : usual[variable][0])
