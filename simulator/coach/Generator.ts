import { u32 } from '../bytes'
import type { Tell } from '../Tell'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** What it goes through, each with the seconds that it takes. */
const stages = [
  { name: 'stopped', seconds: Number.POSITIVE_INFINITY },
  { name: 'preheating', seconds: 2 },
  { name: 'cranking', seconds: 2 },
  { name: 'running', seconds: Number.POSITIVE_INFINITY },
]
const RUNNING = 3

export class Generator implements Family {
  readonly address = 0x40
  /** Its place in the stages is also its status on the bus. */
  #stage = 0
  #inStage = 0
  #minutesRun = 7530

  readonly messages: Message[] = [
    { dgn: DGN.GENERATOR_STATUS_1, every: 1, onChange: true, data: () => [[this.#stage, ...u32(this.#minutesRun)]] },
  ]

  readonly commands: Family['commands'] = {
    [DGN.GENERATOR_COMMAND]: ([command]) => this.run(command === 1),
  }

  constructor(readonly tell: Tell) {}

  get isRunning(): boolean {
    return this.#stage === RUNNING
  }

  run(isOn: boolean): void {
    if (!isOn && this.#stage) this.#enter(0)
    if (isOn && !this.#stage) this.#enter(1)
  }

  live(seconds: number): void {
    this.#inStage += seconds
    if (this.#inStage >= stages[this.#stage].seconds) this.#enter(this.#stage + 1)
    if (this.isRunning) this.#minutesRun += seconds / 60
  }

  #enter(stage: number): void {
    this.#stage = stage
    this.#inStage = 0
    this.tell(`generator ${stages[stage].name}`)
  }
}
