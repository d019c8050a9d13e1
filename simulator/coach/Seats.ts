import type { Coach } from './Coach'
import type { Family } from './Family'
import type { Output } from './Output'

/** By so many degrees a cushion becomes warmer than the room, and in a second by so much of what is missing. */
const warmths = { High: 15, Med: 10, Low: 5 }
const WARMING = 0.02

const ways = { Forward: 'Backward', Incline: 'Recline' }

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
  readonly cushions: Cushion[] = []

  constructor(readonly coach: Coach) {
    this.#forEachOutput('seating', ways, (name, way, back) => {
      coach.motors.add(name, [name + way, name + back], { seconds: 10, position: 50 })
    })
    this.#forEachOutput('seatingStatus', warmths, (heater, level, warmth) => {
      const name = heater.replace('Heat', '')
      const output = coach.lights.find(heater + level)
      const cushion = this.cushions.find(cushion => cushion.name === name)
      if (cushion) cushion.heaters.push([warmth, output])
      else this.cushions.push({ name, warmth: 0, heaters: [[warmth, output]] })
    })
  }

  live(seconds: number): void {
    for (const cushion of this.cushions) {
      const [wanted] = cushion.heaters.find(([, output]) => output.isOn) ?? [0]
      cushion.warmth += (wanted - cushion.warmth) * Math.min(1, WARMING * seconds)
    }
  }

  /** Takes the name of each output of a type apart: "driverSeatSlide" and one of these words, with what that stands for. */
  #forEachOutput<Meaning>(
    type: string,
    words: Record<string, Meaning>,
    add: (name: string, word: string, meaning: Meaning) => void,
  ): void {
    for (const { refName } of this.coach.circuits('dcDim').filter(circuit => circuit.type === type)) {
      const word = Object.keys(words).find(word => refName.endsWith(word))
      if (word) add(refName.slice(0, -word.length), word, words[word])
    }
  }
}
