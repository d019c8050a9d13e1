import type { Coach } from './Coach'
import { DGN } from './DGN'
import { CAUTION, type Family, type Message, WELL } from './Family'
import { fromAmperes, fromVolts, fromWholeCelsius, NONE } from './units'

/** The regulator as a charger; those of the inverters have the first numbers. */
const INSTANCE = 5
const [RESTS, BULK, FLOAT] = [1, 2, 6]
/** In amperes: what the alternator gives, and in generator mode. */
const MOST = 90
const GENERATOR_MOST = 150
/** How its own messages begin, and how it says whether the generator mode is on. */
const OWN = [0x2a, 0x06, 0x47]
const [MODE_OFF, MODE_ON] = [0x30, 0x31]

/** The regulator of an alternator, which charges the house battery while the engine runs. */
abstract class Regulator implements Family {
  abstract readonly address: number
  protected most = MOST

  readonly messages: Message[] = [
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => [this.coach.batteries.flow(1)] },
    { dgn: DGN.CHARGER_STATUS, every: 1, onChange: true, data: () => [this.#charger()] },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
    coach.batteries.hasRegulator = true
  }

  /** A full battery takes only what the coach uses. */
  live(): void {
    const { batteries, chassis } = this.coach
    const wanted = batteries.charge < 1 ? this.most : Math.min(this.most, batteries.loads)
    batteries.sources.engine = chassis.ignition && !batteries.fault ? wanted : 0
  }

  protected get amperes(): number {
    return this.coach.batteries.sources.engine
  }

  /** Volts, amperes, percent of what it can give (in whole ones, unlike others), and what it does. */
  #charger(): number[] {
    const { charge, volts } = this.coach.batteries
    const state = this.amperes ? (charge < 1 ? BULK : FLOAT) : RESTS
    return [
      INSTANCE,
      ...fromVolts(volts),
      ...fromAmperes(this.amperes),
      Math.round((100 * this.amperes) / this.most),
      state,
    ]
  }
}

/** A Wakespeed WS500, which also measures the battery and tells its faults. */
export class Wakespeed extends Regulator {
  readonly address = 0x50

  constructor(coach: Coach) {
    super(coach)
    this.messages.push(
      { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => [coach.batteries.state(1)] },
      { dgn: DGN.DC_SOURCE_STATUS_11, every: 1, data: () => [coach.batteries.power(1)] },
      { dgn: DGN.DM_RV, every: 5, onChange: true, data: () => [this.#fault()], failed: bytes => bytes },
    )
  }

  /** The number of the fault lies in eleven bits from byte 3 on. */
  #fault(): number[] {
    const { fault } = this.coach.batteries
    return [fault ? CAUTION : WELL, 128, 0, fault >> 3, (fault & 7) << 5]
  }
}

/** An ARCO Raza, which can have the engine run as a generator. */
export class Raza extends Regulator {
  readonly address = 0x49
  isGenerator = false

  readonly commands: Family['commands'] = {
    [DGN.RAZA_COMMAND]: ([, , , mode]) => this.#setMode(mode === MODE_ON),
  }

  constructor(coach: Coach) {
    super(coach)
    this.messages.push(
      { dgn: DGN.CHARGER_STATUS_2, every: 1, data: () => [this.#alternator()] },
      {
        dgn: DGN.PROPRIETARY_STATUS,
        every: 5,
        onChange: true,
        data: () => [[...OWN, this.isGenerator ? MODE_ON : MODE_OFF]],
      },
    )
  }

  /** Without the engine there is no such mode. */
  override live(): void {
    if (this.isGenerator && !this.coach.chassis.ignition) this.#setMode(false)
    super.live()
  }

  #setMode(isOn: boolean): void {
    this.isGenerator = isOn && this.coach.chassis.ignition
    this.most = this.isGenerator ? GENERATOR_MOST : MOST
    this.coach.tell(`generator mode ${this.isGenerator ? 'on' : 'off'}`)
  }

  /** Volts, amperes and temperature of the alternator. */
  #alternator(): number[] {
    const volts = this.amperes ? 14.4 : 0
    const warmth = this.coach.day.temperature + this.amperes / 2
    return [INSTANCE, NONE, NONE, ...fromVolts(volts), ...fromAmperes(this.amperes), fromWholeCelsius(warmth)]
  }
}
