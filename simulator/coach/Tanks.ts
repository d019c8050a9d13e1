import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import type { Motor } from './Motors'
import { named } from './named'
import { NONE } from './units'

interface Tank {
  instance: number
  name: string
  /** How it is measured: pads tell only quarters, and ultrasound also the depth. */
  sensor: string | undefined
  /** In percent. */
  level: number
  /** What empties it. */
  valve?: Motor
}

/** In percent. */
const levels: Record<string, number> = { fresh: 80, grey: 20, black: 10, lpg: 70 }

/** Every tank, in litres and centimetres. */
const [SIZE, DEPTH] = [200, 60]
/** In litres per second, through a valve that is open. */
const OUTFLOW = 4

/** The water that people use, by the hours at which they do: in litres per hour, and the tank in which it ends. */
const uses = [
  { what: 'showers', from: 7, to: 8, litres: 50, into: 'grey' },
  { what: 'dishes', from: 13, to: 14, litres: 10, into: 'grey' },
  { what: 'a shower', from: 20, to: 21, litres: 25, into: 'grey' },
  { what: 'the toilet', from: 6, to: 23, litres: 1, into: 'black' },
]
/** In litres per hour, for the stove. */
const GAS = 1

/** A sensor without an echo has no reading, and says that what it has is not valid. */
const [INVALID, VALID] = [0x00, 0x40]

export class Tanks implements Family {
  readonly address = 0x48
  readonly controller = { type: 23, instance: 3 }
  readonly tanks: Tank[]

  readonly messages: Message[] = [
    {
      dgn: DGN.TANK_STATUS,
      every: 5,
      onChange: true,
      data: () => this.tanks.map(tank => this.#status(tank)),
      failed: ([instance]) => [instance, NONE, 100],
    },
    {
      dgn: DGN.SONDREL_SENSOR_STATUS,
      every: 10,
      onChange: true,
      data: () =>
        this.#ultrasonic.map(tank => [tank.instance, 0x67, 0x09 | (this.#hasEcho(tank) ? VALID : INVALID), 2]),
    },
    {
      dgn: DGN.SONDREL_SIGNAL_STRENGTH,
      every: 10,
      onChange: true,
      // A strength counts in quarters.
      data: () => this.#ultrasonic.map(({ instance, level }) => [instance, NONE, 20, 4 * echo(level), 80, 160, 3]),
      failed: ([instance]) => [instance, NONE, 20, 0, 0, 0, 0],
    },
  ]

  constructor(readonly coach: Coach) {
    const configured: Record<string, { title: string; type?: string } | undefined> = coach.configuration.tanks
    this.tanks = coach.circuits('tanks').map(({ number, name }) => ({
      instance: number,
      name,
      sensor: configured[name]?.type,
      level: levels[name] ?? 50,
      valve: this.#valveOf(name),
    }))
  }

  get #ultrasonic(): Tank[] {
    return this.tanks.filter(({ sensor }) => sensor === 'sondrel')
  }

  find(name: string): Tank {
    return named('tank', this.tanks, name)
  }

  set(name: string, level: number): void {
    this.find(name).level = level
    this.coach.tell(`tank ${name} ${level}%`)
  }

  live(seconds: number): void {
    for (const { name, valve } of this.tanks) if (valve) this.#fill(name, (-OUTFLOW * seconds * valve.position) / 100)
  }

  age(hours: number): void {
    const { day, lights } = this.coach
    const isUp = day.hour >= 6 && day.hour < 23
    if (isUp) this.#fill('lpg', -GAS * hours)
    for (const { from, to, litres, into } of uses) {
      if (day.hour < from || day.hour >= to || !lights.find('waterPump').isOn || this.find('fresh').level === 0)
        continue
      this.#fill('fresh', -litres * hours)
      this.#fill(into, litres * hours)
    }
  }

  /** Pours so many litres into a tank, if the coach has it. */
  #fill(name: string, litres: number): void {
    const tank = this.tanks.find(tank => tank.name === name)
    if (tank) tank.level = Math.max(0, Math.min(100, tank.level + (100 * litres) / SIZE))
  }

  /** A valve has an output for each way, or one that holds it open against a spring. */
  #valveOf(tank: string): Motor | undefined {
    const { lights, motors } = this.coach
    const outputs = lights.all.flatMap(({ refName }) => (refName.startsWith(`${tank}Dump`) ? [refName] : []))
    if (outputs.length === 0) return undefined
    motors.add(`${tank} dump`, outputs, { seconds: 4 })
    return motors.find(`${tank} dump`)
  }

  #status({ instance, level, ...tank }: Tank): number[] {
    if (tank.sensor === 'pads') return [instance, Math.round(level / 25), 4]
    const reading = [instance, Math.round(level), 100]
    if (tank.sensor !== 'sondrel') return reading
    const depths = [...twoBytes((10 * DEPTH * level) / 100), ...twoBytes(10 * DEPTH)]
    return this.#hasEcho({ instance }) ? [...reading, ...depths] : [instance, NONE, 100, 0, 0, ...twoBytes(10 * DEPTH)]
  }

  #hasEcho({ instance }: Pick<Tank, 'instance'>): boolean {
    return !this.coach.faults.of(this.address, DGN.SONDREL_SIGNAL_STRENGTH, instance)
  }
}

/** The deeper the tank is filled, the weaker it gets. */
const echo = (level: number) => Math.round(60 - 0.4 * level)
