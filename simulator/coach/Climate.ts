import { readU16, u16 } from '../bytes'
import type { Tell } from '../console'
import { circuitsOf } from './circuits'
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
/** Stand for a set point one step away: a degree Fahrenheit, or half a degree Celsius. */
const steps: Record<number, number> = { 65529: -1 / 1.8, 65530: 1 / 1.8, 65531: -0.5, 65532: 0.5 }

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
      dgn: 0x1ffe2,
      every: 5,
      onChange: true,
      data: () => this.thermostats.map(thermostat => this.#status(thermostat)),
    },
    { dgn: 0x1ff9c, every: 5, data: () => this.rooms.map(ambientStatus).slice(0, circuitsOf('ambientTemp').length) },
    ...presentation(21, 2),
  ]

  readonly commands: Family['commands'] = {
    130809: data => this.#obey(data),
    130811: ([instance, isOn]) => this.#change(instance, { mode: isOn ? 'heat' : 'off' }),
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

  #obey(data: readonly number[]): void {
    const [instance, operation, speed] = data
    const thermostat = this.thermostats.find(thermostat => thermostat.instance === instance)
    if (!thermostat) return
    const isManual = (operation >> 4) & 3
    this.#change(instance, {
      mode: modes[operation & 0x0f] ?? thermostat.mode,
      fanSpeed: isManual === 0 ? undefined : speed <= 200 ? speed : thermostat.fanSpeed,
      heat: setPoint(thermostat.heat, readU16(data, 3)),
      cool: setPoint(thermostat.cool, readU16(data, 5)),
    })
  }

  #change(instance: number, change: Partial<Thermostat>): void {
    const thermostat = this.thermostats.find(thermostat => thermostat.instance === instance)
    if (!thermostat) return
    const { name, mode, heat, cool } = Object.assign(thermostat, change)
    const wanted = { off: '', fan: '', cool: ` to ${degrees(cool)}`, heat: ` to ${degrees(heat)}` }
    this.tell(`climate ${name} ${mode}${mode === 'auto' ? ` ${degrees(heat)} to ${degrees(cool)}` : wanted[mode]}`)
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

const degrees = (celsius: number) => `${Math.round(celsius * 1.8 + 32)}°F`

function setPoint(present: number, value: number): number {
  if (value === NO_CHANGE) return present
  return value in steps ? present + steps[value] : value / 32 - 273
}
