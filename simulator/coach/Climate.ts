import { readU16 } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { named } from './named'
import { fromCelsius, toCelsius } from './units'

const modes = ['off', 'cool', 'heat', 'auto', 'fan', 'aux heat', 'window defrost'] as const
type Mode = (typeof modes)[number]

// In degrees per hour: what the units of a room do, and the sun on the roof
const COOLING = -12
const HEATING = 10
const SUN = 3
/** In degrees: so far from a set point a unit starts, and so far beyond it the unit stops. */
const START = 0.5
const STOP = 0.25
/** How much of the difference to the outside is lost in an hour: through the walls, and through lids that are wide open. */
const WALLS = 0.3
const LIDS = 3

const NO_CHANGE = 0xffff
/** From here on a set point stands for a step: down or up by a degree Fahrenheit, or by half a degree Celsius. */
const FIRST_STEP = 0xfff9
const steps = [-1 / 1.8, 1 / 1.8, -0.5, 0.5]

interface Thermostat {
  instance: number
  name: string
  mode: Mode
  /** It runs at `fanSpeed` whether the room needs it or not. */
  fanIsOn: boolean
  /** In half percents. */
  fanSpeed: number
  followsSchedule: boolean
  heat: number
  cool: number
}

/** A room or a heated floor, with one or more thermostats. */
export interface Room {
  name: string
  temperature: number
  /** The sensor that measures it. */
  sensor: number | undefined
  thermostats: number[]
  isFloor: boolean
  /** It is heated with the compressor of its air conditioner. */
  hasHeatPump: boolean
  /** What its thermostats ask for. */
  wanted?: 'cooling' | 'heating'
  /** What its units do, and how fast its fan turns, in half percents. Without power they rest. */
  running?: 'cooling' | 'heating'
  fanSpeed: number
  /** How far its lids are open, from 0 to 1. A family with lids sets it. */
  open: number
}

/** What the configuration says of a room or a floor; instances are numbers or texts. */
interface Zone {
  zone?: Instance
  AHZone?: Instance
  HPZone?: Instance
  thermostatCircuit?: Instance
  [field: string]: unknown
}
type Instance = number | string

const temperatures: Record<string, number> = { front: 25, mid: 26, rear: 24 }

export class Climate implements Family {
  readonly address = 0x59
  readonly controller = { type: 21, instance: 2 }
  /** Those of the configuration, then its heated floors. */
  readonly rooms: Room[]
  readonly thermostats: Thermostat[]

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
      data: () => this.rooms.flatMap(room => (room.sensor === undefined ? [] : [ambientStatus(room, room.sensor)])),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.THERMOSTAT_COMMAND_1]: data => this.#change(data[0], thermostat => changesIn(data, thermostat)),
    [DGN.FLOOR_HEAT_COMMAND]: data =>
      this.#change(data[0], ({ mode, heat }) => ({
        mode: ({ 0: 'off', 1: 'heat' } as const)[data[1] & 3] ?? mode,
        heat: setPoint(heat, readU16(data, 2)),
      })),
  }

  constructor(readonly coach: Coach) {
    const { floorheat, ...others } = coach.configuration.Hvac
    const zones = Object.entries<Zone>(others).filter(([, { zone }]) => zone !== undefined)
    const floors = Object.entries<Zone>(floorheat.zones).map(([name, floor]): [string, Zone] => [
      `${name} floor`,
      floor,
    ])
    this.rooms = [
      ...zones.map(([name, zone]) => roomOf(name, zone, coach)),
      ...floors.map(([name, floor]) => ({ ...roomOf(name, floor, coach), isFloor: true })),
    ]
    this.thermostats = coach.circuits('thermostat').map(({ number, name }) => ({
      instance: number,
      name,
      mode: 'off',
      fanIsOn: false,
      fanSpeed: 100,
      followsSchedule: false,
      heat: 20,
      cool: 24,
    }))
  }

  find(name: string): Room {
    return named('room', this.rooms, name)
  }

  /** The compressor of a room is to run, or the cable under its floor. */
  needsPower({ hasHeatPump, isFloor, wanted }: Room): boolean {
    return wanted === 'cooling' || (wanted === 'heating' && (hasHeatPump || isFloor))
  }

  live(): void {
    for (const room of this.rooms) {
      room.wanted = this.#demand(room)
      // Warm water comes without AC power, and has a fan of its own.
      const isFed = (room.wanted && !this.needsPower(room)) || this.coach.acLoads.feeds(room)
      const running = isFed ? room.wanted : undefined
      const isOn = this.#thermostatsOf(room).find(({ fanIsOn }) => fanIsOn)
      const speed = isOn?.fanSpeed ?? { cooling: 200, heating: 100, none: 0 }[running ?? 'none']
      const fanSpeed = isFed ? speed : 0
      if (running === room.running && fanSpeed === room.fanSpeed) continue
      Object.assign(room, { running, fanSpeed })
      this.#switchUnits(room)
    }
  }

  age(hours: number): void {
    const { day } = this.coach
    for (const room of this.rooms) {
      const driven = room.running ? { cooling: COOLING, heating: HEATING }[room.running] : 0
      const exchanged = Math.min(1, (WALLS + LIDS * room.open) * hours)
      room.temperature += (day.temperature - room.temperature) * exchanged + (driven + SUN * day.sun) * hours
    }
  }

  #thermostatsOf({ thermostats }: Room): Thermostat[] {
    return this.thermostats.filter(({ instance }) => thermostats.includes(instance))
  }

  #demand(room: Room): Room['wanted'] {
    const { isFloor, temperature, wanted } = room
    const margin = (way: Room['wanted']) => (wanted === way ? -STOP : START)
    const thermostats = this.#thermostatsOf(room)
    const cools = thermostats.some(
      ({ mode, cool }) => !isFloor && isOneOf(mode, 'cool', 'auto') && temperature > cool + margin('cooling'),
    )
    const heats = thermostats.some(
      ({ mode, heat }) => isOneOf(mode, 'heat', 'auto', 'aux heat') && temperature < heat - margin('heating'),
    )
    return cools ? 'cooling' : heats ? 'heating' : undefined
  }

  /** The units hang on relays of the main controller, where the coach has them. */
  #switchUnits({ name, running, fanSpeed }: Room): void {
    const relays = {
      AC: running === 'cooling',
      HP: running === 'heating',
      FanHigh: fanSpeed > 100,
      FanLow: fanSpeed > 0 && fanSpeed <= 100,
    }
    for (const [unit, isOn] of Object.entries(relays)) {
      this.coach.lights.all.find(({ refName }) => refName === `${name}${unit}`)?.output.turn(isOn)
    }
  }

  #change(instance: number, changeOf: (thermostat: Thermostat) => Partial<Thermostat>): void {
    const thermostat = this.thermostats.find(thermostat => thermostat.instance === instance)
    if (!thermostat) return
    const { name, mode, heat, cool } = Object.assign(thermostat, changeOf(thermostat))
    const wanted: { [Name in Mode]?: number[] } = { cool: [cool], heat: [heat], 'aux heat': [heat], auto: [heat, cool] }
    const degrees = wanted[mode]?.map(celsius => ` ${Math.round(celsius * 1.8 + 32)}°F`) ?? []
    this.coach.tell(`climate ${name} ${mode}${degrees.join(' to')}`)
  }

  /** Modes of the unit, its fan and its schedule; fan speed, heat and cool set point. */
  #status({ instance, mode, fanIsOn, followsSchedule, heat, cool }: Thermostat): number[] {
    const operation = modes.indexOf(mode) | (Number(fanIsOn) << 4) | (Number(followsSchedule) << 6)
    const { fanSpeed = 0 } = this.rooms.find(({ thermostats }) => thermostats.includes(instance)) ?? {}
    return [instance, operation, fanSpeed, ...fromCelsius(heat), ...fromCelsius(cool)]
  }
}

function roomOf(name: string, { zone, AHZone, HPZone, thermostatCircuit: sensor }: Zone, coach: Coach): Room {
  return {
    name,
    temperature: temperatures[name] ?? 22,
    sensor: sensor === undefined ? undefined : Number(sensor),
    thermostats: [zone, AHZone, HPZone].filter(instance => instance !== undefined).map(Number),
    isFloor: false,
    hasHeatPump: coach.lights.all.some(({ refName }) => refName === `${name}HP`),
    fanSpeed: 0,
    open: 0,
  }
}

const isOneOf = (mode: Mode, ...list: Mode[]) => list.includes(mode)

const ambientStatus = (room: Room, instance: number) => [instance, ...fromCelsius(room.temperature)]

/** What a command changes of it. All bits set leave a field as it is. */
function changesIn(data: readonly number[], present: Thermostat): Partial<Thermostat> {
  const [, operation, speed] = data
  const flag = (bits: number, now: boolean) => ({ 0: false, 1: true })[bits & 3] ?? now
  const [heat, cool] = [3, 5].map(place => readU16(data, place))
  const coolSetPoint = setPoint(present.cool, cool)
  return {
    mode: modes[operation & 0x0f] ?? present.mode,
    fanIsOn: flag(operation >> 4, present.fanIsOn),
    followsSchedule: flag(operation >> 6, present.followsSchedule),
    fanSpeed: speed <= 200 ? speed : present.fanSpeed,
    // Whoever gives only the one for cooling has one set point for both.
    heat: heat === NO_CHANGE && cool !== NO_CHANGE ? coolSetPoint : setPoint(present.heat, heat),
    cool: coolSetPoint,
  }
}

function setPoint(present: number, value: number): number {
  if (value === NO_CHANGE) return present
  return value >= FIRST_STEP ? present + steps[value - FIRST_STEP] : toCelsius(value)
}
