import { Bus } from '../bus'
import type { Tell } from '../Tell'
import { AcPower } from './AcPower'
import { Batteries } from './Batteries'
import { Chassis } from './Chassis'
import { Climate } from './Climate'
import { connect, type Family } from './Family'
import { Generator } from './Generator'
import { Lights } from './Lights'
import { Shades } from './Shades'
import { Tanks } from './Tanks'
import { Variables } from './Variables'

/** A motor home: devices that live on one bus. */
export class Coach {
  readonly bus = new Bus()
  readonly lights: Lights
  readonly tanks: Tanks
  readonly chassis: Chassis
  readonly generator: Generator
  readonly acPower: AcPower

  constructor(tell: Tell) {
    this.lights = this.#join(new Lights(tell))
    this.#join(new Shades(tell))
    const climate = this.#join(new Climate(this.lights, tell))
    this.tanks = this.#join(new Tanks(this.lights, tell))
    this.chassis = this.#join(new Chassis(tell))
    this.generator = this.#join(new Generator(tell))
    this.acPower = this.#join(new AcPower(this.generator, climate, tell))
    this.#join(new Batteries(this.lights, this.chassis, this.acPower))
    this.#join(new Variables())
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

  shore(isOn: boolean): void {
    this.acPower.setShore(isOn)
  }

  #join<Devices extends Family>(family: Devices): Devices {
    connect(this.bus, family)
    return family
  }
}
