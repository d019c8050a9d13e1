import { Bus } from '../bus'
import type { Tell } from '../Tell'
import { AcPower } from './AcPower'
import { Batteries } from './Batteries'
import { Chassis } from './Chassis'
import { Climate } from './Climate'
import { connect } from './Family'
import { Generator } from './Generator'
import { Lights } from './Lights'
import { Shades } from './Shades'
import { Tanks } from './Tanks'
import { Variables } from './Variables'

/** A motor home: devices that live on one bus. */
export class Coach {
  readonly bus = new Bus()
  readonly lights: Lights
  readonly shades: Shades
  readonly climate: Climate
  readonly tanks: Tanks
  readonly chassis: Chassis
  readonly generator: Generator
  readonly acPower: AcPower
  readonly batteries: Batteries
  readonly variables = new Variables()

  constructor(tell: Tell) {
    this.lights = new Lights(tell)
    this.shades = new Shades(tell)
    this.climate = new Climate(this.lights, tell)
    this.tanks = new Tanks(this.lights, tell)
    this.chassis = new Chassis(tell)
    this.generator = new Generator(tell)
    this.acPower = new AcPower(this.generator, this.climate, tell)
    this.batteries = new Batteries(this.lights, this.chassis, this.acPower)
    const { lights, shades, climate, tanks, chassis, generator, acPower, batteries, variables } = this
    for (const family of [lights, shades, climate, tanks, chassis, generator, acPower, batteries, variables]) {
      connect(this.bus, family)
    }
  }

  /** Lets so many seconds pass at once. */
  advance(seconds: number): void {
    this.bus.advance(seconds)
  }

  /** Puts any message on the bus: `send('1FEDA', [1, 0xff, 100])`. Bytes that are left out say nothing. */
  send(dgn: string, bytes: number[], source = 0xfa): void {
    const data = Array.from({ length: 8 }, (_, i) => bytes[i] ?? 0xff)
    this.bus.send({ dgn: Number.parseInt(dgn, 16), source, data })
  }

  /** The level of a light in percent, which is set where one is given. */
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

  shore(isOn: boolean): void {
    this.acPower.setShore(isOn)
  }
}
