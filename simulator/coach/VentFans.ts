import type { Coach } from './Coach'
import { airConditionersIn } from './configuration'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

const [OFF, OUT] = [0, 1]
const [STOP, OPEN, CLOSE] = [0, 1, 2]
const [DRY, RAINS, OVERRIDDEN] = [0, 1, 2]

/** Stand for a speed that is a quarter slower or faster. */
const steps: Record<number, number> = { 251: -50, 252: 50 }

/** In percent per second: a lid takes 5 s. */
const LID_SPEED = 20

interface Fan {
  instance: number
  name: string
  /** Where it lets the air through. */
  room: string
  /** It blows out or in. */
  operation: number
  /** In half percents. */
  speed: number
  /** In percent: 100 is open. */
  lid: number
  lidMoves: number
  /** Somebody has opened it in the rain. */
  isOverridden: boolean
  /** The variable that says in how many minutes it stops by itself, and how many are left. */
  timer: number | undefined
  left: number
}

/** Fans in the roof, which report as air conditioners do. When it rains, they close their lids and stop. */
export class VentFans implements Family {
  readonly address = 0x68
  readonly fans: Fan[] = []
  #rains = false

  readonly messages: Message[] = [
    { dgn: DGN.AIR_CONDITIONER_STATUS, every: 5, onChange: true, data: () => this.fans.map(fan => this.#status(fan)) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.AIR_CONDITIONER_COMMAND]: ([instance, operation, lid, , speed, , rain]) => {
      const fan = this.fans.find(fan => fan.instance === instance)
      if (!fan) return
      if (operation !== NONE) fan.operation = operation
      if (speed in steps) fan.speed = Math.max(50, Math.min(200, fan.speed + steps[speed]))
      else if (speed !== NONE) {
        fan.speed = speed
        if (operation === NONE) fan.operation ||= OUT
      }
      if (rain === OVERRIDDEN) fan.isOverridden = this.#rains
      if (lid !== NONE) fan.lidMoves = lid
      this.#tell(fan)
    },
  }

  constructor(readonly coach: Coach) {
    const timerOf = (name: string) => coach.circuits('agsStatus').find(({ refName }) => refName === `${name}Timer`)
    for (const { instance, refName, room = '', type } of airConditionersIn(coach.configuration)) {
      if (type !== 'fan') continue
      const name = refName.replace('Status', '')
      const idle = { operation: OFF, speed: 50, lid: 0, lidMoves: STOP, isOverridden: false, left: 0 }
      this.fans.push({ instance, name, room, timer: timerOf(name)?.number, ...idle })
    }
  }

  rain(isFalling: boolean): void {
    this.#rains = isFalling
    for (const fan of this.fans) fan.isOverridden = false
    this.coach.tell(isFalling ? 'it rains' : 'the rain has stopped')
  }

  live(seconds: number): void {
    const { climate } = this.coach
    for (const fan of this.fans) {
      this.#obeyThermostat(fan)
      if (this.#rains && !fan.isOverridden && fan.lid > 0 && fan.lidMoves !== CLOSE) this.#shut(fan)
      const way = { [OPEN]: LID_SPEED, [CLOSE]: -LID_SPEED }[fan.lidMoves] ?? 0
      fan.lid = Math.max(0, Math.min(100, fan.lid + way * seconds))
      climate.find(fan.room).open = fan.lid / 100
    }
  }

  age(hours: number): void {
    const { variables } = this.coach
    for (const fan of this.fans) {
      const { timer } = fan
      if (timer === undefined) continue
      const told = variables.get(timer)
      // Somebody may have set it.
      if (told !== Math.ceil(fan.left)) fan.left = told
      if (fan.left === 0) continue
      fan.left = Math.max(0, fan.left - hours * 60)
      if (Math.ceil(fan.left) !== told) variables.set(timer, Math.ceil(fan.left))
      if (fan.left === 0) this.#shut(fan)
    }
  }

  /** One that is a climate zone too blows while that zone is to be cooled, unless its thermostat is off. */
  #obeyThermostat(fan: Fan): void {
    const { rooms, thermostats } = this.coach.climate
    const zone = rooms.find(({ name }) => name === `${fan.name}Fan`)
    const thermostat = thermostats.find(({ instance }) => zone?.thermostats.includes(instance))
    if (zone && thermostat?.mode !== 'off') fan.operation = zone.wanted ? OUT : OFF
  }

  #shut(fan: Fan): void {
    fan.operation = OFF
    fan.lidMoves = CLOSE
    this.#tell(fan)
  }

  #tell({ name, operation, lidMoves }: Fan): void {
    const lid = ['lid stops', 'lid opens', 'lid closes'][lidMoves]
    this.coach.tell(`${name} ${operation === OFF ? 'off' : 'on'}, ${lid}`)
  }

  /** Instance, operation, lid, speed and rain sensor; between them what only air conditioners have. */
  #status({ instance, operation, speed, lid, lidMoves, isOverridden }: Fan): number[] {
    const isOpen = lidMoves === OPEN || (lid > 0 && lidMoves !== CLOSE)
    const rain = this.#rains ? (isOverridden ? OVERRIDDEN : RAINS) : DRY
    const blows = operation === OFF ? 0 : speed
    return [instance, operation, isOpen ? OPEN : CLOSE, NONE, blows, NONE, rain]
  }
}
