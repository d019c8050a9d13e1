/*
 * Simulates a generator as a chain of timed stages. Commands and `run` enter a stage, and `live`
 * moves on to the next once its seconds are over. Each change goes through `#enter`, so that the
 * clock of the stage and the outputs of the main controller change with it. The status on the bus,
 * whether there is power and the minutes run all follow from the current stage.
 */
import { fourBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fromVolts } from './units'

interface Stage {
  /** As the bus says it. */
  status: number
  /** The output of the main controller that is on meanwhile. */
  output?: 'Start' | 'Stop'
  /** How long it takes, and what follows. */
  seconds?: number
  next?: StageName
}

type StageName = keyof typeof stages

const stages = {
  stopped: { status: 0 },
  preheating: { status: 1, output: 'Start', seconds: 2, next: 'cranking' },
  cranking: { status: 2, output: 'Start', seconds: 2, next: 'starting' },
  starting: { status: 3, output: 'Start', seconds: 2, next: 'running' },
  running: { status: 3 },
  stopping: { status: 0, output: 'Stop', seconds: 3, next: 'stopped' },
  priming: { status: 4, output: 'Stop', seconds: 5, next: 'stopped' },
  warming: { status: 1, seconds: 5, next: 'stopped' },
  failed: { status: 5 },
} as const satisfies Record<string, Omit<Stage, 'next'> & { next?: string }>

export class Generator implements Family {
  readonly address = 0x40
  stage: StageName = 'stopped'
  #inStage = 0
  minutesRun = 7530

  readonly messages: Message[] = [
    {
      dgn: DGN.GENERATOR_STATUS_1,
      every: 1,
      onChange: true,
      data: () => [[stages[this.stage].status, ...this.#readings()]],
      // By default a failure leaves only the first byte; here status 5 goes out together with the
      // readings.
      failed: bytes => bytes,
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.GENERATOR_COMMAND]: ([command]) => {
      if (command === 0) this.run(false)
      if (command === 1) this.run(true)
      if (command === 2 && this.stage === 'stopped') this.#enter('priming')
      if (command === 3 && this.stage === 'stopped') this.#enter('warming')
    },
  }

  constructor(readonly coach: Coach) {}

  /** It gives power. */
  get isRunning(): boolean {
    // True in `starting` too, which shares status 3: power comes 4 seconds after the start, not 6.
    return stages[this.stage].status === 3
  }

  /** Of what it can give, in percent. */
  get load(): number {
    return this.isRunning ? this.coach.acPower.amperes : 0
  }

  run(isOn: boolean): void {
    const isStopped = ['stopped', 'stopping', 'failed'].includes(this.stage)
    // A repeated command does nothing, so it can't restart the clock of a stage. Priming and
    // warming don't count as stopped: a start is ignored there, a stop is obeyed.
    if (isOn === isStopped) this.#enter(isOn ? 'preheating' : 'stopping')
  }

  live(seconds: number): void {
    const isBroken = this.coach.faults.failureOf(this.address, this.messages) !== undefined
    // Once the failure is gone it is stopped, and runs again only after a new start.
    if (isBroken !== (this.stage === 'failed')) this.#enter(isBroken ? 'failed' : 'stopped')
    const stage: Stage = stages[this.stage]
    this.#inStage += seconds
    if (stage.next && this.#inStage >= (stage.seconds ?? 0)) this.#enter(stage.next)
  }

  age(hours: number): void {
    if (this.isRunning) this.minutesRun += hours * 60
  }

  #enter(name: StageName): void {
    this.stage = name
    this.#inStage = 0
    // A stage without an output leaves `key` undefined, which matches neither way and turns both
    // outputs off.
    const { output: key }: Stage = stages[name]
    // "genStart", or "velkoGenStart"
    for (const { refName, output } of this.coach.lights.all) {
      const [, way] = refName.match(/gen(Start|Stop)$/i) ?? []
      if (way) output.turn(way === key)
    }
    this.coach.tell(`generator ${name}`)
  }

  /** Minutes that it has run, its load in half percents, and the volts of the battery that starts it. */
  #readings(): number[] {
    const { chassis } = this.coach.batteries
    return [...fourBytes(this.minutesRun), Math.round(2 * this.load), ...fromVolts(chassis.volts)]
  }
}
