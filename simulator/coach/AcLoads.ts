import type { Room } from './Climate'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { Output } from './Output'
import { NONE } from './units'

/** Amperes of 120 V, the air conditioner of each room first. */
const amperes: Record<number, number> = { 1: 13, 2: 13, 3: 13, 4: 10, 5: 12 }
/** Off because there is not enough power. */
const SHED = 253
/** In seconds: how long a breaker bears too much. */
const PATIENCE = 5

/** How the name of a load goes on after that of a room whose unit it is. */
const endings = { cooling: ['ACStatus', 'HVAC'], heating: ['HPStatus', 'ACStatus', 'HVAC'], floor: ['FHStatus'] }
const isUnit = /(AC|HP|FH)Status$|HVAC$/

interface Load {
  number: number
  refName: string
  name: string
  output: Output
  isShed: boolean
  /** An output of the main controller that is on while it gets power, and tells so in place of a status. */
  relay?: Output
}

/** The loads that energy management watches. The last ones are shed when they would be too much for the breaker. */
export class AcLoads implements Family {
  readonly address = 0x4d
  readonly controller = { type: 25, instance: 5 }
  readonly #loads: Load[]
  /** Seconds for which too much was on, while nobody manages it. */
  #isOverloadedFor = 0

  readonly messages: Message[] = [
    {
      dgn: DGN.AC_LOAD_STATUS,
      every: 5,
      onChange: true,
      data: () => this.#loads.filter(load => !load.relay).map(status),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.AC_LOAD_COMMAND]: ([instance, , level, , command, duration]) => {
      const load = this.#loads.find(({ number, relay }) => number === instance && !relay)
      if (!load) return
      load.output.obey(command, level, duration)
      this.coach.tell(`${load.name} ${load.output.isOn ? 'on' : 'off'}`)
    },
  }

  constructor(readonly coach: Coach) {
    const relays = coach.circuits('dcDim').filter(({ type }) => type === 'dcDimEMS')
    const idle = () => ({ output: new Output(false), isShed: false })
    this.#loads = [
      ...coach.circuits('acLoad').map(circuit => ({ ...circuit, ...idle() })),
      ...relays.map(circuit => ({ ...circuit, ...idle(), relay: coach.lights.find(circuit.refName) })),
    ]
  }

  /** A room gets the power that its unit needs. */
  feeds(room: Room): boolean {
    return this.coach.acPower.source !== 'none' && !this.#unitOf(room)?.isShed
  }

  /** A load is on and gets power: `runs('electric')`. */
  runs(refName: string): boolean {
    const load = this.#loads.find(load => load.refName === refName)
    return this.coach.acPower.source !== 'none' && load?.output.isOn === true && !load.isShed
  }

  /** What all want that are on, in amperes of 120 V. */
  get demand(): number {
    return this.#loads.reduce((sum, load) => sum + demandOf(load), 0)
  }

  /** What those take that run. */
  get amperes(): number {
    return this.#loads.reduce((sum, load) => sum + (load.isShed ? 0 : demandOf(load)), 0)
  }

  live(seconds: number): void {
    const { acPower, climate, variables } = this.coach
    const isManaged = variables.get('managesEnergy') === 1 || acPower.source === 'none'
    const units = climate.rooms.filter(room => climate.needsPower(room)).map(room => this.#unitOf(room))
    let left = acPower.capacity
    for (const load of this.#loads) {
      if (isUnit.test(load.refName)) load.output.turn(units.includes(load))
      load.output.live(seconds)
      left -= demandOf(load)
      load.isShed = load.output.isOn && left < 0 && isManaged
      load.relay?.turn(load.output.isOn && !load.isShed)
    }
    this.#isOverloadedFor = left < 0 && !isManaged ? this.#isOverloadedFor + seconds : 0
    if (this.#isOverloadedFor > PATIENCE) acPower.trip()
  }

  /** What a room has for what it wants. */
  #unitOf({ name, isFloor, wanted = 'cooling' }: Room): Load | undefined {
    const names = endings[isFloor ? 'floor' : wanted].map(ending => name.replace(' floor', '') + ending)
    return names.flatMap(name => this.#loads.filter(({ refName }) => refName === name))[0]
  }
}

/** Instance, group, and whether it is on. */
const status = ({ number, output, isShed }: Load) => [number, NONE, isShed ? SHED : output.isOn ? 200 : 0]

const demandOf = ({ number, output }: Load) => (output.isOn ? (amperes[number] ?? 10) : 0)
