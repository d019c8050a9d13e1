import type { Tell } from '../Tell'
import { circuitsOf } from './circuits'
import { DGN } from './DGN'
import { type Family, type Message, presentation } from './Family'
import type { Lights } from './Lights'

/** In percent per second, while the water pump runs. */
const FLOW = 0.05
const levels: Record<string, number> = { fresh: 80, grey: 20, black: 10 }

/** Fresh water becomes grey water while the pump runs. */
export class Tanks implements Family {
  readonly address = 0x48
  readonly tanks = circuitsOf('tanks').map(({ number, name }) => ({ instance: number, name, level: levels[name] }))

  readonly messages: Message[] = [
    {
      dgn: DGN.TANK_STATUS,
      every: 5,
      onChange: true,
      data: () => this.tanks.map(({ instance, level }) => [instance, Math.round(level), 100]),
    },
    ...presentation(23, 3),
  ]

  constructor(
    readonly lights: Lights,
    readonly tell: Tell,
  ) {}

  find(name: string) {
    const tank = this.tanks.find(tank => tank.name === name)
    if (!tank) throw new Error(`The coach has no tank ${name}, but ${this.tanks.map(({ name }) => name).join(', ')}`)
    return tank
  }

  set(name: string, level: number): void {
    this.find(name).level = level
    this.tell(`tank ${name} ${level}%`)
  }

  live(seconds: number): void {
    const [fresh, grey] = [this.find('fresh'), this.find('grey')]
    if (!this.lights.find('waterPump').isOn || fresh.level <= 0) return
    fresh.level = Math.max(0, fresh.level - FLOW * seconds)
    grey.level = Math.min(100, grey.level + FLOW * seconds)
  }
}
