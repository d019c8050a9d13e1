import { readU16, u16 } from '../bytes'
import type { Tell } from '../Tell'
import { circuitsOf } from './circuits'
import { DGN } from './DGN'
import { type Family, type Message, presentation } from './Family'
import type { Lights } from './Lights'

const modes = ['off', 'cool', 'heat', 'auto', 'fan'] as const
type Mode = (typeof modes)[number]

/** In degrees Celsius. */
const OUTSIDE = 33
/** In degrees per second: while air conditioner or heater runs, and by itself. */
const DRIVEN = 0.02
const DRIFT = 0.0002

const NO_CHANGE = 0xffff
/** From here on a set point stands for a step: down or up by a degree Fahrenheit, or by half a degree Celsius. */
const FIRST_STEP = 0xfff9
const steps = [-1 / 1.8, 1 / 1.8, -0.5, 0.5]

interface Thermostat {
  instance: number
  name: string
  mode: Mode
  /** Half percents, where somebody has set the speed. */
  fanSpeed?: number
  heat: number
  cool: number
}

/** A room is driven by one or more thermostats, and its units hang on relays of the main controller. */
interface Room {
  name: string
  temperature: number
  thermostats: number[]
  units: { cooling: string[]; heating: string[] }
  /** What its units do. */
  running?: 'cooling' | 'heating'
}

const rooms: Room[] = [
  {
    name: 'front',
    temperature: 25,
    thermostats: [0, 6],
    units: { cooling: ['frontAC', 'frontFanHigh'], heating: ['frontFanLow'] },
  },
  {
    name: 'mid',
    temperature: 26,
    thermostats: [1],
    units: { cooling: ['midAC', 'midFanHigh'], heating: ['midHP', 'midFanLow'] },
  },
  {
    name: 'rear',
    temperature: 24,
    thermostats: [2, 3],
    units: { cooling: ['rearAC', 'rearFanHigh'], heating: ['rearFanLow'] },
  },
  { name: 'front floor', temperature: 22, thermostats: [4], units: { cooling: [], heating: [] } },
  { name: 'rear floor', temperature: 22, thermostats: [5], units: { cooling: [], heating: [] } },
]

export class Climate implements Family {
  readonly address = 0x59
  readonly rooms = structuredClone(rooms)
  readonly thermostats: Thermostat[] = circuitsOf('thermostat').map(({ number, name }) => ({
    instance: number,
    name,
    mode: 'off',
    heat: 20,
    cool: 24,
  }))

  readonly messages: Message[] = [
    {
      dgn: DGN.THERMOSTAT_STATUS_1,
      every: 5,
      onChange: true,
      data: () => this.thermostats.map(thermostat => this.#status(thermostat)),
    },
    {
      dgn: DGN.THERMOSTAT_AMBIENT_STATUS,
      every: 5,
      data: () => this.rooms.map(ambientStatus).slice(0, circuitsOf('ambientTemp').length),
    },
    ...presentation(21, 2),
  ]

  readonly commands: Family['commands'] = {
    [DGN.THERMOSTAT_COMMAND_1]: data => this.#change(data[0], thermostat => changesIn(data, thermostat)),
    [DGN.FLOOR_HEAT_COMMAND]: ([instance, isOn]) => this.#change(instance, () => ({ mode: isOn ? 'heat' : 'off' })),
  }

  constructor(
    readonly lights: Lights,
    readonly tell: Tell,
  ) {}

  live(seconds: number): void {
    for (const room of this.rooms) {
      const running = this.#demand(room)
      room.temperature += (OUTSIDE - room.temperature) * DRIFT * seconds
      if (running) room.temperature += (running === 'heating' ? DRIVEN : -DRIVEN) * seconds
      if (running !== room.running) this.#switchUnits(room, running)
    }
  }

  /** A unit that runs goes on until it is half a degree beyond the set point. */
  #demand({ temperature, thermostats, running }: Room): Room['running'] {
    const wanted = this.thermostats.filter(({ instance }) => thermostats.includes(instance))
    const margin = (way: Room['running']) => (running === way ? -0.5 : 0.5)
    const cools = wanted.some(
      ({ mode, cool }) => isOneOf(mode, 'cool', 'auto') && temperature > cool + margin('cooling'),
    )
    const heats = wanted.some(
      ({ mode, heat }) => isOneOf(mode, 'heat', 'auto') && temperature < heat - margin('heating'),
    )
    return cools ? 'cooling' : heats ? 'heating' : undefined
  }

  #switchUnits(room: Room, running: Room['running']): void {
    const { cooling, heating } = room.units
    for (const unit of [...cooling, ...heating]) this.lights.find(unit).set(0)
    for (const unit of running ? room.units[running] : []) this.lights.find(unit).set(100)
    room.running = running
  }

  #change(instance: number, changeOf: (thermostat: Thermostat) => Partial<Thermostat>): void {
    const thermostat = this.thermostats.find(thermostat => thermostat.instance === instance)
    if (!thermostat) return
    const { name, mode, heat, cool } = Object.assign(thermostat, changeOf(thermostat))
    const wanted = { off: [], fan: [], cool: [cool], heat: [heat], auto: [heat, cool] }[mode]
    const degrees = wanted.map(celsius => ` ${Math.round(celsius * 1.8 + 32)}°F`)
    this.tell(`climate ${name} ${mode}${degrees.join(' to')}`)
  }

  /** Mode, fan mode and speed, heat and cool set point. */
  #status({ instance, mode, fanSpeed, heat, cool }: Thermostat): number[] {
    const isRunning = this.rooms.some(({ thermostats, running }) => thermostats.includes(instance) && running)
    const operation = modes.indexOf(mode) | (fanSpeed === undefined ? 0 : 0x10)
    return [instance, operation, fanSpeed ?? (isRunning ? 200 : 0), ...temperature(heat), ...temperature(cool)]
  }
}

const isOneOf = (mode: Mode, ...list: Mode[]) => list.includes(mode)

const ambientStatus = (room: Room, instance: number) => [instance, ...temperature(room.temperature)]

/** Counts 1/32 degree from -273. Rounded up, so that whole degrees Fahrenheit stay what they are. */
const temperature = (celsius: number) => u16(Math.ceil((celsius + 273) * 32))

/** Instance, mode with fan mode, fan speed, heat and cool set point. */
function changesIn(data: readonly number[], { mode, fanSpeed, heat, cool }: Thermostat): Partial<Thermostat> {
  const [, operation, speed] = data
  const isAutomatic = ((operation >> 4) & 3) === 0
  return {
    mode: modes[operation & 0x0f] ?? mode,
    fanSpeed: isAutomatic ? undefined : speed <= 200 ? speed : fanSpeed,
    heat: setPoint(heat, readU16(data, 3)),
    cool: setPoint(cool, readU16(data, 5)),
  }
}

function setPoint(present: number, value: number): number {
  if (value === NO_CHANGE) return present
  return value >= FIRST_STEP ? present + steps[value - FIRST_STEP] : value / 32 - 273
}
