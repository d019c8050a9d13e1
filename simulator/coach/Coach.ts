import { Bus, whole } from '../bus'
import type { Tell } from '../Tell'
import { AcLoads } from './AcLoads'
import { AcPower } from './AcPower'
import { AutomaticStart } from './AutomaticStart'
import { Batteries } from './Batteries'
import { Chassis } from './Chassis'
import { Climate } from './Climate'
import { partsOf } from './CoachFile'
import { type Circuit, type Configuration, circuitsIn, configurationWith } from './configuration'
import { Day } from './Day'
import { connect, type Family, type FamilyKind } from './Family'
import { Faults } from './Faults'
import { Generator } from './Generator'
import { Identity } from './Identity'
import { Inverters } from './Inverters'
import { Lights } from './Lights'
import { Motors } from './Motors'
import { Network } from './Network'
import { Shades } from './Shades'
import { Tanks } from './Tanks'
import { Variables } from './Variables'

/** A motor home: devices that live on one bus. */
export class Coach {
  readonly bus = new Bus()
  readonly day = new Day()
  readonly faults = new Faults()
  readonly configuration: Configuration
  readonly avData: object | undefined
  readonly network: Network
  readonly families: Family[] = []
  readonly lights: Lights
  readonly motors = new Motors(this)
  readonly tanks: Tanks
  readonly chassis: Chassis
  readonly climate: Climate
  readonly generator: Generator
  readonly acPower: AcPower
  readonly acLoads: AcLoads
  readonly batteries: Batteries
  readonly variables: Variables
  readonly automaticStart: AutomaticStart

  /** `name` is that of a file in simulator/coaches/. */
  constructor(
    readonly tell: Tell,
    name = 'everything',
  ) {
    const parts = partsOf(name)
    this.configuration = configurationWith(parts.map(({ configuration = {} }) => configuration))
    this.avData = parts.findLast(({ avData }) => avData)?.avData
    this.network = new Network(tell)
    this.bus.join(this.day, this.motors)
    this.lights = this.#join(Lights)
    this.#join(Shades)
    this.climate = this.#join(Climate)
    this.tanks = this.#join(Tanks)
    this.chassis = this.#join(Chassis)
    this.generator = this.#join(Generator)
    this.acPower = this.#join(AcPower)
    this.#join(Inverters)
    this.acLoads = this.#join(AcLoads)
    this.batteries = this.#join(Batteries)
    this.variables = this.#join(Variables)
    this.automaticStart = this.#join(AutomaticStart)
    this.#join(Identity)
    for (const kind of new Set(parts.flatMap(({ families = [] }) => families))) this.#join(kind)
  }

  /** Its devices of one kind: `coach.find(Doorbell).rings`. */
  find<Devices extends Family>(kind: FamilyKind<Devices>): Devices {
    const found = this.families.find(family => family instanceof kind)
    if (!found) throw new Error(`This coach has no ${kind.name}`)
    return found as Devices
  }

  /** The circuits in a section of its configuration. */
  circuits(section: string): Circuit[] {
    return circuitsIn(this.configuration, section)
  }

  /** Lets so many seconds pass at once. */
  advance(seconds: number): void {
    this.bus.advance(seconds)
  }

  /** Puts any message on the bus: `send('1FEDA', [1, 0xff, 100])`. Bytes that are left out say nothing. */
  send(dgn: string, bytes: number[], source = 0xfa): void {
    this.bus.send({ dgn: Number.parseInt(dgn, 16), source, data: whole(bytes) })
  }

  /** Gives the level of a light in percent, after setting it if `level` is given. */
  light(name: string, level?: number): number {
    const output = this.lights.find(name)
    if (level !== undefined) output.set(level)
    return output.level
  }

  /** The same for a tank. */
  tank(name: string, level?: number): number {
    if (level !== undefined) this.tanks.set(name, level)
    return this.tanks.find(name).level
  }

  ignition(isOn: boolean): void {
    this.chassis.set('ignition', isOn)
  }

  parkBrake(isSet: boolean): void {
    this.chassis.set('parkBrake', isSet)
  }

  /** Connects it to a pedestal of 50 A or 30 A, or to none. */
  shore(state: boolean | 30 | 50): void {
    this.acPower.setShore(state === true ? 50 : Number(state))
  }

  #join<Devices extends Family>(kind: FamilyKind<Devices>): Devices {
    const family = new kind(this)
    connect(this, family)
    this.families.push(family)
    return family
  }
}
