import { twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** Which source feeds the coach, as the transfer switch says it, and the two legs of each. */
const sources = {
  generator: { code: 0, legs: [9, 137] },
  shore: { code: 1, legs: [25, 153] },
  none: { code: 3, legs: [] },
}

/** What the charger does: its state on the bus, and the volts that it gives. */
const BULK = { state: 2, volts: 14.1 }
const ABSORPTION = { state: 3, volts: 14.4 }
const EQUALIZATION = { state: 5, volts: 15.5 }
const FLOAT = { state: 6, volts: 13.6 }
const NO_POWER = { state: 1, volts: undefined }
const OFF = { state: 0, volts: undefined }
/** In amperes. */
const MOST = 100

/** Shore power, the transfer switch, and the inverter with its charger. */
export class AcPower implements Family {
  readonly address = 0x42
  shore = true
  #inverts = true
  /** Its last command: 0 off, 1 on, 2 to equalize the cells of the battery. */
  #charger = 1
  /** In half percents of what the charger can give. */
  #chargeRate = 200

  readonly messages: Message[] = [
    { dgn: DGN.ATS_STATUS, every: 5, onChange: true, data: () => [[1, sources[this.source].code]] },
    {
      dgn: DGN.ATS_AC_STATUS_1,
      every: 0.5,
      data: () => sources[this.source].legs.map(leg => [leg, ...line(this.volts, this.amperes / 2), 0]),
    },
    { dgn: DGN.ATS_AC_STATUS_3, every: 5, data: () => [[6, this.source === 'shore' ? 0x08 : 0]] },
    { dgn: DGN.CHARGER_AC_STATUS_1, every: 0.5, data: () => [[1, ...line(this.volts, this.#chargerInput)]] },
    { dgn: DGN.INVERTER_AC_STATUS_1, every: 0.5, data: () => [[65, ...line(this.#outlets ? 120 : 0, this.#outlets)]] },
    { dgn: DGN.INVERTER_STATUS, every: 5, onChange: true, data: () => [[1, this.#inverterState()]] },
    { dgn: DGN.CHARGER_STATUS, every: 5, onChange: true, data: () => [[1, ...this.#chargerStatus()]] },
    { dgn: DGN.CHARGER_CONFIGURATION_STATUS_2, every: 60, onChange: true, data: () => [[1, this.#chargeRate]] },
  ]

  readonly commands: Family['commands'] = {
    [DGN.INVERTER_COMMAND]: ([instance, enable]) => {
      if (instance !== 1 || (enable & 3) > 1) return
      this.#inverts = (enable & 3) === 1
      this.coach.tell(`inverter ${this.#inverts ? 'on' : 'off'}`)
    },
    [DGN.CHARGER_COMMAND]: ([instance, command]) => {
      if (instance !== 1 || command > 2) return
      this.#charger = command
      this.coach.tell(`charger ${['off', 'on', 'equalizes'][command]}`)
    },
    [DGN.CHARGER_CONFIGURATION_COMMAND_2]: ([instance, rate]) => {
      if (instance === 1 && rate <= 200) this.#chargeRate = rate
    },
  }

  constructor(readonly coach: Coach) {}

  get source(): keyof typeof sources {
    if (this.coach.generator.isRunning) return 'generator'
    return this.shore ? 'shore' : 'none'
  }

  /** Shore power is weaker at noon, when the whole campground cools. */
  get volts(): number {
    return { generator: 120, shore: 121 - 3 * this.coach.day.sun - this.amperes / 30, none: 0 }[this.source]
  }

  /** What the coach takes, on both legs together. */
  get amperes(): number {
    return this.source === 'none' ? 0 : this.#outlets + this.#chargerInput + this.coach.acLoads.amperes
  }

  /** The most that the coach may take. */
  get capacity(): number {
    return { generator: 60, shore: this.coach.variables.shoreBreaker, none: 0 }[this.source]
  }

  /** What the outlets take from the house battery, in its amperes. */
  get inverting(): number {
    return this.source === 'none' ? this.#outlets * 11 : 0
  }

  /** Amperes that the charger gives: what the coach uses and what the house battery takes, less the fuller it is. */
  get charging(): number {
    if (this.source === 'none' || !this.#charger) return 0
    const { charge, loads } = this.coach.batteries
    const most = (MOST * this.#chargeRate) / 200
    return Math.min(most, loads + most * Math.max(0.01, Math.min(1, 4 * (1 - charge))))
  }

  /** At the house battery, while it is charged. */
  get chargeVolts(): number | undefined {
    return this.#stage.volts
  }

  setShore(isOn: boolean): void {
    this.shore = isOn
    this.coach.tell(`shore power ${isOn ? 'on' : 'off'}`)
  }

  get #stage() {
    const { charge } = this.coach.batteries
    if (!this.#charger) return OFF
    if (this.source === 'none') return NO_POWER
    if (this.#charger === 2) return EQUALIZATION
    return charge > 0.98 ? FLOAT : charge > 0.8 ? ABSORPTION : BULK
  }

  /** In amperes of 120 V. */
  get #chargerInput(): number {
    return this.charging / 8
  }

  /** The refrigerator and whatever else hangs on the inverter, in amperes of 120 V: more by day. */
  get #outlets(): number {
    return this.#inverts || this.source !== 'none' ? 2 + 3 * this.coach.day.sun : 0
  }

  /** Volts, amperes, percent of what it can give, and what it does. */
  #chargerStatus(): number[] {
    const amperes = Math.round(this.charging)
    const volts = this.coach.batteries.volts * 20
    return [...twoBytes(volts), ...current(amperes), Math.round((200 * amperes) / MOST), this.#stage.state]
  }

  /** Off, feeding the outlets from the battery, or handing on what comes in. */
  #inverterState(): number {
    if (!this.#inverts) return 0
    return this.source === 'none' ? 1 : 2
  }
}

/** Volts, amperes and hertz of a line; one without power has no frequency. */
const line = (volts: number, amperes: number) => [
  ...twoBytes(volts * 20),
  ...current(amperes),
  ...(volts ? twoBytes(60 * 128) : [0xff, 0xff]),
]
const current = (amperes: number) => twoBytes((amperes + 1600) * 20)
