import type { Coach } from './Coach'
import { airConditionersIn } from './configuration'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

/** One of them serves a room. Its fan turns slowly, moderately and fast at these half percents. */
interface Unit {
  instance: number
  room: string
  make: string
  speeds: number[]
}

const usualSpeeds = [100, 150, 200]
const speedsOf: Record<string, number[] | undefined> = {
  aventa: [50, 100, 200],
  gree: [66, 132, 200],
  houghton: [66, 132, 200],
}
/** These makes tell of their heat pump in a message of its own. */
const withHeatPump = ['ge', 'gree', 'houghton']

const FULL = 200
const [OFF, COOL, HEAT, FAN_ONLY] = [0, 1, 2, 4]
const ON = 1
const FORCED = 4

/** The air conditioners on the roof, of every make. What they do is up to the thermostats of their rooms. */
export class AirConditioners implements Family {
  readonly address = 0x67
  readonly #units: Unit[]
  /** The vents of the Gree unit swing. */
  #swings = false

  readonly messages: Message[] = [
    {
      dgn: DGN.AIR_CONDITIONER_STATUS,
      every: 5,
      onChange: true,
      data: () => this.#units.map(unit => this.#cooling(unit)),
    },
    {
      dgn: DGN.HEAT_PUMP_STATUS,
      every: 5,
      onChange: true,
      data: () => this.#unitsOf(...withHeatPump).map(unit => this.#heating(unit)),
    },
    {
      dgn: DGN.ROOF_FAN_STATUS_1,
      every: 5,
      onChange: true,
      data: () => this.#unitsOf('gree').map(({ instance }) => [instance, this.#swings ? ON | FORCED : ON]),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.ROOF_FAN_COMMAND_1]: ([instance, status]) => {
      if (!this.#unitsOf('gree').some(unit => unit.instance === instance)) return
      this.#swings = (status & FORCED) !== 0
      this.coach.tell(`swing fan ${this.#swings ? 'on' : 'off'}`)
    },
  }

  constructor(readonly coach: Coach) {
    this.#units = airConditionersIn(coach.configuration)
      .filter(({ type }) => type !== 'fan')
      .map(({ instance, refName: room, controller: make = '' }) => ({
        instance,
        room,
        make,
        speeds: speedsOf[make] ?? usualSpeeds,
      }))
  }

  #unitsOf(...makes: string[]): Unit[] {
    return this.#units.filter(({ make }) => makes.includes(make))
  }

  /** Instance, mode, two limits, speed of the fan, output. */
  #cooling({ instance, room, speeds }: Unit): number[] {
    const { fanSpeed, running } = this.coach.climate.find(room)
    const mode = running ? { cooling: COOL, heating: HEAT }[running] : fanSpeed ? FAN_ONLY : OFF
    return [instance, mode, FULL, FULL, speedAt(fanSpeed, speeds), running === 'cooling' ? FULL : 0]
  }

  /** Instance, by itself, limit, output, two dead bands, speed of the fan. */
  #heating({ instance, room, speeds }: Unit): number[] {
    const { fanSpeed, running } = this.coach.climate.find(room)
    return [instance, 0, FULL, running === 'heating' ? FULL : 0, NONE, NONE, speedAt(fanSpeed, speeds)]
  }
}

function speedAt(level: number, [low, middle, high]: number[]): number {
  if (level === 0) return 0
  if (level <= 100) return low
  return level < FULL ? middle : high
}
