import type { Coach } from './Coach'
import type { Family } from './Family'
import type { Output } from './Output'

/** In percent per second: a motor takes 10 s from end to end. */
const SPEED = 10
/** By so many degrees a cushion becomes warmer than the room, and in a second by so much of what is missing. */
const warmths = { High: 15, Med: 10, Low: 5 }
const WARMING = 0.02

const ways = { Forward: 1, Backward: -1, Incline: 1, Recline: -1 }

interface Motor {
  /** "driverSeatSlide". */
  name: string
  /** In percent of its way. */
  position: number
  outputs: [way: number, output: Output][]
}

interface Cushion {
  /** "driverSeat". */
  name: string
  /** In degrees above the room. */
  warmth: number
  heaters: [warmth: number, output: Output][]
}

/** Seats whose motors and heaters hang on outputs of the main controller, which tell what goes on. */
export class Seats implements Family {
  readonly address = 0x81
  readonly messages = []
  readonly motors: Motor[]
  readonly cushions: Cushion[]

  constructor(readonly coach: Coach) {
    this.motors = this.#outputs('seating', ways).map(([name, outputs]) => ({ name, position: 50, outputs }))
    this.cushions = this.#outputs('seatingStatus', warmths).map(([name, heaters]) => {
      return { name: name.replace('Heat', ''), warmth: 0, heaters }
    })
  }

  live(seconds: number): void {
    for (const motor of this.motors) {
      const way = motor.outputs.reduce((sum, [way, output]) => sum + (output.isOn ? way : 0), 0)
      motor.position = Math.max(0, Math.min(100, motor.position + way * SPEED * seconds))
    }
    for (const cushion of this.cushions) {
      const [wanted] = cushion.heaters.find(([, output]) => output.isOn) ?? [0]
      cushion.warmth += (wanted - cushion.warmth) * Math.min(1, WARMING * seconds)
    }
  }

  /** The outputs of a type that differ only in the last word of their names, together with what that word stands for. */
  #outputs(type: string, words: Record<string, number>): [name: string, outputs: [number, Output][]][] {
    const found = new Map<string, [number, Output][]>()
    for (const { refName } of this.coach.circuits('dcDim').filter(circuit => circuit.type === type)) {
      const word = Object.keys(words).find(word => refName.endsWith(word)) ?? ''
      const name = refName.slice(0, -word.length)
      found.set(name, [...(found.get(name) ?? []), [words[word], this.coach.lights.find(refName)]])
    }
    return [...found]
  }
}
