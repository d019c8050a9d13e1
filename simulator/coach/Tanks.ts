import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

interface Tank {
  instance: number
  name: string
  /** In percent. */
  level: number
}

const levels: Record<string, number> = { fresh: 80, grey: 20, black: 10, lpg: 70 }
/** In percent per hour, while people are up and have water. */
const changes: Record<string, number> = { fresh: -3, grey: 2, black: 1, lpg: -0.5 }

export class Tanks implements Family {
  readonly address = 0x48
  readonly controller = { type: 23, instance: 3 }
  readonly tanks: Tank[]

  readonly messages: Message[] = [
    {
      dgn: DGN.TANK_STATUS,
      every: 5,
      onChange: true,
      data: () => this.tanks.map(({ instance, level }) => [instance, Math.round(level), 100]),
      failed: ([instance]) => [instance, 0xff, 100],
    },
  ]

  constructor(readonly coach: Coach) {
    this.tanks = coach
      .circuits('tanks')
      .map(({ number, name }) => ({ instance: number, name, level: levels[name] ?? 50 }))
    coach.lights.find('waterPump').set(100)
  }

  find(name: string): Tank {
    const tank = this.tanks.find(tank => tank.name === name)
    if (!tank) throw new Error(`The coach has no tank ${name}, but ${this.tanks.map(({ name }) => name).join(', ')}`)
    return tank
  }

  set(name: string, level: number): void {
    this.find(name).level = level
    this.coach.tell(`tank ${name} ${level}%`)
  }

  age(hours: number): void {
    const { day, lights } = this.coach
    if (day.hour < 6 || !lights.find('waterPump').isOn || this.find('fresh').level === 0) return
    for (const tank of this.tanks) {
      tank.level = Math.max(0, Math.min(100, tank.level + (changes[tank.name] ?? 0) * hours))
    }
  }
}
