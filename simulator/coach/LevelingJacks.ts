import { tellChanges } from '../Tell'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

/** Left rear, right front, right rear, left front: the bits by which each is told to retract and to extend, and that of its status. */
const jacks = [
  { byte: 0, first: 0, reported: 0 },
  { byte: 0, first: 4, reported: 2 },
  { byte: 1, first: 0, reported: 4 },
  { byte: 1, first: 4, reported: 6 },
]
/** Byte 4 of a command begins what goes on by itself, and so does a status tell of it. */
const [IDLE, RETRACTS, LEVELS] = [0, 3, 8]

/** In percent per second; and in ms, how long a jack runs without being told to. */
const SPEED = 20
const PATIENCE = 1500

/** Four jacks under a coach that stands on a slope. Each corner is level with its jack out by as much as the ground is low. */
export class LevelingJacks implements Family {
  readonly address = 0x9b
  /** In percent: how far each is out, and how far it has to be. */
  readonly out = jacks.map(() => 0)
  readonly ground = [30, 10, 40, 5]
  process = IDLE
  #told: number[] = []
  #toldAt = 0
  readonly #protest: ReturnType<typeof tellChanges>

  readonly messages: Message[] = [
    { dgn: DGN.LEVELING_CONTROL_STATUS, every: 2, onChange: true, data: () => [this.#control()] },
    { dgn: DGN.LEVELING_JACK_STATUS, every: 2, onChange: true, data: () => [[NONE, this.#standing()]] },
  ]

  readonly commands = {
    [DGN.LEVELING_CONTROL_COMMAND]: (data: readonly number[]) => {
      this.#told = [...data]
      this.#toldAt = this.coach.bus.now
      if (data[4] === NONE) return
      this.process = data[4]
      this.coach.tell(`jacks ${{ [RETRACTS]: 'retract', [LEVELS]: 'level the coach' }[data[4]] ?? 'stop'}`)
    },
  }

  constructor(readonly coach: Coach) {
    this.#protest = tellChanges(coach.tell)
  }

  get isLevel(): boolean {
    return this.out.every((out, i) => Math.abs(out - this.ground[i]) < 1)
  }

  live(seconds: number): void {
    const { bus, chassis } = this.coach
    const isHeld = bus.now - this.#toldAt < PATIENCE
    let runs = false
    for (const [i, { byte, first }] of jacks.entries()) {
      const command = isHeld ? ((this.#told[byte] ?? 0) >> first) & 0b1111 : 0
      const byHand = Number(command === 0b0100) - Number(command === 0b0001)
      const aim = this.process === LEVELS ? this.ground[i] : this.process === RETRACTS ? 0 : this.out[i]
      const way = byHand || Math.sign(aim - this.out[i])
      const step = byHand ? SPEED * seconds : Math.min(SPEED * seconds, Math.abs(aim - this.out[i]))
      runs ||= way !== 0
      this.out[i] = Math.max(0, Math.min(100, this.out[i] + way * step))
    }
    this.#protest(runs && !chassis.parkBrake ? 'jacks RUN WITH THE PARK BRAKE RELEASED' : undefined)
    const isDone = this.process === LEVELS ? this.isLevel : this.out.every(out => out === 0)
    if (this.process !== IDLE && isDone) this.process = IDLE
  }

  /** What goes on; in the last byte, whether the ignition is on and the park brake released. */
  #control(): number[] {
    const { chassis } = this.coach
    return [this.process, 0, 0, NONE, NONE, NONE, NONE, (chassis.ignition ? 0x04 : 0) | (chassis.parkBrake ? 0 : 0x01)]
  }

  #standing(): number {
    return this.out.reduce((all, out, i) => all | ((out > 0 ? 1 : 0) << jacks[i].reported), 0)
  }
}
