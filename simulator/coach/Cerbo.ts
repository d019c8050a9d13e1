import { fourBytes, twoBytes } from '../bytes'
import { PRIORITY } from './Batteries'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { MOST } from './InverterCharger'
import { fromAmperes, fromVolts, NONE } from './units'

/** What the solar charger does. */
const [RESTS, BULK] = [1, 2]
/** In amperes of the house battery: what the panels give at noon. Theirs are fewer, at so many volts. */
const PANELS = 30
const PANEL_VOLTS = 36

/** What a Victron Cerbo tells beyond the usual: of the inverters, of the batteries, and of its solar charger. */
export class Cerbo implements Family {
  readonly address = 0x46
  /** What the panels have given so far, in kWh. */
  yield = 1240

  readonly messages: Message[] = [
    { dgn: DGN.CHARGER_AC_STATUS_2, every: 5, onChange: true, data: () => this.#limits() },
    { dgn: DGN.CHARGER_STATUS_2, every: 1, data: () => this.#flows() },
    { dgn: DGN.DC_SOURCE_STATUS_1, every: 1, data: () => this.#currents() },
    { dgn: DGN.DC_SOURCE_STATUS_2, every: 5, data: () => this.#charges() },
    { dgn: DGN.DC_SOURCE_STATUS_4, every: 5, data: () => this.#targets() },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS, every: 5, data: () => [[1, ...this.#solar, 0, this.#amperes ? BULK : RESTS]] },
    { dgn: DGN.SOLAR_CONTROLLER_STATUS_5, every: 10, data: () => [[1, ...twoBytes(600), ...fourBytes(this.yield)]] },
    { dgn: DGN.SOLAR_CONTROLLER_BATTERY_STATUS, every: 5, data: () => [[1, NONE, NONE, ...this.#solar]] },
    { dgn: DGN.SOLAR_CONTROLLER_ARRAY_STATUS, every: 5, data: () => [[1, ...this.#panels()]] },
  ]

  constructor(readonly coach: Coach) {
    coach.batteries.isMeasured = true
    coach.batteries.panels = PANELS
    for (const inverter of coach.acPower.inverters) inverter.shoreLimit = 50
  }

  age(hours: number): void {
    this.yield += (this.#amperes * this.coach.batteries.volts * hours) / 1000
  }

  get #amperes(): number {
    return this.coach.batteries.sources.sun
  }

  get #solar(): number[] {
    return [...fromVolts(this.coach.batteries.volts), ...fromAmperes(this.#amperes)]
  }

  #panels(): number[] {
    const volts = this.#amperes ? PANEL_VOLTS : 0
    return [...fromVolts(volts), ...fromAmperes((this.#amperes * 13) / PANEL_VOLTS)]
  }

  /** The amperes that each inverter may take from the shore. */
  #limits(): number[][] {
    const { inverters } = this.coach.acPower
    return inverters.map(({ instance, shoreLimit = 0 }) => [instance, NONE, NONE, NONE, NONE, NONE, NONE, shoreLimit])
  }

  /** Between each inverter and the house battery: less than 0 amperes go out of the battery. */
  #flows(): number[][] {
    const { acPower, batteries } = this.coach
    return acPower.inverters.map(({ instance, charging, inverting }) => {
      return [instance, NONE, NONE, ...fromVolts(batteries.volts), ...fromAmperes(charging - inverting)]
    })
  }

  /** The second battery rests. */
  #currents(): number[][] {
    return [1, 0].map((share, i) => this.coach.batteries.flow(i + 1, share))
  }

  /** It is as warm, and nearly full. */
  #charges(): number[][] {
    const house = this.coach.batteries.state(1)
    return [house, [2, ...house.slice(1, 4), 190]]
  }

  /** What the house battery is to be charged with. */
  #targets(): number[][] {
    const [{ stage }] = this.coach.acPower.inverters
    return [[1, PRIORITY, stage.state, ...fromVolts(stage.volts ?? 0), ...fromAmperes(stage.volts ? MOST : 0)]]
  }
}
