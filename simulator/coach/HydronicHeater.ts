import { fromText } from '../bytes'
import { Answers } from './Answers'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { inPackets } from './longMessages'
import { NONE } from './units'

const INSTANCE = 1
/** Of which the serial number is what comes last. It begins with the model. */
const PRODUCT = 'Hydronic*A450D-271828'

/** What it drives, in the order in which it tells of them. */
const outputs = [
  ...['pump 1', 'pump 2', 'pump 3', 'pump 4'],
  ...['fan 1', 'fan 2', 'fan 3', 'fan 4', 'fan 5'],
  ...['burner', 'boost pump 2', 'element', 'burner lamp', 'boost pump 1'],
]

/** What can fail, by the code with which it is listed. */
const codes = { 'pump 1': 0, 'coolant level': 25, burner: 26 }
type Part = keyof typeof codes

/** In degrees Celsius: from here on it heats until there, and from here on the rooms get some of it. */
const [COLD, HOT, WARM] = [70, 85, 50]
/** In degrees per hour: what the burner and the element add. */
const BURNER = 120
const ELEMENT = 30
/** The part of the warmth that gets lost in an hour, and what each heated room takes. */
const LOSS = 0.1
const ROOM = 10

/** Two bits that say yes or no, two for an output that takes too much, and four for a burner that fails. */
const [NO, YES, TOO_MUCH, ERROR] = [0, 1, 2, 0xe]

/**
 * A hydronic heater: a burner and an electric element warm a coolant for rooms, engine and water.
 *
 * The main controller switches its burner and the preheating of the engine, the energy management its element.
 */
export class HydronicHeater implements Family {
  readonly address = 0x6a
  readonly controller = { type: 129, instance: 7 }
  /** Of the coolant, in degrees Celsius. */
  temperature = 40
  /** Its outputs do what they are told, whatever its sensors say. */
  isInTest = false
  /** What has failed since the last reset, and the four that failed last, the latest first. */
  readonly broken = new Set<Part>()
  history: Part[] = []
  #isCold = true
  /** The outputs that were switched on in the test. */
  readonly #tested = new Set<string>()
  readonly #resets = new Answers(DGN.AQUAHOT_STATUS_2)
  readonly #faults = new Answers(DGN.AQUAHOT_FAULTS)
  readonly #history = new Answers(DGN.AQUAHOT_HISTORY)

  readonly messages: Message[] = [
    { dgn: DGN.AQUAHOT_STATUS_2, every: 5, onChange: true, data: () => [this.#status()] },
    { dgn: DGN.AQUAHOT_STATUS_3, every: 5, onChange: true, data: () => [[INSTANCE, ...this.#outputStatus()]] },
    this.#resets,
    this.#faults,
    this.#history,
    { dgn: DGN.PRODUCT_TEXT, every: 30, data: () => inPackets(fromText(PRODUCT)) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.AQUAHOT_COMMAND]: ([instance, operation, output]) => {
      if (instance === INSTANCE) this.#operations[operation]?.(outputs[output])
    },
  }

  readonly #operations: Record<number, (output: string) => void> = {
    0: () => this.#test(false),
    1: () => this.#test(true),
    2: output => {
      if (this.isInTest && !this.#tested.delete(output)) this.#tested.add(output)
    },
    3: () => this.#faults.give([INSTANCE, ...listed([...this.broken], 7)]),
    4: () => this.#history.give([INSTANCE, ...listed(this.history, 4)]),
    5: () => {
      this.broken.clear()
      this.#resets.give([INSTANCE, 0, 0, 0, 0, 0, 0, 0x10])
      this.coach.tell('heater reset')
    },
  }

  constructor(readonly coach: Coach) {}

  /** Lets "burner", "pump 1" or "coolant level" fail until the heater is reset. */
  fail(part: string): void {
    if (!(part in codes)) throw new Error(`There are ${Object.keys(codes).join(', ')}`)
    this.broken.add(part as Part)
    this.history = [part as Part, ...this.history].slice(0, 4)
    this.coach.tell(`heater ${part} fails`)
  }

  get burns(): boolean {
    return this.#heats(this.coach.lights.isOn('diesel') && !this.broken.has('burner'))
  }

  get heatsByElement(): boolean {
    return this.#heats(this.coach.acLoads.runs('electric'))
  }

  live(): void {
    if (this.temperature <= COLD) this.#isCold = true
    if (this.temperature >= HOT) this.#isCold = false
  }

  age(hours: number): void {
    const heated = this.#zones.filter(Boolean).length * ROOM
    const gain = (this.burns ? BURNER : 0) + (this.heatsByElement ? ELEMENT : 0) - heated
    const lost = (this.temperature - this.coach.day.temperature) * Math.min(1, LOSS * hours)
    this.temperature = Math.min(HOT, this.temperature + gain * hours - lost)
  }

  #heats(isFed: boolean): boolean {
    return isFed && this.#isCold && !this.broken.has('coolant level')
  }

  /** The rooms that take its heat. */
  get #zones(): boolean[] {
    const rooms = this.coach.climate.rooms.filter(({ name }) => name === 'front' || name === 'rear')
    return rooms.map(({ running, hasHeatPump }) => running === 'heating' && !hasHeatPump && this.temperature >= WARM)
  }

  #test(isOn: boolean): void {
    if (isOn !== this.isInTest) this.coach.tell(`heater test ${isOn ? 'on' : 'off'}`)
    this.isInTest = isOn
    this.#tested.clear()
  }

  /** Burner and element, zones, test and preheating, what the coach asks for, and the sensors; two bits each. */
  #status(): number[] {
    const { broken, burns, heatsByElement, isInTest } = this
    const [front, rear] = this.#zones.map(Number)
    const [diesel, preheat] = ['diesel', 'enginePreheat'].map(name => Number(this.coach.lights.isOn(name)))
    const element = Number(this.coach.acLoads.runs('electric'))
    const burner = broken.has('burner') ? ERROR : diesel
    const sensors = [broken.has('coolant level'), this.temperature >= WARM, burns || heatsByElement, burns].map(Number)
    return [
      INSTANCE,
      burner | (element << 4),
      pairs(front, rear, NO, NO),
      pairs(NO, Number(isInTest), preheat, NO),
      pairs(diesel, element, NO, preheat),
      pairs(front, rear, NO, NO),
      pairs(NO, NO, Number(broken.has('burner')), NO),
      pairs(...sensors),
    ]
  }

  /** For each output what it does, and that it is cool. */
  #outputStatus(): number[] {
    const [front, rear] = this.#zones
    const running: Record<string, boolean> = {
      'pump 1': front,
      'pump 2': rear,
      'fan 1': front,
      'fan 2': rear,
      burner: this.burns,
      element: this.heatsByElement,
      'burner lamp': this.coach.lights.isOn('diesel'),
      'boost pump 1': this.coach.lights.isOn('enginePreheat'),
    }
    const states = outputs.map(output => {
      if (output === 'pump 1' && this.broken.has(output)) return TOO_MUCH
      return running[output] || this.#tested.has(output) ? YES : NO
    })
    return Array.from({ length: 7 }, (_, i) => pairs(states[2 * i], NO, states[2 * i + 1], NO))
  }
}

const pairs = (...fields: number[]) => fields.reduce((byte, field, i) => byte | (field << (2 * i)), 0)

const listed = (parts: Part[], places: number) =>
  Array.from({ length: places }, (_, i) => (parts[i] ? codes[parts[i]] : NONE))
