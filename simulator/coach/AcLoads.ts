import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { Output } from './Output'

/** Amperes of 120 V, the air conditioner of each room first. */
const amperes: Record<number, number> = { 1: 13, 2: 13, 3: 13, 4: 10, 5: 12 }
/** Off because there is not enough power. */
const SHED = 253

interface Load {
  instance: number
  refName: string
  name: string
  output: Output
  isShed: boolean
}

/** The loads that energy management watches. The last ones are shed when they would be too much for the breaker. */
export class AcLoads implements Family {
  readonly address = 0x4d
  readonly controller = { type: 25, instance: 5 }
  #loads: Load[]

  readonly messages: Message[] = [
    {
      dgn: DGN.AC_LOAD_STATUS,
      every: 5,
      onChange: true,
      data: () =>
        this.#loads.map(({ instance, output, isShed }) => [instance, 0xff, isShed ? SHED : output.isOn ? 200 : 0]),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.AC_LOAD_COMMAND]: ([instance, , level, , command, duration]) => {
      const load = this.#loads.find(load => load.instance === instance)
      if (!load) return
      load.output.obey(command, level, duration)
      this.coach.tell(`${load.name} ${load.output.isOn ? 'on' : 'off'}`)
    },
  }

  constructor(readonly coach: Coach) {
    this.#loads = coach.circuits('acLoad').map(({ number, refName, name }) => ({
      instance: number,
      refName,
      name,
      output: new Output(false),
      isShed: false,
    }))
  }

  /** The air conditioner of a room gets the power that it needs. */
  feeds(room: string): boolean {
    return this.coach.acPower.source !== 'none' && !this.#loads.find(load => isUnitOf(load, room))?.isShed
  }

  /** A load is on and gets power: `runs('electric')`. */
  runs(refName: string): boolean {
    const load = this.#loads.find(load => load.refName === refName)
    return this.coach.acPower.source !== 'none' && load?.output.isOn === true && !load.isShed
  }

  /** What the running ones take, in amperes of 120 V. */
  get amperes(): number {
    return this.#loads.reduce((sum, load) => sum + (load.isShed ? 0 : demandOf(load)), 0)
  }

  live(seconds: number): void {
    const { acPower, climate } = this.coach
    let left = acPower.capacity
    for (const load of this.#loads) {
      const room = climate.rooms.find(({ name }) => isUnitOf(load, name))
      if (room) load.output.set(climate.needsPower(room) ? 100 : 0)
      load.output.live(seconds)
      left -= demandOf(load)
      load.isShed = load.output.isOn && left < 0
    }
  }
}

const isUnitOf = ({ refName }: Load, room: string) => refName === `${room}ACStatus`

const demandOf = ({ instance, output }: Load) => (output.isOn ? (amperes[instance] ?? 10) : 0)
